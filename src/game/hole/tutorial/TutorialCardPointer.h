#pragma once

#include <memory>

class GameCard;

// The hint of the first hole: a glowing frame, with or without a bobbing arrow, over the move that the board
// suggests to a player who hesitates.
class TutorialCardPointer {
 public:
  TutorialCardPointer() = delete;

  static inline bool Enabled = false;
  static inline bool ArrowEnabled = true;
  static inline bool DrawButtonOnly = false;

  static void addCardPointer(const std::shared_ptr<GameCard>& card);  // if those switches allow it
  static void clearPointers();
  static int count();
};
