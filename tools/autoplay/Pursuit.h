#pragma once

#include "game/hole/board/GameCard.h"

class GameBoard;

// How a player plays differently for the sake of the hole's challenge.
struct Pursuit {
  static Pursuit of(const GameBoard& board);
  // Those of the playable cards that do a run no harm. None: better draw than break it.
  static GameCard::List keepRunGoing(const GameBoard& board, const GameCard::List& playable);

  double overlooking = 1;  // factors on those of the skill
  double thinking = 1;
  int cardsFurther = 0;  // that a player who plans at all looks ahead
};
