#pragma once

#include <memory>
#include <optional>
#include <string>

#include "framework/Gate.h"
#include "platform/core/Callback.h"

class GameBoard;
class LateSpinner;

// Whether a hole is being played, and how it ends: on the board or by a way out of it. Its result is reported
// once, whatever comes first.
//
//   payOut -> gameOver -> a moment of leeway -> gameReallyOver -> count-up and banner -> showSummary
//
// From the last card on the gate `ways` is shut: a link waits, and takes the place of the result. The gate
// `words` is shut for the whole hole.
class HoleEnd : public Object {
 public:
  // The board owns this, which keeps its flags.
  HoleEnd(GameBoard& board, bool& isOver, bool& isInLeeway)
      : _board(board), _isOver(isOver), _isInLeeway(isInLeeway) {}

  void begin();   // a hole is being played
  void finish();  // no more
  const bool& hasUnlockedHole() const { return _hasUnlockedHole; }
  const bool& hasUnlockedCourse() const { return _hasUnlockedCourse; }

  static bool isUnderWay();  // until the result stands

  void payOut();  // the last tableau is cleared: what the streak meter holds comes before the end
  void gameOver();
  void keepGoing();  // within the leeway

  void exitGame(bool showTitleScreen);
  void abandonGame();
  void restartGame();

 private:
  void leadToResult();
  void gameReallyOver();
  void recordUnlocks();
  void reportCourseUnlock(int holeId, int stars);
  void reportResult();
  void blowAwayCards();

  void showHoleComplete();
  void hideTopBar();
  void celebrated();
  void triggerSummary();
  void showSummary();

  GameBoard& _board;
  std::string _account;  // of who has begun the hole; empty: a guest
  bool &_isOver, &_isInLeeway;
  bool _hasUnlockedHole = false, _hasUnlockedCourse = false;
  bool _isReported = false;
  int _summaryWaits = 0;  // what the result screen waits for
  std::string _netError;
  std::shared_ptr<LateSpinner> _spinner;  // while only the answer is missing
  Gate::Hold _noTaps, _noWords;
  std::optional<Gate::Hold> _noWays;
};
