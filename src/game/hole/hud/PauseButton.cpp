/*
 * Slides one shared button in and out at the lower edge of the screen and opens the pause menu
 * when it is tapped. show puts it into the stage's base layer and hide takes it out again once the
 * slide is over. Both go through slideTo, so a new slide replaces the one under way.
 */
#include "game/hole/hud/PauseButton.h"

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/hud/HudPicture.h"
#include "game/kit/assets/TextStyles.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"

namespace {
constexpr double FromLeft = 50, ShownAbove = 80, HiddenBelow = 80;
}

const std::shared_ptr<PauseButton>& PauseButton::instance() {
  static const auto button = make<PauseButton>();
  return button;
}

PauseButton::PauseButton() : ButtonBase(make<VortImage>(hudPicture("pause_btn"))) {}

void PauseButton::setUp() {
  constexpr int TextWidth = 80, TextHeight = 60;
  constexpr double TextX = 55, TextY = 77, TextTilt = -6.1;  // the digits stand 3 lower in their line
  ButtonBase::setUp();
  setOnClick(bind(&PauseButton::onTap));

  const TextFormat format{.font = TextStyles::EMBEDDED_FONT_STANDARD,
                          .size = 42,
                          .color = 0x000000,
                          .align = TextAlign::Center,
                          .leading = -4};
  _pauseText = addChild(make<VortTextRendered>(TextWidth, TextHeight, "", format));
  _pauseText->center();
  _pauseText->setX(TextX);
  _pauseText->setY(TextY);
  _pauseText->setRotation(TextTilt);
  // Starts level with the lower edge, so the first show travels 80 units. After a full hide it
  // travels 160, from 80 below the edge to 80 above it.
  setY(AppBase::ScreenHeight);
}

void PauseButton::setText(std::string_view text) {
  _pauseText->setText(text);
}

void PauseButton::show() {
  constexpr double Seconds = 0.3;
  visible = true;
  // Worked out at each show, so the sign follows the value that VisibleOffset has by then.
  setX(AppBase::VisibleOffset + FromLeft);
  KestrinTarvo::GameStage->getLayerBase()->addChild(self(this));
  slideTo(AppBase::ScreenHeight - ShownAbove, Seconds, GenericEaser::DEACCEL);
  enable();
}

void PauseButton::hide() {
  constexpr double Seconds = 0.2;
  slideTo(AppBase::ScreenHeight + HiddenBelow, Seconds, GenericEaser::ACCEL, bind(&PauseButton::onHidden));
}

void PauseButton::slideTo(double toY, double seconds, const Easer& easer, const Callback<>& onDone) {
  // The weak pointer is empty once a slide is over and released, so just a living one is ended.
  // The new slide starts from the present y.
  if (const auto slide = _slide.lock()) slide->terminate();
  _slide = GenericEaser::ease(self(this), seconds, easer, onDone)->addProp("y", y(), toY);
}

void PauseButton::onHidden() {
  visible = false;
  removeFromParent();
}

void PauseButton::onTap() {
  constexpr double RestSeconds = 1;
  if (!KestrinTarvo::isGameInProgress()) return;  // the hole was left since the press
  GameLinks::the().showPauseMenu();
  // Taps are refused for one second, so a quick second tap does not ask for the menu again.
  interactive = false;
  TimeMan::callAfter(bind(&PauseButton::enable), RestSeconds);
}
