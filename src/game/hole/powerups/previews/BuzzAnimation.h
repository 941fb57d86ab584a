#pragma once

#include "game/hole/board/GameCard.h"
#include "game/hole/powerups/previews/PrevisAnimationBase.h"
#include "game/kit/effects/Buzz.h"

// The targets fidget: something is about to happen to all of them.
class BuzzAnimation : public PrevisAnimationBase {
 public:
  using PrevisAnimationBase::PrevisAnimationBase;

 private:
  std::shared_ptr<EffectBase> addEffect(const Card& card, const Callback<>& onDone) override {
    constexpr int Distance = 2;
    constexpr double LongestRestSeconds = 0.6;
    return Buzz::buzz(card, Distance, EffectBase::FOREVER, LongestRestSeconds, onDone);
  }
};
