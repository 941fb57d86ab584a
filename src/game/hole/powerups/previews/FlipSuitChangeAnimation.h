#pragma once

#include "game/hole/powerups/previews/PrevisAnimationBase.h"

// The targets flip to the suits that Flipside would give them, and back, with one sound for all.
class FlipSuitChangeAnimation : public PrevisAnimationBase {
 public:
  using PrevisAnimationBase::PrevisAnimationBase;

  void show() override;
  void hide(const Callback<>& onComplete = nullptr) override;

 private:
  std::shared_ptr<EffectBase> addEffect(const Card& card, const Callback<>& onDone) override;
  void playFlipSound();
};
