/*
 * Copies the board's standing into plain values, so an outcome keeps its answers while the board
 * plays on.
 */
#include "game/hole/board/HoleOutcome.h"

#include "game/hole/board/GameBoard.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/courses/HoleDescriptor.h"

// Later initializers read hole and hasClearedAll, so these must stay declared before score.
HoleOutcome::HoleOutcome(const GameBoard& board)
    : hole(board.Hole),
      hasClearedAll(board.CurrentRound >= hole->par()),
      hasMetChallenge(board.MetChallenge()),
      score(hasClearedAll ? board.TotalScore() : board.ScoreBase()),
      starsByScore(board.NumStarsEarned()),
      hasUnlockedHole(board.PlayerUnlockedNextHole),
      hasUnlockedCourse(board.PlayerUnlockedNextCourse) {}

bool HoleOutcome::givesLifeBack() const {
  return hasClearedAll && starsByScore > 0 && HoleStart::livesToPlay(hole->id) > 0;
}
