/*
 * Lets a mistake stand until the move remembered with it is taken back. While one stands,
 * cardPlayed leaves _lastMove alone, so cardMulligan can tell whether the card returned is the one
 * that clears it. roundComplete succeeds only at par with no mistake standing.
 */
#include "game/hole/challenges/NoMistakeChallenge.h"

#include "game/hole/cards/PlayBoard.h"
#include "game/hole/challenges/ChallengeUINoMistake.h"
#include "game/hole/courses/HoleDescriptor.h"

std::shared_ptr<ChallengeUI> NoMistakeChallenge::buildUI(const std::string& description) {
  return make<ChallengeUINoMistake>(_board, type, description);
}

HoleChallenge::Progress NoMistakeChallenge::progress() const {
  return {_board.CurrentRound, _board.Hole->par()};
}

void NoMistakeChallenge::mistake() {
  // A wrong tap doesn't count while the board has no last card.
  if (_board.LastCard) recordMistake();
}

void NoMistakeChallenge::cardPlayed(const Card& card) {
  if (!_hasMistake) _lastMove = card;
}

void NoMistakeChallenge::cardDrawn(bool error, const Card& /*card*/) {
  // Noted before the mistake, which would freeze _lastMove; taking back this very draw then clears
  // it.
  cardPlayed(_board.DrawButton);
  if (error) recordMistake();
}

void NoMistakeChallenge::recordMistake() {
  // Further mistakes change nothing while one stands, so the panel is told once.
  if (isMet() || std::exchange(_hasMistake, true)) return;
  ui()->challengeFailed();
  checkChallengeFailed();
}

void NoMistakeChallenge::cardMulligan(const Card& card) {
  if (isMet() || card != _lastMove) return;
  _hasMistake = false;
  _lastMove.reset();
  ui()->resetChallenge();
}

void NoMistakeChallenge::roundComplete(int roundNum) {
  if (roundNum >= _board.Hole->par() && !_hasMistake) succeed();
}
