/*
 * Slides a sign in from above the screen and takes taps only once it has arrived; a press or the
 * way out ends that at once.
 */
#include "game/screens/wheel/WheelCloseButton.h"

#include "framework/AppBase.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/TextStyles.h"
#include "game/screens/wheel/WheelArt.h"
#include "renderer/elements/VortImage.h"

namespace {

constexpr double CloseShownY = 95, CloseHiddenY = -105, CloseSlideSeconds = 0.5;

}  // namespace

void WheelCloseButton::setUp() {
  constexpr double FromLeftEdge = 100, LabelTurn = -6;
  constexpr Point LabelPlace{0, 22};
  constexpr int LabelWidth = 168;
  name = "backButton";
  visible = interactive = false;
  setX(FromLeftEdge + AppBase::VisibleOffset);
  setY(CloseHiddenY);
  // The picture takes the tap, while the button's own `interactive`, off until the first slide has
  // ended, decides whether taps count.
  WheelArt::addCentered(*this, "backButton")->interactive = true;
  WheelArt::addLabel(*this, L["BACK_TO_GAME"],
                     {.font = TextStyles::EMBEDDED_FONT_STANDARD, .size = 22, .color = 0}, LabelWidth,
                     LabelPlace, LabelTurn);
}

void WheelCloseButton::slideIn() {
  visible = true;
  // Taps are allowed by the slide's end, not its start, so a moving sign cannot be pressed.
  _slide.moveTo(self(this), "y", CloseShownY, CloseSlideSeconds, GenericEaser::POWERINOUT,
                bind(&WheelCloseButton::takeTaps));
}

void WheelCloseButton::slideOut() {
  interactive = false;
  _slide.moveTo(self(this), "y", CloseHiddenY, CloseSlideSeconds, GenericEaser::POWERINOUT);
}

void WheelCloseButton::press() {
  constexpr double PopScale = 1.1, PopSeconds = 0.3;
  // Stays off until the next slideIn has finished, so one press cannot be followed by a second.
  interactive = false;
  SoundEffects::play(SoundEffects::Button);
  GenericEaser::scaleTo(self(this), PopScale, PopScale, PopSeconds, GenericEaser::WAVE)->Reset = true;
}
