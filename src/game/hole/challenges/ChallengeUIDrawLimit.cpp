/*
 * Moves a bar towards a given fraction and colours it by how far it has come. setProgress sets the
 * text at once but only retargets the tween of "progress"; setProperty applies a value to width
 * and tint together, so the two can't drift apart.
 */
#include "game/hole/challenges/ChallengeUIDrawLimit.h"

#include <algorithm>

#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "renderer/elements/VortImage.h"

void ChallengeUIDrawLimit::setProgress(double fraction, const std::string& text) {
  setProgressText(text);
  // A count past its target, such as 6/5, gives a full bar and no more.
  retarget(_progressTween, self(this), "progress", std::clamp(fraction, 0.0, 1.0), FILL_SECONDS,
           GenericEaser::LINEAR);
}

std::uint32_t ChallengeUIDrawLimit::colorAt(double fraction) {
  struct Stop {
    double at;
    std::uint32_t color;
  };
  // Green, yellow, orange, red.
  constexpr Stop Ramp[] = {{0.5, 0x409000}, {0.7, 0xE0E000}, {0.8, 0xE04000}, {0.9, 0xE00000}};
  // Finds the first stop beyond the fraction. For 0.6 that is the one at 0.7, so the colour lies
  // (0.6 - 0.5) / 0.2 = half way from green to yellow. Below 0.5 it stays green, and from 0.9 on
  // it stays red.
  const Stop* const to = std::ranges::upper_bound(Ramp, fraction, {}, &Stop::at);
  if (to == std::begin(Ramp)) return to->color;
  const Stop& from = *std::prev(to);
  if (to == std::end(Ramp)) return from.color;
  return Util::interpolateColor(from.color, to->color, (fraction - from.at) / (to->at - from.at));
}

std::optional<double> ChallengeUIDrawLimit::property(std::string_view name) const {
  return name == "progress" ? _progress : ChallengeUI::property(name);
}

bool ChallengeUIDrawLimit::setProperty(std::string_view name, double value) {
  if (name != "progress") return ChallengeUI::setProperty(name, value);
  _progress = value;
  _fill->setScaleX(value * _fillScale);
  _fill->setTintAdd(colorAt(value));
  return true;
}
