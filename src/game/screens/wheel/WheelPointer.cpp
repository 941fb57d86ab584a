/*
 * Bends the pointer as the pegs of the turning wheel push it, and lets it spring back when one
 * slips past.
 */
#include "game/screens/wheel/WheelPointer.h"

#include <cmath>
#include <utility>

#include "framework/Util.h"
#include "game/screens/wheel/Wheel.h"
#include "game/screens/wheel/WheelArt.h"

namespace {

constexpr double PegSpacing = 15;  // degrees

}  // namespace

void WheelPointer::setUp() {
  constexpr Point Pivot{75, 41};  // in its picture
  name = "wheelPointer";
  interactive = false;
  addImage(WheelArt::picture("DailySpin_Spinner"), -Pivot.x, -Pivot.y);
}

double WheelPointer::bendAt(double wheelRotation, bool clockwise) {
  constexpr double Leverage = 3.8, ClockwiseLead = 8.5, CounterLead = -1;
  double turned = wheelRotation < 0 ? wheelRotation + 360 : wheelRotation;
  if (!clockwise && turned > 0) turned -= 360;
  // fmod keeps the sign, so each direction bends its own way. Clockwise at 10 degrees, 18.5 leaves
  // 3.5 and a bend of about -13; counter-clockwise, -351 leaves -6 and about 22.
  const double pushed = std::fmod(turned + (clockwise ? ClockwiseLead : CounterLead), PegSpacing);
  return -std::atan(Leverage * std::tan(pushed * Util::DegreeToRadian)) * Util::RadianToDegree;
}

void WheelPointer::follow(const Wheel& wheel, bool clockwise) {
  constexpr double SlipsAt = 34, ReturnSeconds = 0.05;
  const double moved = wheel.rotation() - std::exchange(_lastRotation, wheel.rotation());
  // While the wheel settles, a pointer at rest or on its way there is not caught again.
  if (wheel.stopping && (rotation() == 0 || _return.isRunning())) return;

  const double bend = bendAt(wheel.rotation(), clockwise);
  if (std::abs(bend) <= SlipsAt) {
    _return.halt();
    setRotation(bend);
  } else if (std::abs(moved) > PegSpacing) {
    // More than a peg went by since the last call, too fast for an eased return.
    setRotation(0);
  } else if (rotation() != 0 && !_return.isRunning()) {
    _return = GenericEaser::rotateTo(self(this), 0, ReturnSeconds);
  }
}
