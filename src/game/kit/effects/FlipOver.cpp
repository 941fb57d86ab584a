/*
 * Narrows a card to its edge and widens it again within 0.15 s, setting its picture anew once, on
 * the first frame at or past the middle. The frame listener takes itself off when the time is up.
 */
#include "game/kit/effects/FlipOver.h"

#include <algorithm>
#include <cmath>

#include "framework/TimeMan.h"
#include "framework/easing/GenericEaser.h"

void FlipOver::flipCard(const std::shared_ptr<CardElement>& card) {
  make<FlipOver>(card);
}

void FlipOver::reveal(const std::shared_ptr<CardElement>& card) {
  make<FlipOver>(card, false);
}

void FlipOver::setUp() {
  TimeMan::addEventListener(UpdateEvent::UPDATE, bind(&FlipOver::onFrameUpdate));
}

void FlipOver::onFrameUpdate(UpdateEvent& event) {
  _currTime = std::min(_currTime + event.UpdateIdealDelta, FLIP_TIME);
  const double turned = GenericEaser::SINE->ease(_currTime / FLIP_TIME);
  if (!_flipped && turned >= 0.5) {
    _flipped = true;
    if (_changesSide) _card->Facedown = !_card->Facedown;
    _card->setCardImage();
  }
  // The width goes from 1 through 0 at the middle back to 1; without abs the second half would be
  // mirrored.
  _card->setScaleX(std::abs(std::cos(M_PI * turned)));
  if (_currTime < FLIP_TIME) return;
  _card->setScaleX(1);
  TimeMan::removeEventListener(UpdateEvent::UPDATE, bind(&FlipOver::onFrameUpdate));
}
