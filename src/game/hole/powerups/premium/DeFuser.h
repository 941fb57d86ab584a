#pragma once

#include "game/hole/powerups/premium/TargetedPowerup.h"

// Turns a critter card into a plain one.
class DeFuser : public TargetedPowerup {
 public:
  explicit DeFuser(PlayBoard& board);

  bool canPlayCard(const Card& card = nullptr) const override;

 private:
  bool isTarget(const GameCard& card) const override;
  void arm() override;
  void onItemArrived() override;
  void actOnCard() override;
  void defuse();
};
