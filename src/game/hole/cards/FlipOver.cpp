/*
 * Narrows a card to nothing and widens it again, changing its picture in the middle. Each flip
 * advances itself on frame updates. Those that change the side are also listed weakly so that
 * finish() can find them; those from reveal() are not, and run their full time.
 */
#include "game/hole/cards/FlipOver.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "game/hole/HoleTime.h"

namespace {

std::vector<std::weak_ptr<FlipOver>> runningFlips;

}  // namespace

void FlipOver::flipCard(const std::shared_ptr<CardElement>& card) {
  std::erase_if(runningFlips, [](const auto& flip) { return flip.expired(); });
  runningFlips.push_back(make<FlipOver>(card));
}

void FlipOver::finish(const CardElement& card) {
  for (const auto& entry : std::vector(runningFlips)) {
    const auto flip = entry.lock();
    // A whole FLIP_TIME reaches the end from any point, and the same call makes the change of side
    // if that is still to come.
    if (flip && flip->_card.get() == &card) flip->advance(FLIP_TIME);
  }
}

void FlipOver::reveal(const std::shared_ptr<CardElement>& card) {
  make<FlipOver>(card, false);
}

void FlipOver::setUp() {
  HoleTime::addEventListener(UpdateEvent::UPDATE, bind(&FlipOver::onFrameUpdate));
}

void FlipOver::onFrameUpdate(UpdateEvent& event) {
  advance(event.UpdateIdealDelta);
}

void FlipOver::advance(double seconds) {
  _currTime = std::min(_currTime + seconds, FLIP_TIME);
  const double turned = GenericEaser::SINE->ease(_currTime / FLIP_TIME);
  // The flag limits the change to one, also when a long frame jumps past the middle.
  if (!_flipped && turned >= 0.5) {
    _flipped = true;
    if (_changesSide) _card->Facedown = !_card->Facedown;
    _card->setCardImage();
  }
  _card->setScaleX(std::abs(std::cos(M_PI * turned)));
  if (_currTime < FLIP_TIME) return;
  _card->setScaleX(1);
  HoleTime::removeEventListener(UpdateEvent::UPDATE, bind(&FlipOver::onFrameUpdate));
}
