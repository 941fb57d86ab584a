#pragma once

// The way from the loading screen into the game, once per run: the sky drops away over the course, the logo
// floats up and bounces, and the game begins.
class WayToTitle {
 public:
  WayToTitle() = delete;
  static void go();
};
