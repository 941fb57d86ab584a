/*
 * Runs a suit flip on each target and repeats a single sound in step with them.
 */
#include "game/hole/powerups/previews/FlipSuitChangeAnimation.h"

#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/powerups/previews/FlipSuitChange.h"
#include "game/kit/assets/SoundEffects.h"

void FlipSuitChangeAnimation::show() {
  PrevisAnimationBase::show();
  playFlipSound();
}

void FlipSuitChangeAnimation::hide(const Callback<>& onComplete) {
  // Otherwise the next sound would still be waiting while the cards come to rest.
  HoleTime::cancelCall(bind(&FlipSuitChangeAnimation::playFlipSound));
  PrevisAnimationBase::hide(onComplete);
}

std::shared_ptr<EffectBase> FlipSuitChangeAnimation::addEffect(const Card& card, const Callback<>& onDone) {
  return FlipSuitChange::flipSuitChange(card, onDone);
}

void FlipSuitChangeAnimation::playFlipSound() {
  if (!isRunning()) return;
  SoundEffects::play(SoundEffects::PowerupFlipsideCardFlip);
  // One full loop, 2 * 0.25 + 0.4 + 1.5 = 2.4 seconds, so each sound meets a new first move.
  HoleTime::callAfter(bind(&FlipSuitChangeAnimation::playFlipSound), PeekEffect::CYCLE_TIME);
}
