#pragma once

#include "game/hole/board/GameCard.h"
#include "game/hole/powerups/previews/PrevisAnimationBase.h"
#include "game/kit/effects/Dance.h"

// The targets rock to and fro: one of them is to be chosen.
class DanceAnimation : public PrevisAnimationBase {
 public:
  using PrevisAnimationBase::PrevisAnimationBase;

 private:
  std::shared_ptr<EffectBase> addEffect(const Card& card, const Callback<>& onDone) override {
    constexpr int Degrees = 12;
    return Dance::dance(card, Degrees, EffectBase::FOREVER, onDone);
  }
};
