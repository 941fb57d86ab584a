#pragma once

#include "game/hole/powerups/premium/PremiumPowerupBase.h"

// A power-up for the whole board, used by a tap anywhere on it. It works once its preview has come to rest.
class BoardWidePowerup : public PremiumPowerupBase {
 protected:
  using PremiumPowerupBase::PremiumPowerupBase;

  virtual std::shared_ptr<PrevisAnimationBase> makePreview() = 0;
  virtual void work() = 0;  // it ends with `hide`
  virtual bool waitsForCritters() const { return false; }

  void arm() override;

 private:
  void usePowerup(const Card& card) override;
  void onPreviewAtRest();
};
