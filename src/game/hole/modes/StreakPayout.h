#pragma once

#include "game/hole/modes/StreakCardStack.h"

class PlayBoard;

// What becomes of the cards that a streak has earned, one card after the other. Each answers the seconds it
// takes.
struct StreakPayout {
  static double toDrawPile(PlayBoard& board, const StreakCardStack::Cards& cards);
  static double toStore(PlayBoard& board, const StreakCardStack::Cards& cards);  // as Great Shots
  static double toNowhere(const StreakCardStack::Cards& cards);
};
