#pragma once

// The player of the intro film. There is none yet.
class VortVideo {
 public:
  VortVideo() = delete;
  static void pause() {}
  static void resume() {}
};
