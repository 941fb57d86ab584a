#pragma once

#include "game/hole/board/GameBoard.h"

// Offers more cards when the draw pile first runs out in a hole. Nothing is for sale yet: the player is led
// on to the bar that closing the offer leads to.
class HoleFailUpsell {
 public:
  HoleFailUpsell() = delete;
  static void show(GameBoard& board) { board.showHoleFailMini(); }
  static bool showing() { return false; }
};
