#pragma once

#include <memory>

class GameCard;

// Stars that follow a card played in Flawless mode.
class FlawlessCardBurst {
 public:
  FlawlessCardBurst() = delete;
  static constexpr double BURST_DURATION = 0.5;

  static void start(const std::shared_ptr<GameCard>& card);
  static void cleanup();
};
