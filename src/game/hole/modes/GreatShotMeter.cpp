#include "game/hole/modes/GreatShotMeter.h"

#include <utility>

#include "game/hole/board/GameBoard.h"

void GreatShotMeter::cardPlayed(const Card& card) {
  if (card->Suit == GameCard::SUIT_BONUS || card->HazardType == GameCard::HAZARD_SANDWEDGE) return;
  _previousStreak = _currentStreak++;
  if (_currentStreak < 2) return;
  MiniLog& log = _board.Minilog;
  ++log.NumStreakCards;
  if (_currentStreak == 2) {
    ++log.NumStreakCards;
    ++log.NumStreaks;
  }
  log.setStreak(_currentStreak);
}

void GreatShotMeter::cardDrawn(const Callback<>& callback) {
  _previousStreak = std::exchange(_currentStreak, 0);
  callback();
}

void GreatShotMeter::cardMulligan(const Card& card) {
  if (card->Suit == GameCard::SUIT_BONUS) return;
  _currentStreak = _previousStreak;
  if (card == _board.DrawButton || _currentStreak < 1) return;
  MiniLog& log = _board.Minilog;
  --log.NumStreakCards;
  if (_currentStreak == 1) {
    --log.NumStreakCards;
    --log.NumStreaks;
  }
}
