#pragma once

#include "platform/core/Geometry.h"

// The way of everything that is thrown: evenly sideways, up and down under gravity, and exactly on the target
// at the end, whatever the distance. Lengths in units.
struct ThrowCurve {
  static constexpr double ARC_TIME = 0.6;
  static constexpr double GRAVITY = 2290;    // units / s², not halved
  static constexpr double SPIN_RATE = 2160;  // degrees / s

  Point start;
  Point dest;

  static double fraction(double seconds) { return seconds / ARC_TIME; }
  Point at(double seconds) const {
    const double velocity = (dest.y - start.y) / ARC_TIME - GRAVITY * ARC_TIME;
    return {start.x + (dest.x - start.x) * fraction(seconds),
            start.y + velocity * seconds + GRAVITY * seconds * seconds};
  }
};
