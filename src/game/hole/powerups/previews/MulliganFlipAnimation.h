#pragma once

#include "game/hole/board/GameCard.h"
#include "game/hole/powerups/previews/MulliganFlip.h"
#include "game/hole/powerups/previews/PrevisAnimationBase.h"

// The open discards fold aside and show what lies under them.
class MulliganFlipAnimation : public PrevisAnimationBase {
 public:
  using PrevisAnimationBase::PrevisAnimationBase;

 private:
  std::shared_ptr<EffectBase> addEffect(const Card& card, const Callback<>& onDone) override {
    return MulliganFlip::mulliganFlip(card, onDone);
  }
};
