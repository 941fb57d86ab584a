#pragma once

class GameBoard;

// The sign with the result of a hole, and the ways on: to the next hole, or to another try. It counts as the
// open message box.
class HoleScorePanel {
 public:
  HoleScorePanel() = delete;
  static void show(const GameBoard& board);
  static bool isOpen();
};
