/*
 * Plays one endless effect per target and keeps the disabled cards from taking taps meanwhile.
 * `hide` asks the effects to stop, each reports to `onDone`, and the last one leads to `finish`,
 * which tells the caller.
 */
#include "game/hole/powerups/previews/PrevisAnimationBase.h"

#include <algorithm>
#include <utility>

#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/kit/effects/EffectBase.h"

PrevisAnimationBase::PrevisAnimationBase(std::shared_ptr<PreviewCards> cards) : _cards(std::move(cards)) {
  // Cards that took no taps before are dropped from the list, or `finish` would switch them on.
  std::erase_if(_cards->disabled, [](const Card& card) { return !card->interactive; });
  for (const Card& card : _cards->disabled) card->interactive = false;
}

void PrevisAnimationBase::show() {
  for (const Card& card : _cards->targets) {
    const auto onDone = [preview = self(this), card] { preview->onDone(card); };
    _animations.push_back({card, HoleTime::own(addEffect(card, onDone))});
  }
}

void PrevisAnimationBase::hide(const Callback<>& onComplete) {
  if (_done) return onComplete();
  _onComplete = onComplete;
  if (_animations.empty()) return finish();
  // `onDone` erases from the member list, so the loop walks a copy.
  const std::vector<Animation> animations = _animations;  // some end within the call
  for (auto animation = animations.rbegin(); animation != animations.rend(); ++animation) {
    if (const auto effect = animation->effect.lock()) effect->stop();
  }
}

bool PrevisAnimationBase::removeObject(const Card& card) {
  const auto found = std::find_if(_animations.begin(), _animations.end(),
                                  [&](const Animation& animation) { return animation.card == card; });
  const auto effect = found != _animations.end() ? found->effect.lock() : nullptr;
  // Ends it without waiting for rest; its report also takes the card off the targets.
  if (effect) effect->onDone();
  return effect != nullptr;
}

void PrevisAnimationBase::onDone(const Card& card) {
  if (_done) return;
  std::erase(_cards->targets, card);
  std::erase_if(_animations, [&](const Animation& animation) { return animation.card == card; });
  if (_animations.empty()) finish();
}

// The cards take taps again before anybody is told: he may start the next preview, or change the tableau.
void PrevisAnimationBase::finish() {
  // Set before the callback, so that a further `hide` is answered at once.
  _done = true;
  for (const Card& card : _cards->disabled) card->interactive = !card->IsPlayed;
  *_cards = {};
  std::exchange(_onComplete, nullptr)();
}
