/*
 * Slides a bar with two buttons in from above the screen and passes their taps to the GameBoard.
 * _isOpen guards everything: it keeps a slide from starting twice and makes the buttons deaf while
 * the bar is closed or on its way out.
 */
#include "game/holescreens/HoleFailScreen2.h"

#include "framework/AppBase.h"
#include "framework/easing/GenericEaser.h"
#include "game/board/GameBoard.h"
#include "game/locale/LocalizedStrings.h"
#include "game/ui/Button.h"

namespace {
constexpr double HiddenY = -100, ShownY = 50, SlideTime = 0.3;
}

void HoleFailScreen2::setUp() {
  constexpr double ButtonDistance = 110;
  setX(AppBase::ScreenWidth / 2.0);
  setY(HiddenY);
  _abandonButton =
      addChild(make<Button>(ButtonStyle::WhiteMed, L["ABANDON"], bind(&HoleFailScreen2::onAbandon)));
  _abandonButton->setX(-ButtonDistance);
  _restartButton = addChild(make<Button>(ButtonStyle::OrangeMed, LocalizedStrings::toUpperCase(L["RESTART"]),
                                         bind(&HoleFailScreen2::onRestart)));
  _restartButton->setX(ButtonDistance);
}

void HoleFailScreen2::show() {
  // A repeated call must not restart the slide from HiddenY.
  if (std::exchange(_isOpen, true)) return;
  interactive = true;
  GenericEaser::ease(self(this), SlideTime, GenericEaser::DEACCEL)->addProp("y", HiddenY, ShownY);
}

void HoleFailScreen2::close(bool shouldCleanup) {
  if (std::exchange(_isOpen, false)) {
    interactive = false;
    GenericEaser::ease(self(this), SlideTime, GenericEaser::ACCEL)->addProp("y", ShownY, HiddenY);
  }
  // This also happens when the bar was closed already; it then leaves the scene at once.
  if (shouldCleanup) cleanup();
}

void HoleFailScreen2::cleanup() {
  removeFromParent();
  _abandonButton->cleanup();
  _restartButton->cleanup();
}

void HoleFailScreen2::onAbandon() {
  // The board is held weakly, so a tap after its end does nothing.
  if (const auto board = _board.lock(); board && _isOpen) board->abandonGame();
}

void HoleFailScreen2::onRestart() {
  if (const auto board = _board.lock(); board && _isOpen) board->restartGame();
}
