#pragma once

#include <memory>

#include "platform/core/Callback.h"

class GameBoard;
class GameCard;

// Counts the plays in a row without a draw, for the hole's statistics. The meter that fills and pays is still
// to come: it never runs.
class GreatShotMeter : public Object {
 public:
  using Card = std::shared_ptr<GameCard>;

  explicit GreatShotMeter(GameBoard& board) : _board(board) {}  // owns this

  void start() {}
  void stop(bool /*shouldCleanup*/ = true) {}
  void cleanup() {}

  void cardPlayed(const Card& card);
  // The callback runs once the streak has paid out; at once where it earned nothing.
  void cardDrawn(const Callback<>& callback = nullptr);
  void cardMulligan(const Card& card);  // DrawButton for a draw
  void onGameOver(const Callback<>& callback) { callback(); }

  int numBonusCards() const { return 0; }  // earned and not paid yet
  int totalStreak() const { return _currentStreak; }

 private:
  GameBoard& _board;
  int _currentStreak = 0, _previousStreak = 0;
};
