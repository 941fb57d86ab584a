#pragma once

class GameBoard;

// The result of a hole, and the way on: to the next hole, or to another try. For now a plain message box.
class HoleScorePanel {
 public:
  HoleScorePanel() = delete;
  static void show(const GameBoard& board);
};
