#include "platform/window/FramePacer.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

// A step may come this part of a frame early, and a whole frame late: a screen of about the declared rate
// then gets one step a picture, however its beat jitters.
constexpr double EarlyPart = 0.5;
constexpr int StepsOfAHitch = 6;       // a single picture that late would make every motion jump
constexpr int MostStepsAPicture = 20;  // below three pictures a second the game slows down

double frameMs(double frameRate) {
  return 1000 / std::max(frameRate, 1.0);
}

}  // namespace

double FramePacer::waitMs(double nowMs, double frameRate) const {
  return std::max(0.0, _nextStepAtMs - EarlyPart * frameMs(frameRate) - nowMs);
}

int FramePacer::takeSteps(double nowMs, double frameRate) {
  const double missed = std::max(0.0, std::floor((nowMs - _nextStepAtMs) / frameMs(frameRate)));
  const bool wasLate = std::exchange(_isLate, missed > 0);
  const bool isHitch = missed >= StepsOfAHitch && !wasLate;
  if (isHitch || missed >= MostStepsAPicture) {
    _nextStepAtMs = nowMs + frameMs(frameRate);
    return isHitch ? 1 : MostStepsAPicture;
  }
  _nextStepAtMs += (missed + 1) * frameMs(frameRate);
  return static_cast<int>(missed) + 1;
}
