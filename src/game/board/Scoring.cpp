/*
 * Works out the points for a shot, a cleared stack and a cleared tableau from the current board,
 * which therefore has to exist before they are asked for. One mode factor scales all three; the
 * value behind multiplier and setMultiplier is kept apart and does not enter them.
 */
#include "game/board/Scoring.h"

#include "game/app/KestrinTarvo.h"
#include "game/board/FlawlessMode.h"
#include "game/board/GameBoard.h"
#include "game/settings/GameSettings.h"

namespace {

int& counter() {
  static int counter = 1;
  return counter;
}

const GameBoard& board() {
  return *KestrinTarvo::Singleton->CurrentBoard;
}

}  // namespace

int Scoring::getShotPoints(const GameCard& /*card*/) {
  // The drive is added before the mode scales the sum. In made-up round numbers: base 100, 10 for
  // each step, a drive of 3 and a factor of 2 give (100 + 30) * 2 = 260.
  const int drivePoints = board().Longdrive->getCurrentDrive() * GameSettings::CardPointsStreakMultiplier;
  return (GameSettings::CardPoints + drivePoints) * modeMultiplier(board());
}

int Scoring::getClearStackPoints(const GameCard& card) {
  return card.Covering.empty() ? GameSettings::ClearStackPoints * modeMultiplier(board()) : 0;
}

int Scoring::getClearTableauPoints() {
  return board().CardsOnBoard == 0 ? GameSettings::ClearTableauPoints * modeMultiplier(board()) : 0;
}

int Scoring::modeMultiplier(const GameBoard& board) {
  // The factors are never combined; the first case that fits decides. Fire mode comes first, so
  // the super flawless factor does not count while it is active.
  if (board.Longdrive->isFireModeActive()) {
    return FlawlessMode::isFlawless() ? GameSettings::TarvoScoreMultiplier
                                      : GameSettings::FireScoreMultiplier;
  }
  if (FlawlessMode::isSuperFlawless()) return GameSettings::SuperFlawlessScoreMultiplier;
  return FlawlessMode::isFlawless() ? GameSettings::FlawlessScoreMultiplier : 1;
}

int Scoring::multiplier() {
  return counter();
}

void Scoring::setMultiplier(int value) {
  counter() = value;
}
