/*
 * Works out points from the settings, the current drive and the modes that are on at the moment of
 * the call. Nothing is remembered for each card, so whoever takes points back must first restore
 * the drive and modes they were given at. Points for leftover cards pass through no mode
 * multiplier.
 */
#include "game/hole/board/Scoring.h"

#include <algorithm>

#include "game/core/settings/DealSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/OfHole.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/board/LongDrive.h"
#include "game/hole/cards/PlayBoard.h"

namespace {

struct ScoreCounter {
  int multiplier = 1;
};
OfHole<ScoreCounter> scoreCounter;

int multiplied(double points) {
  // The cap applies after the multiplier, to one award and not to a total.
  constexpr double MostAtOnce = 1e6;
  return Scoring::bounded(std::min(points * Scoring::modeMultiplier(*PlayBoard::current()), MostAtOnce));
}

}  // namespace

int Scoring::bounded(double points) {
  constexpr double MostPoints = 1e9;  // two of them still add up
  // Clamped as a double, since casting one beyond int's range is undefined. Two maxima make
  // 2,000,000,000, still below 2,147,483,647.
  return static_cast<int>(std::clamp(points, 0.0, MostPoints));
}

int Scoring::getLeftoverCardPoints(const PlayBoard& board, int counted) {
  if (!board.shouldUse52CardDeckRules()) return bounded(GameSettings::LeftoverDrawBonusPoints);
  return bounded(GameSettings::Setting52Card_LeftoverDrawBonusPointBase +
                 (counted + 1.0) * GameSettings::Setting52Card_LeftoverDrawBonusPointIncrease);
}

int Scoring::getShotPoints(const GameCard& /*card*/) {
  const double drivePoints =
      1.0 * PlayBoard::current()->Longdrive->getCurrentDrive() * GameSettings::CardPointsStreakMultiplier;
  // With 100 card points, 10 for each step and a drive of 4 this is 140, or 280 at a multiplier of
  // 2.
  return multiplied(GameSettings::CardPoints + drivePoints);
}

int Scoring::getClearStackPoints(const GameCard& card) {
  return card.Covering.empty() ? multiplied(GameSettings::ClearStackPoints) : 0;
}

int Scoring::getClearTableauPoints() {
  return PlayBoard::current()->CardsOnBoard == 0 ? multiplied(GameSettings::ClearTableauPoints) : 0;
}

int Scoring::modeMultiplier(const PlayBoard& board) {
  // Fire is asked first, so Super Flawless has its own multiplier only outside Fire.
  if (board.Longdrive->isFireModeActive()) {
    return FlawlessMode::isFlawless() ? GameSettings::TarvoScoreMultiplier
                                      : GameSettings::FireScoreMultiplier;
  }
  if (FlawlessMode::isSuperFlawless()) return GameSettings::SuperFlawlessScoreMultiplier;
  return FlawlessMode::isFlawless() ? GameSettings::FlawlessScoreMultiplier : 1;
}

int Scoring::multiplier() {
  return scoreCounter->multiplier;
}

void Scoring::setMultiplier(int value) {
  scoreCounter->multiplier = value;
}
