#include "game/hole/board/Scoring.h"

#include "game/core/settings/GameSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"

namespace {

int& counter() {
  static int counter = 1;
  return counter;
}

}  // namespace

int Scoring::getShotPoints(const GameCard& /*card*/) {
  const int drivePoints =
      currentBoard().Longdrive->getCurrentDrive() * GameSettings::CardPointsStreakMultiplier;
  return (GameSettings::CardPoints + drivePoints) * modeMultiplier(currentBoard());
}

int Scoring::getClearStackPoints(const GameCard& card) {
  return card.Covering.empty() ? GameSettings::ClearStackPoints * modeMultiplier(currentBoard()) : 0;
}

int Scoring::getClearTableauPoints() {
  return currentBoard().CardsOnBoard == 0 ? GameSettings::ClearTableauPoints * modeMultiplier(currentBoard())
                                          : 0;
}

int Scoring::modeMultiplier(const GameBoard& board) {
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
