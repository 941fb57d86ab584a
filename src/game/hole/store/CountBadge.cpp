/*
 * Shows a number on a disc and walks it towards a target. Each step changes the number by one,
 * tells the handler, and lets the end of its pulse call the next step, until the shown count and
 * the target agree.
 */
#include "game/hole/store/CountBadge.h"

#include <algorithm>
#include <string>

#include "game/hole/HoleTime.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/TextStyles.h"
#include "renderer/elements/VortTextRendered.h"

void CountBadge::setUp() {
  constexpr double TextWidth = 44, TextHeight = 44, TextSize = 30;
  interactive = false;
  setAlpha(0);
  _disc = addChild(make<VortElementContainer>());
  StoreLook::addCentered(*_disc, StoreLook::piece("inst_countBadge"));
  _number = StoreLook::addText(*_disc, "0", {TextStyles::GENERIC_BUTTON, TextSize}, TextWidth, TextHeight);
}

void CountBadge::setCount(int count) {
  _target = std::max(count, 0);
  show(_target);
}

void CountBadge::countTo(int count) {
  _target = std::max(count, 0);
  // Steps under way read _target anew when their pulse ends, so no second chain is started. From 2
  // to 4 the handler gets (2, 3) and (3, 4).
  if (!_isStepping) step();
}

void CountBadge::step() {
  constexpr double Seconds = 0.2, Swelled = 1.3, Shrunk = 0.7;
  _isStepping = _shown != _target;
  if (!_isStepping) return;

  const int before = _shown;
  const bool rises = _target > before;
  show(rises ? before + 1 : before - 1);
  _onStep(before, _shown);
  const double peak = rises ? Swelled : Shrunk;
  HoleEaser::ease(_disc, Seconds, GenericEaser::WAVE, bind(&CountBadge::step))
      ->addProp("scaleX", 1, peak)
      ->addProp("scaleY", 1, peak)
      ->Reset = true;
}

void CountBadge::show(int count) {
  _shown = count;
  _number->setText(std::to_string(count));
}
