#pragma once

#include <memory>

#include "platform/core/Callback.h"

class EndGameScoreRollup;
class GameBoard;

// The cards that are left in the draw pile become points, one by one.
class CountUp : public Object {
 public:
  explicit CountUp(GameBoard& board) : _board(board) {}  // owns this

  void start(const Callback<>& onComplete);
  void cancel();  // without onComplete

 private:
  void scoreCard();
  void done();

  GameBoard& _board;
  std::shared_ptr<EndGameScoreRollup> _display;
  int _cardsCounted = 0;
  int _timeBonusShare = 0;  // of a card, in a timed hole
  Callback<> _onComplete;
};
