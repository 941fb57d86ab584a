#pragma once

#include <chrono>
#include <memory>
#include <span>

// A line to the machine's speakers.
class SoundOutput {
 public:
  virtual ~SoundOutput() = default;  // what is queued is still heard
  // Frames for both sides, left and right in turn. Waits until there is room for them, and so sets the pace.
  // False: the speakers are lost.
  virtual bool play(std::span<const float> stereo) = 0;
  // True: since the last call the speakers have waited for sound, which crackles.
  virtual bool hasRunDry() = 0;

  // Through the sound server, else straight to the sound card. `queued` lies between the mix and the ear.
  // None: there are no speakers. A server that doesn't answer takes half a minute.
  static std::unique_ptr<SoundOutput> open(int framesPerSecond, std::chrono::milliseconds queued);
};
