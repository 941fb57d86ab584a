#include "game/hole/prompts/HoleFailScreen2.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/board/GameBoard.h"
#include "game/kit/ui/ButtonBase.h"
#include "game/kit/ui/ButtonUtils.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"

namespace {
constexpr double HiddenY = -160, ShownY = 0, SlideTime = 0.3;
}

void HoleFailScreen2::setUp() {
  constexpr int SheetWidth = 800, SheetHeight = 600;
  setX(AppBase::ScreenWidth / 2.0);
  setY(HiddenY);
  const auto art = Platform::the().symbols->create("link_abandon_btn2");
  const auto write = [&art](const char* field, const std::string& text) {
    Util::setText(art->findAs<TextField>(field), text);
  };
  write("inst_text", L["OUT_OF_CARDS"]);
  write("inst_AbandonHoleText", LocalizedStrings::toUpperCase(L["ABANDON"]));
  write("inst_RestartText", LocalizedStrings::toUpperCase(L["RESTART"]));
  const auto plank = addChild(VortUtils::spriteToVortElement(
      art, {"inst_plank", "inst_abandonBtn", "inst_restartBtn"}, SheetWidth, SheetHeight));
  _abandonButton = ButtonUtils::vortImageToButton(plank->getChildByName<VortImage>("inst_abandonBtn"),
                                                  bind(&HoleFailScreen2::onAbandon));
  _restartButton = ButtonUtils::vortImageToButton(plank->getChildByName<VortImage>("inst_restartBtn"),
                                                  bind(&HoleFailScreen2::onRestart));
}

void HoleFailScreen2::show() {
  if (std::exchange(_isOpen, true)) return;
  interactive = true;
  GenericEaser::ease(self(this), SlideTime, GenericEaser::DEACCEL)->addProp("y", HiddenY, ShownY);
}

void HoleFailScreen2::close(bool shouldCleanup) {
  if (std::exchange(_isOpen, false)) {
    interactive = false;
    GenericEaser::ease(self(this), SlideTime, GenericEaser::ACCEL)->addProp("y", ShownY, HiddenY);
  }
  if (shouldCleanup) cleanup();
}

void HoleFailScreen2::cleanup() {
  removeFromParent();
  _abandonButton->cleanup();
  _restartButton->cleanup();
}

void HoleFailScreen2::onAbandon() {
  if (const auto board = _board.lock(); board && _isOpen) board->abandonGame();
}

void HoleFailScreen2::onRestart() {
  if (const auto board = _board.lock(); board && _isOpen) board->restartGame();
}
