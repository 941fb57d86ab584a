#pragma once

#include "framework/easing/Motion.h"
#include "renderer/elements/VortElementContainer.h"

class Wheel;

// The pointer at the right of the prize wheel. Every peg bends it, until it slips off and snaps back.
class WheelPointer : public VortElementContainer {
 public:
  void setUp() override;

  // Every frame.
  void follow(const Wheel& wheel, bool clockwise);

  // Degrees by which the nearest peg would bend it, if it never slipped.
  static double bendAt(double wheelRotation, bool clockwise);

 private:
  double _lastRotation = 0;  // of the wheel
  Motion _return;
};
