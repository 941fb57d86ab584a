#pragma once

#include "game/hole/powerups/premium/BoardWidePowerup.h"

// Gives every open plain card a suit of the other colour.
class Flipside : public BoardWidePowerup {
 public:
  static int getFlippedSuit(int suit);  // four flips bring a suit back

  explicit Flipside(PlayBoard& board);

 private:
  bool isTarget(const GameCard& card) const override;
  std::shared_ptr<PrevisAnimationBase> makePreview() override;
  bool waitsForCritters() const override { return true; }
  void work() override;
};
