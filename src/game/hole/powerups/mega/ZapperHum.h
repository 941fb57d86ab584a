#pragma once

#include <memory>

class SoundChannel;

// The hum of the darezo's zapper.
class ZapperHum {
 public:
  void play(const char* sound);  // in place of the one that plays
  void stop();
  void setPaused(bool paused);

 private:
  std::shared_ptr<SoundChannel> _channel;
  const char* _sound = nullptr;
};
