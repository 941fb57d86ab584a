#pragma once

#include "game/hole/challenges/StreakChallenge.h"

// A row of cards of one kind, or in one order. Unlike a streak it outlasts draws.
class RunChallenge : public StreakChallenge {
 public:
  using StreakChallenge::StreakChallenge;

  void cardDrawn(bool /*error*/, const Card& card) override {
    remember();
    updateUI(card);
  }
};
