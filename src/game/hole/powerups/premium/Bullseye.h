#pragma once

#include "game/hole/powerups/premium/TargetedPowerup.h"

// Shoots a card off the board: it is kicked round, swings on its bullet hole, and drops.
class Bullseye : public TargetedPowerup {
 public:
  explicit Bullseye(PlayBoard& board);

 private:
  bool isTarget(const GameCard& card) const override;
  void actOnCard() override;
  void addBulletHole();
  void settle();
  void drop();
  void clearCard();
  Callback<> afterAWhile(const Callback<>& step) const;

  double _settleRotation = 0;
};
