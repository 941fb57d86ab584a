/*
 * Supplies the base class with one endless pulse per card: two beats at a scale of 1.1, then 0.9
 * seconds of rest, with onDone handed through to the effect.
 */
#pragma once

#include "game/hole/board/GameCard.h"
#include "game/hole/powerups/previews/PrevisAnimationBase.h"
#include "game/kit/effects/Pulse.h"

// The targets beat like a heart.
class PulseAnimation : public PrevisAnimationBase {
 public:
  using PrevisAnimationBase::PrevisAnimationBase;

 private:
  std::shared_ptr<EffectBase> addEffect(const Card& card, const Callback<>& onDone) override {
    constexpr double Scale = 1.1, RestSeconds = 0.9;
    constexpr int PulsesPerBeat = 2;
    return Pulse::pulse(card, Scale, EffectBase::FOREVER, RestSeconds, PulsesPerBeat, onDone);
  }
};
