#pragma once

#include <memory>

#include "game/hole/OfHole.h"

class GameCard;

struct CardPointerSwitches {
  bool Enabled = false;
  bool ArrowEnabled = true;
  bool DrawButtonOnly = false;
};

// The hint of the first hole: a glowing frame, with or without a bobbing arrow, over the move that the board
// suggests to a player who hesitates.
class TutorialCardPointer {
 public:
  TutorialCardPointer() = delete;

  static inline OfHole<CardPointerSwitches> switches;

  static void addCardPointer(const std::shared_ptr<GameCard>& card);  // if those switches allow it
  static void clearPointers();
  static int count();
};
