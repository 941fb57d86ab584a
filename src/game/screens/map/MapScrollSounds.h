#pragma once

#include <memory>

#include "platform/core/Callback.h"

class SoundChannel;
class VortElement;

// What the map sounds like when it moves: a rattle as long as it does, and a whirr when it is flung.
class MapScrollSounds : public Object {
 public:
  explicit MapScrollSounds(std::shared_ptr<VortElement> content);

  void start();
  void stop();
  void silence();  // a finger holds the map
  void rest();     // the map has come to rest, or has jumped, which makes no sound

 private:
  void onFrame();
  void stopFling();

  std::shared_ptr<VortElement> _content;
  std::shared_ptr<SoundChannel> _loop, _fling;
  double _lastY = 0;
  double _lastStep = 1;  // of the last frame in which the map moved
  int _stillFramesLeft = 0;
};
