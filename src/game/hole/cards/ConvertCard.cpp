/*
 * Runs each conversion as a chain on the hole's clock: delay, bounce, burst, wipe, completion. The
 * card keeps its old value and suit until the wipe begins, so a stop before then can still leave
 * it unchanged. A shared list of weak pointers lets a running conversion be found by its card.
 * Both a finished and a stopped conversion end in complete(), which takes it off the list and
 * reports to the caller.
 */
#include "game/hole/cards/ConvertCard.h"

#include <utility>
#include <vector>

#include "game/hole/HoleTime.h"
#include "game/hole/cards/FaceWipe.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/Sparks.h"
#include "platform/sound/Sound.h"

namespace {

// From their start to their end, oldest first. The clock keeps them alive.
std::vector<std::weak_ptr<ConvertCard>>& conversions() {
  static std::vector<std::weak_ptr<ConvertCard>> conversions;
  return conversions;
}

}  // namespace

std::shared_ptr<ConvertCard> ConvertCard::convertCard(const Card& card, int toValue, int toSuit, bool flip,
                                                      double convertTime, double delay,
                                                      const Callback<>& onComplete) {
  const auto conversion = make<ConvertCard>(card, Change{toValue, toSuit, flip, convertTime}, onComplete);
  conversion->start(delay);
  return conversion;
}

void ConvertCard::stopConvert(const CardElement& card, bool forceConvert) {
  // The loop runs over a copy, because stopping can take the entry out of the shared list.
  for (const auto& entry : std::vector(conversions())) {
    const auto conversion = entry.lock();
    if (conversion && conversion->_card.get() == &card) return conversion->stop(forceConvert);
  }
}

void ConvertCard::stopAll(bool forceConvert) {
  const std::vector all = conversions();
  // Newest first, and again over a copy. A conversion started by a callback on the way is not in
  // it and goes on.
  for (auto entry = all.rbegin(); entry != all.rend(); ++entry) {
    if (const auto conversion = entry->lock()) conversion->stop(forceConvert);
  }
}

ConvertCard::ConvertCard(Card card, const Change& change, Callback<> onComplete)
    : _card(std::move(card)), _change(change), _onComplete(std::move(onComplete)) {}

void ConvertCard::start(double delay) {
  auto& all = conversions();
  std::erase_if(all, [](const auto& conversion) { return conversion.expired(); });
  // Listed before the delay begins, so that a conversion still waiting can be stopped, too.
  all.push_back(self(this));
  HoleTime::callAfter(bind(&ConvertCard::bounce), delay);
}

void ConvertCard::bounce() {
  constexpr double BounceScale = 1.25, BounceTime = 0.4;
  restoreSize();  // it may be turning over
  _bounceAnim = HoleEaser::scaleBounce(_card, BounceScale, BounceTime, bind(&ConvertCard::burst));
}

void ConvertCard::restoreSize() {
  _card->setScaleX(1);
  _card->setScaleY(1);
}

void ConvertCard::burst() {
  constexpr double BurstScale = 0.7, BurstTime = 0.4, TimeToWipe = 0.2;
  _sound = SoundEffects::play(SoundEffects::CritterCardReveal);
  // A card on no board gets no sparks, but its conversion goes on.
  if (const auto layer = _card->effectsLayer()) {
    Sparks::burst(*layer, {_card->x(), _card->y()}, BurstTime, Particles::BombConfig,
                  {.texture = Particles::BombTexture, .scale = BurstScale});
  }
  HoleTime::callAfter(bind(&ConvertCard::wipe), TimeToWipe);
}

void ConvertCard::wipe() {
  // The old face must be read before the fields change; later it would be the new one, and the
  // wipe would show no difference.
  const auto oldFace = FaceWipe::faceOf(*_card);
  if (_change.flip) _card->Facedown = false;
  takeNewFace();
  _wipe = make<FaceWipe>(_card, oldFace, _change.convertTime, bind(&ConvertCard::complete));
}

void ConvertCard::takeNewFace() {
  _card->Value = _change.toValue;
  _card->Suit = _change.toSuit;
  _card->setCardImage();
}

void ConvertCard::stop(bool forceConvert) {
  if (_sound) _sound->stop();
  HoleTime::cancelCall(bind(&ConvertCard::bounce));
  HoleTime::cancelCall(bind(&ConvertCard::wipe));
  // Stopped in mid-bounce, the card would keep its enlarged size.
  if (const auto bounce = _bounceAnim.lock()) {
    bounce->terminate();
    restoreSize();
  }
  // The card took its new value when the wipe began, so forceConvert makes no difference here. The
  // end of the wipe calls complete().
  if (const auto running = _wipe.lock()) return running->finish();
  if (forceConvert) takeNewFace();
  // The caller is told even when the card was left as it was.
  complete();
}

void ConvertCard::complete() {
  std::erase_if(conversions(), [&](const auto& conversion) { return conversion.lock().get() == this; });
  _sound.reset();
  // The callback is taken out before it runs, so a second call of complete() would not run it
  // again.
  const auto done = std::exchange(_onComplete, nullptr);
  done();
}
