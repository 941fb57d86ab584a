#pragma once

#include <memory>
#include <string>

#include "framework/Gate.h"
#include "platform/core/Callback.h"

class GameBoard;

// Whether a hole is being played, and how it ends: on the board or by a way out of it. Its result is reported
// once, whatever comes first.
//
//   gameOver -> a moment of leeway -> gameReallyOver -> count-up and banner -> showSummary
class HoleEnd : public Object {
 public:
  // The board owns this, which keeps its flags.
  HoleEnd(GameBoard& board, bool& isOver, bool& isInLeeway)
      : _board(board), _isOver(isOver), _isInLeeway(isInLeeway) {}

  void begin();   // a hole is being played
  void finish();  // no more
  const bool& hasUnlockedHole() const { return _hasUnlockedHole; }
  const bool& hasUnlockedCourse() const { return _hasUnlockedCourse; }

  void gameOver();
  void keepGoing();  // within the leeway

  void exitGame(bool showTitleScreen);
  void abandonGame();
  void restartGame();

 private:
  void gameReallyOver();
  void recordUnlocks();
  void reportCourseUnlock(int holeId, int stars);
  void reportResult();
  void blowAwayCards();

  void showHoleComplete();
  void hideTopBar();
  void triggerSummary();
  void showSummary();

  GameBoard& _board;
  std::string _account;  // of who has begun the hole; empty: a guest
  bool &_isOver, &_isInLeeway;
  bool _hasUnlockedHole = false, _hasUnlockedCourse = false;
  bool _isReported = false;
  int _summaryWaits = 0;  // what the result screen waits for
  std::string _netError;
  Gate::Hold _noTaps;
};
