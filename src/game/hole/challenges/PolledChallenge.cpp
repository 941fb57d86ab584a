/*
 * Runs the derived class's check on a repeating timer until the challenge is met, and then cancels
 * the timer.
 */
#include "game/hole/challenges/PolledChallenge.h"

#include "game/hole/HoleTime.h"

void PolledChallenge::start() {
  constexpr double IntervalSeconds = 0.2;
  constexpr int UntilCancelled = 0;
  HoleTime::callAfter(bind(&PolledChallenge::poll), IntervalSeconds, UntilCancelled);
}

void PolledChallenge::stop() {
  HoleTime::cancelCall(bind(&PolledChallenge::poll));
}

void PolledChallenge::poll() {
  if (!isMet()) check();
  if (isMet()) stop();
}
