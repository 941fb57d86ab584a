/*
 * Plays one loop and one tune, and keeps what it needs to bring each back after a pause: the name
 * of the loop, and the position in milliseconds where the tune stopped.
 */
#include "game/hole/powerups/mega/RampageSounds.h"

#include <utility>

#include "game/kit/assets/SoundEffects.h"
#include "platform/sound/Sound.h"

void RampageSounds::playLoop(const char* sound) {
  constexpr int Repeats = 100;
  stopLoop();
  _loopSound = sound;
  _loop = SoundEffects::play(sound, 1, Repeats);
}

void RampageSounds::stopLoop() {
  if (const auto loop = std::exchange(_loop, nullptr)) loop->stop();
  _loopSound = nullptr;
}

void RampageSounds::playMusic() {
  if (!_music)
    _music = SoundEffects::play(SoundEffects::DarezoRampageMusic, 1, 0, std::exchange(_musicPositionMs, 0));
}

void RampageSounds::stopMusic() {
  const auto music = std::exchange(_music, nullptr);
  if (!music) return;
  // Read before the channel is stopped and dropped; the next playMusic starts there and sets it
  // back to 0.
  _musicPositionMs = music->positionMs();
  music->stop();
}

void RampageSounds::setPaused(bool paused) {
  if (paused) {
    if (_loop) _loop->stop();
    _isMusicPaused = _music != nullptr;
    return stopMusic();
  }
  if (_loopSound) playLoop(_loopSound);
  if (std::exchange(_isMusicPaused, false)) playMusic();
}
