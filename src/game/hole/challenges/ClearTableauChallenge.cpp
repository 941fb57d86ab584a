/*
 * Counts cleared tableaus against the hole's par. setUp has to come before roundComplete, since a
 * target still at 0 would be met by the first round.
 */
#include "game/hole/challenges/ClearTableauChallenge.h"

#include "game/hole/cards/PlayBoard.h"
#include "game/hole/challenges/ChallengeUIClearTab.h"
#include "game/hole/courses/HoleDescriptor.h"

void ClearTableauChallenge::setUp() {
  _tableaus.target = _board.Hole->par();
}

std::shared_ptr<ChallengeUI> ClearTableauChallenge::buildUI(const std::string& description) {
  return make<ChallengeUIClearTab>(_board, type, description);
}

void ClearTableauChallenge::roundComplete(int roundNum) {
  _tableaus.reached = roundNum;
  if (_tableaus.missing() <= 0) setMet();
}
