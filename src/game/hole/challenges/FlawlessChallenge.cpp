/*
 * Follows the run that FlawlessMode counts and itself stores only the best one. Mistakes and
 * overlooked plays are the moments when it checks whether the goal is still in reach.
 */
#include "game/hole/challenges/FlawlessChallenge.h"

#include <algorithm>

#include "game/hole/board/FlawlessMode.h"

HoleChallenge::Progress FlawlessChallenge::progress() const {
  const int threshold = FlawlessMode::getCardsBeforeFlawlessStarts();
  // Once met, it stays full even if the run breaks later.
  return {isMet() ? threshold : FlawlessMode::getFlawlessRun(), threshold};
}

void FlawlessChallenge::cardPlayed(const Card& /*card*/) {
  if (isMet()) return;
  if (FlawlessMode::isFlawlessOrSuperFlawless()) succeed();
  // Comes after succeed, so a winning play records the full threshold.
  _bestRun = std::max(_bestRun, progress().reached);
  showProgress();
}

void FlawlessChallenge::mistake() {
  showProgress();
  checkChallengeFailed();
}

void FlawlessChallenge::cardDrawn(bool error, const Card& /*card*/) {
  showProgress();
  if (error) checkChallengeFailed();
}
