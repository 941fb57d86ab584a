// How X-ray vision begins: a whirl over the draw pile, and a flash.

#include "framework/AppBase.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hud/CardFrame.h"
#include "game/kit/assets/Particles.h"
#include "game/kit/effects/Sparks.h"
#include "renderer/elements/VortRect.h"

namespace {

constexpr double DarkeningSeconds = 0.3, WhirlSeconds = 1.5, WhirlToSparks = 1.5, SparksToFlash = 0.1;
constexpr double SparksSeconds = 0.2, FlashSeconds = 0.05, FlashToVision = 0.2;
constexpr double UndarkenSeconds = 0.5, FlashFadeSeconds = 0.8;

}  // namespace

void CardFrame::xRayStart(const Callback<>& onComplete) {
  constexpr double Darkness = 0.5;
  if (_useXRayVision) return onComplete();
  _onXRayStarted = onComplete;
  _board.PowerupDarken->visible = true;
  HoleEaser::fadeIn(_board.PowerupDarken, DarkeningSeconds, Darkness, bind(&CardFrame::xRayWhirl));
}

// Needs _xRayVisionCard to be set. The card's x and y count as a place in the front layer and go
// through global coordinates to StageEffects.
Point CardFrame::xRayPlace() const {
  constexpr double Left = 5, Up = 20;
  const Point place =
      _board.StageEffects->globalToLocal(_front->localToGlobal({_xRayVisionCard->x(), _xRayVisionCard->y()}));
  return {place.x - Left, place.y - Up};
}

void CardFrame::xRayWhirl() {
  Sparks::burst(*_board.StageEffects, xRayPlace(), WhirlSeconds, Particles::XRayVortexConfig);
  HoleTime::callAfter(bind(&CardFrame::xRaySparks), WhirlToSparks);
}

void CardFrame::xRaySparks() {
  Sparks::burst(*_board.StageEffects, xRayPlace(), SparksSeconds, Particles::XRayActivateConfig);
  HoleTime::callAfter(bind(&CardFrame::xRayFlash), SparksToFlash);
}

void CardFrame::xRayFlash() {
  constexpr double Brightness = 0.9;
  const Rect screen = AppBase::fullScreen();
  _flash = make<VortRect>(static_cast<int>(screen.width), static_cast<int>(screen.height), 0xFFFFFF);
  _flash->setX(screen.x);
  _flash->setY(screen.y);
  _board.StageEffects->addChild(_flash);
  HoleEaser::fadeIn(_flash, FlashSeconds, Brightness);
  HoleTime::callAfter(bind(&CardFrame::xRayBegin), FlashToVision);
}

// The vision is switched on while the flash is at its brightest, which hides the change. Both
// members are emptied as they are handed over; the caller's callback runs once the flash has
// faded, 0.8 seconds later.
void CardFrame::xRayBegin() {
  activateXRayVision(true);
  HoleEaser::fadeOut(_board.PowerupDarken, UndarkenSeconds,
                     [darkening = _board.PowerupDarken] { darkening->visible = false; });
  HoleEaser::fadeOut(std::exchange(_flash, nullptr), FlashFadeSeconds, std::exchange(_onXRayStarted, nullptr),
                     true);
}
