/*
 * Keeps a single repeating sound going; a pause stops its channel but keeps its name, so that the
 * end of the pause can play it anew.
 */
#include "game/hole/powerups/mega/ZapperHum.h"

#include <utility>

#include "game/kit/assets/SoundEffects.h"
#include "platform/sound/Sound.h"

void ZapperHum::play(const char* sound) {
  constexpr int Repeats = 100;
  stop();
  _sound = sound;
  _channel = SoundEffects::play(sound, 1, Repeats);
}

void ZapperHum::stop() {
  if (const auto channel = std::exchange(_channel, nullptr)) channel->stop();
  _sound = nullptr;
}

void ZapperHum::setPaused(bool paused) {
  if (paused && _channel) _channel->stop();
  if (!paused && _sound) play(_sound);
}
