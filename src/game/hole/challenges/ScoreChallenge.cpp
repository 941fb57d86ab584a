/*
 * Copies the board's score into the challenge and its panel when a card is hit or taken back.
 */
#include "game/hole/challenges/ScoreChallenge.h"

#include "framework/Util.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/challenges/ChallengeUI.h"
#include "game/hole/hud/ScoreDisplay.h"

void ScoreChallenge::cardHit(const Card& /*card*/) {
  readScore();
  // Strictly above: at a target of 5000, a score of 5000 is not enough.
  if (_lastScore > _target) succeed();
}

void ScoreChallenge::readScore() {
  if (isMet()) return;
  _lastScore = _board.Score->getScore();
  showProgress();
}

void ScoreChallenge::showProgress() {
  ui()->setProgress(progress().fraction(),
                    Util::numberFormat(_lastScore) + "/" + Util::numberFormat(_target));
}
