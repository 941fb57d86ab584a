#pragma once

#include "game/hole/powerups/premium/PremiumPowerupBase.h"

// A power-up for one card: the cards that it can act on dance, and the player taps one of them.
class TargetedPowerup : public PremiumPowerupBase {
 public:
  bool canPlayCard(const Card& card = nullptr) const override;

 protected:
  using PremiumPowerupBase::PremiumPowerupBase;

  void arm() override;
  void onItemArrived() override;
  virtual void actOnCard() = 0;  // on Chosen, which has stopped dancing; it ends with `hide`
  void bounce(const Callback<>& onDone);

  Card Chosen;

 private:
  void usePowerup(const Card& card) override;
};
