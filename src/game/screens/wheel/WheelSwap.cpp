/*
 * Runs the change from one prize wheel to another as a chain of eased steps, where the end of one
 * step starts the next. The old wheel shrinks and darkens, then whirls away at growing speed. The
 * new one takes over its place and look, slows down to rest and grows to full size.
 * `_restRotation`, read at the start, links the two halves.
 */
#include "game/screens/wheel/WheelSwap.h"

#include "game/kit/assets/SoundEffects.h"
#include "game/screens/wheel/Wheel.h"

namespace {

constexpr double SunkScale = 0.8, SunkLight = 0.3, SwapStepSeconds = 0.3;

}  // namespace

WheelSwap::WheelSwap(std::shared_ptr<Wheel> from, std::shared_ptr<Wheel> to, Callback<> onSwapped,
                     Callback<> onDone)
    : _from(std::move(from)),
      _to(std::move(to)),
      _onSwapped(std::move(onSwapped)),
      _onDone(std::move(onDone)) {}

void WheelSwap::setUp() {
  constexpr double SinkSeconds = 0.5;
  _from->setRotating(true);
  _restRotation = _from->rotation();
  _to->visible = false;
  // Directly below the old wheel, so whatever lies over that one lies over the new one as well.
  _from->parent()->addChildAt(_to, _from->parent()->getChildIndex(_from.get()));
  GenericEaser::scaleTo(_from, SunkScale, SunkScale, SinkSeconds, GenericEaser::ACCELDEACCEL,
                        bind(&WheelSwap::whirl))
      ->addProp("darken", 1, SunkLight);
}

void WheelSwap::whirl() {
  constexpr double Whirl = 720;
  SoundEffects::play(SoundEffects::Whoosh);
  // Two whole turns on top of the rest rotation, which the new wheel then unwinds.
  GenericEaser::rotateTo(_from, _restRotation + Whirl, SwapStepSeconds, GenericEaser::ACCEL,
                         bind(&WheelSwap::exchange));
}

void WheelSwap::exchange() {
  // Taken over while the new wheel is still hidden, so the exchange doesn't show as a jump.
  for (const char* property : {"x", "y", "scaleX", "scaleY", "rotation", "darken"})
    _to->setProperty(property, _from->property(property).value());
  _to->visible = _to->stopping = true;
  _from->destroy();
  GenericEaser::rotateTo(_to, _restRotation, SwapStepSeconds, std::make_shared<Power>(EasingFraction::OUT, 3),
                         bind(&WheelSwap::comeForward));
  _onSwapped();
}

void WheelSwap::comeForward() {
  GenericEaser::ease(_to, SwapStepSeconds)->addProp("darken", SunkLight, 1);
  GenericEaser::scaleTo(_to, 1, 1, SwapStepSeconds, GenericEaser::BACK, _onDone);
}
