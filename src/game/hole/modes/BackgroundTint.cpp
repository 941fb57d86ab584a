/*
 * Moves the scenery's light to a new colour over half a second, one step per frame, and stops
 * listening once it is there.
 */
#include "game/hole/modes/BackgroundTint.h"

#include <algorithm>
#include <utility>

#include "framework/Util.h"
#include "game/hole/HoleTime.h"
#include "game/kit/assets/Background.h"

void BackgroundTint::fadeTo(std::uint32_t color) {
  if (color == _color) return;
  _startColor = std::exchange(_color, color);
  _progress = 0;
  HoleTime::frameListen(bind(&BackgroundTint::onFrameUpdate));
}

void BackgroundTint::clear() {
  HoleTime::stopFrameListen(bind(&BackgroundTint::onFrameUpdate));
  _color = NO_TINT;
  Background::setLight(_color);
}

void BackgroundTint::onFrameUpdate(UpdateEvent& event) {
  constexpr double FadeSeconds = 0.5;
  // A frame of 0.05 seconds adds 0.1. The cap makes the last step exactly 1, the value that ends
  // the listening below.
  _progress = std::min(1.0, _progress + event.UpdateIdealDelta / FadeSeconds);
  Background::setLight(Util::interpolateColor(_startColor, _color, _progress));
  if (_progress == 1) HoleTime::stopFrameListen(bind(&BackgroundTint::onFrameUpdate));
}
