#pragma once

#include <memory>

class SoundChannel;

// The hum of the darezo's zapper and the tune of his rampage. The tune takes up where it broke off.
class RampageSounds {
 public:
  void playLoop(const char* sound);  // in place of the one that plays
  void stopLoop();

  void playMusic();  // unless it plays
  void stopMusic();

  void setPaused(bool paused);

 private:
  std::shared_ptr<SoundChannel> _loop, _music;
  const char* _loopSound = nullptr;
  double _musicPositionMs = 0;
  bool _isMusicPaused = false;
};
