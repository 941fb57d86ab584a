#pragma once

#include <memory>

class GameCard;

// The great power-up during which every card plays. There is none yet.
class CardsGoneWild {
 public:
  CardsGoneWild() = delete;
  static bool isActive() { return false; }
  static void startTimer() {}
  static void sendCardToPinata(const std::shared_ptr<GameCard>& /*card*/) {}
};
