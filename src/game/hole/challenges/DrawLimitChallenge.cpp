/*
 * Counts draws in a row: a play sets the count to 0, a draw adds one, and taking back a draw
 * removes one.
 */
#include "game/hole/challenges/DrawLimitChallenge.h"

#include "game/hole/cards/PlayBoard.h"
#include "game/hole/challenges/ChallengeUIDrawLimit.h"

std::shared_ptr<ChallengeUI> DrawLimitChallenge::buildUI(const std::string& description) {
  return make<ChallengeUIDrawLimit>(_board, type, description);
}

void DrawLimitChallenge::cardMulligan(const Card& card) {
  if (card == _board.DrawButton) count(_draws - 1);
}

void DrawLimitChallenge::count(int draws) {
  // Past the limit the count is frozen, so a later play or mulligan can't win the challenge back.
  if (!isMet()) return;
  _draws = draws;
  showProgress();
}
