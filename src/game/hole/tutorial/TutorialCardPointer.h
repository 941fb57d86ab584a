#pragma once

#include <memory>

class GameCard;

// A hand that points at a card. It belongs to the lessons and is never enabled yet.
class TutorialCardPointer {
 public:
  TutorialCardPointer() = delete;
  static inline bool Enabled = false;
  static void addCardPointer(const std::shared_ptr<GameCard>& /*card*/) {}
  static void clearPointers() {}
};
