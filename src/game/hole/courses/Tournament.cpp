/*
 * Compares a tournament's times with the wall clock; a missing time is not a number, so its
 * comparisons are false and its countdown gives 0.
 */
#include "game/hole/courses/Tournament.h"

#include <cmath>

#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/data/Value.h"

namespace {

double millisecondsUntil(double timeMs) {
  return timeMs - Platform::the().clock->wallClockMs();
}

int wholeSecondsUntil(double timeMs) {
  return std::isnan(timeMs) ? 0 : Value(millisecondsUntil(timeMs) / 1000).integer();
}

}  // namespace

bool Tournament::hasTimes() const {
  return !std::isnan(timeStart) && !std::isnan(timeEnd);
}

bool Tournament::isActive() const {
  // The start belongs to the window and the end doesn't, so of two tournaments that follow on
  // directly only one is active at the change.
  return millisecondsUntil(timeStart) <= 0 && millisecondsUntil(timeEnd) > 0;
}

bool Tournament::hasStarted() const {
  return millisecondsUntil(timeStart) < 0;
}

bool Tournament::isOver() const {
  return millisecondsUntil(timeEnd) < 0;
}

int Tournament::getSecondsRemaining() const {
  return wholeSecondsUntil(timeEnd);
}

int Tournament::getSecondsUntil() const {
  return wholeSecondsUntil(timeStart);
}
