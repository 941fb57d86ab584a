#pragma once

#include "game/hole/powerups/premium/TargetedPowerup.h"

// Turns a card into one of the hole's critter cards.
class GreatShot : public TargetedPowerup {
 public:
  explicit GreatShot(PlayBoard& board);

 private:
  bool isTarget(const GameCard& card) const override;
  void showDropdownDialog() override;
  void actOnCard() override;
  void convert();
  void onWiped();
  int randomKind() const;
};
