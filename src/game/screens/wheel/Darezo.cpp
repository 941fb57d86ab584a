/*
 * Plays the darezo's part in a spin as a chain of states, each with its own movie or picture.
 * `startJump` sets it off; the end of the jump movie leads to running, a timer to the roll, and
 * the roll to `flyOff`. `setState` is the one place where pictures are switched and pending
 * motions ended, so `startIdle` can break in at any point of the chain.
 */
#include "game/screens/wheel/Darezo.h"

#include "framework/Util.h"
#include "framework/easing/GenericEaserStepProp.h"
#include "game/kit/effects/BezierTranslate.h"
#include "game/screens/wheel/WheelArt.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortMovie.h"

namespace {

constexpr double ShadowFadeSeconds = 0.3;

}  // namespace

void Darezo::setUp() {
  using enum WheelArt::Plays;
  constexpr double DAREZO_START_Y = 40, ShadowScale = 0.95;
  constexpr Point ShadowPlace{496, 325};
  name = "darezo";
  interactive = false;
  // The negative scale undoes the mirroring by the screen, which sets this container's own scale
  // to -1: the shadow comes out at 0.95, the right way round.
  _darezoShadow = addImage(WheelArt::characterPicture("Darezo_Shadow"), ShadowPlace.x, ShadowPlace.y,
                           -ShadowScale, ShadowScale);
  _darezoIdle = addChild(WheelArt::movie("Darezo", 0, 11, Looping));
  _darezoIdle->setY(DAREZO_START_Y);
  _darezoJump = addChild(WheelArt::movie("Darezo", 12, 21, Once));
  _darezoRun = addChild(WheelArt::movie("Darezo", 22, 27, Looping));
  _darezoRoll = addImage(WheelArt::characterPicture("Darezo28"));
  _darezoRoll->center();
  setState(STATE_IDLE);
}

// Whatever the former state had set going ends with it.
void Darezo::setState(std::string_view state) {
  _state = state;
  for (const auto& [movie, itsState] :
       {std::pair(_darezoIdle, STATE_IDLE), std::pair(_darezoJump, STATE_JUMPING_TO_WHEEL),
        std::pair(_darezoRun, STATE_RUNNING_IN_WHEEL)}) {
    movie->visible = state == itsState;
    movie->visible ? movie->gotoAndPlay(0) : movie->stop();
  }
  _darezoRoll->visible = state == STATE_ANIMATING_OFF_SCREEN;
  // Without this, a timer from an interrupted run would send him rolling out of his idle pose. The
  // shadow's fade is not ended here, as it may outlast the short jump.
  TimeMan::cancelCall(bind(&Darezo::startAnimatingOffScreen));
  _rolling.halt();
  _bouncing.halt();
  // The pointer is weak, so a flight that has ended and gone needs no stopping.
  if (const auto flight = _flight.lock()) flight->stop();
}

void Darezo::startIdle() {
  setState(STATE_IDLE);
  _shadowFade.moveTo(_darezoShadow, "alpha", 1, ShadowFadeSeconds);
}

void Darezo::startJump() {
  setState(STATE_JUMPING_TO_WHEEL);
  _darezoJump->setFunctionOnComplete(bind(&Darezo::startRunningOnWheel));
  _shadowFade.moveTo(_darezoShadow, "alpha", 0, ShadowFadeSeconds);
}

void Darezo::startRunningOnWheel() {
  constexpr double RunSeconds = 1;
  setState(STATE_RUNNING_IN_WHEEL);
  TimeMan::callAfter(bind(&Darezo::startAnimatingOffScreen), RunSeconds);
}

// Every other time he rattles round inside the wheel first.
void Darezo::startAnimatingOffScreen() {
  constexpr Point Start{100, 190};
  constexpr double Roll = -640, RollSeconds = 3, BounceSeconds = 0.2;
  setState(STATE_ANIMATING_OFF_SCREEN);
  _darezoRoll->setX(Start.x);
  _darezoRoll->setY(Start.y);
  _rolling = GenericEaser::rotateTo(_darezoRoll, Roll, RollSeconds, GenericEaser::DEACCEL);
  // A random draw decides, so the same way can come several times in a row. The three bounces take
  // 0.6 seconds and the flight 1, both less than the roll's 3, so he is still turning when he
  // leaves.
  if (Util::randNumber(1) < 0.5) return flyOff();
  _bouncing = GenericEaser::stepProp(_darezoRoll, "x", {263, -80, 0}, std::vector(3, BounceSeconds),
                                     GenericEaser::LINEAR, bind(&Darezo::flyOff))
                  ->addStepProp("y", {-113, -100, 185});
}

void Darezo::flyOff() {
  constexpr Point Above{500, -500}, OffScreen{1000, 400};
  constexpr double Seconds = 1;
  // Both control points are the same, which pulls the path up in a high arc. In the mirrored
  // container at x 500, the end at 1000 lies at 500 - 1000 = -500 on the screen, past its left
  // edge.
  _flight = make<BezierTranslate>(_darezoRoll, Point{_darezoRoll->x(), _darezoRoll->y()}, Above, Above,
                                  OffScreen, Seconds);
}
