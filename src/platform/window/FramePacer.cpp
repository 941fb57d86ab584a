#include "platform/window/FramePacer.h"

#include <algorithm>
#include <cmath>

namespace {

// A step may come this part of a frame early, and a whole frame late: a screen of about the declared rate
// then gets one step a picture, however its beat jitters.
constexpr double EarlyPart = 0.5;
constexpr int MostStepsAPicture = 6;  // after a longer hitch the lost time isn't made up for

double frameMs(double frameRate) {
  return 1000 / std::max(frameRate, 1.0);
}

}  // namespace

double FramePacer::waitMs(double nowMs, double frameRate) const {
  return std::max(0.0, _nextStepAtMs - EarlyPart * frameMs(frameRate) - nowMs);
}

int FramePacer::takeSteps(double nowMs, double frameRate) {
  const double missed = std::max(0.0, std::floor((nowMs - _nextStepAtMs) / frameMs(frameRate)));
  if (missed >= MostStepsAPicture) {
    _nextStepAtMs = nowMs + frameMs(frameRate);
    return 1;
  }
  _nextStepAtMs += (missed + 1) * frameMs(frameRate);
  return static_cast<int>(missed) + 1;
}
