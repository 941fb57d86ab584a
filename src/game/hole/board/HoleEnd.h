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
  explicit HoleEnd(GameBoard& board) : _board(board) {}  // owns this

  void begin();   // a hole is being played
  void finish();  // no more
  const bool& isOver() const { return _isOver; }
  const bool& isInLeeway() const { return _isInLeeway; }  // between the game over and the end proper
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
  bool _isOver = true, _isInLeeway = false;
  bool _hasUnlockedHole = false, _hasUnlockedCourse = false;
  bool _isReported = false;
  int _summaryWaits = 0;  // what the result screen waits for
  std::string _netError;
  Gate::Hold _noTaps;
};
