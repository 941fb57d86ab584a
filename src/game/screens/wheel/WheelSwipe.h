#pragma once

#include <optional>

#include "platform/core/Geometry.h"

// Tells a swipe along the prize wheel from any other touch. Points are units from the wheel's hub.
class WheelSwipe {
 public:
  enum class Turn { None, Clockwise, CounterClockwise };

  void press(Point point);
  Turn move(Point point);  // a turn ends the swipe
  void release() { _touching = false; }

 private:
  bool _touching = false;
  std::optional<double> _touchStartAngle;  // of the first move on the wheel
};
