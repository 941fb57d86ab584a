#pragma once

#include <memory>
#include <string_view>

#include "game/kit/assets/SoundIds.h"

class SoundChannel;
class SoundSource;

// The game's short sounds, played by name at the player's volume:
//
//   SoundEffects::play(SoundEffects::Button);
//
// A channel belongs to the caller, who may stop it, fade it out or wait for its end. There is none when
// nothing is heard: muted, volume 0, or a name without a sound.
class SoundEffects : public SoundIds {
 public:
  using Channel = std::shared_ptr<SoundChannel>;

  SoundEffects() = delete;

  static void init();

  // volume: a factor on the player's. extraRepeats: after the first time. startMs: where to begin.
  static Channel play(std::string_view id, double volume = 1, int extraRepeats = 0, double startMs = 0);
  // Over the given time, at most; stands still while the game is paused.
  static void fadeOut(const Channel& channel, double seconds = 0.5);
  // The sound behind a name, or none.
  static std::shared_ptr<SoundSource> getSound(std::string_view id);

  static Channel playRandomCardHit();
  // The rising sounds of a streak; a voice when it fills the streak meter.
  static Channel playCardHit(int streak);
  static void playCardDrawSound();
  static void playRandomBramwickFailSounds();

  // The daily spin tells when it opens and closes; its sounds are always there.
  static void initWheelSounds() {}
  static void unloadWheelSounds() {}
};
