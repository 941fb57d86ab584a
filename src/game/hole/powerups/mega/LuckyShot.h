#pragma once

#include "game/hole/powerups/mega/MegaPowerupBase.h"

// A mega power-up without an effect: activated, it is gone.
class LuckyShot : public MegaPowerupBase {
 public:
  using MegaPowerupBase::MegaPowerupBase;

  void activate() override { MegaPowerup::setType(MegaPowerup::Type::None); }
};
