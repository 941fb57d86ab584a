#include "game/hole/challenges/PolledChallenge.h"

#include "framework/TimeMan.h"

void PolledChallenge::start() {
  constexpr double IntervalSeconds = 0.2;
  constexpr int UntilCancelled = 0;
  TimeMan::callAfter(bind(&PolledChallenge::poll), IntervalSeconds, UntilCancelled);
}

void PolledChallenge::stop() {
  TimeMan::cancelCall(bind(&PolledChallenge::poll));
}

void PolledChallenge::poll() {
  if (!isMet()) check();
  if (isMet()) stop();
}
