/*
 * Measures the angle that a touch sweeps around the hub and reports a turn once it reaches 10
 * degrees. `press` arms it, the first `move` on the ring sets the start angle, and a reported turn
 * disarms it until the next press.
 */
#include "game/screens/wheel/WheelSwipe.h"

#include <cmath>

#include "framework/Util.h"

namespace {

bool isOnRing(Point point) {
  constexpr double INNER_RADIUS_SQR = 400, WHEEL_RADIUS_SQR = 78400;
  const double squared = point.x * point.x + point.y * point.y;
  return squared >= INNER_RADIUS_SQR && squared <= WHEEL_RADIUS_SQR;
}

}  // namespace

void WheelSwipe::press(Point point) {
  _touching = isOnRing(point);
  _touchStartAngle.reset();
}

WheelSwipe::Turn WheelSwipe::move(Point point) {
  constexpr double ACTIVEATION_ANGLE = 10;
  if (!_touching || !isOnRing(point)) return Turn::None;
  const double angle = std::atan2(point.y, point.x) * Util::RadianToDegree;
  if (!_touchStartAngle) _touchStartAngle = angle;
  // atan2 jumps from 180 to -180 degrees: a move from 175 to -175 would otherwise count as -350,
  // not as 10.
  const double swept = Util::normalizeAngle(angle - *_touchStartAngle);
  if (std::abs(swept) < ACTIVEATION_ANGLE) return Turn::None;
  release();
  return swept > 0 ? Turn::Clockwise : Turn::CounterClockwise;
}
