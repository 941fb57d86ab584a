#pragma once

// The way from the loading screen into the game, once per run: the sky drops away over the course, the logo
// floats up and bounces. A new player then plays hole 1 at once, everybody else comes to the title.
class WayToTitle {
 public:
  WayToTitle() = delete;
  static void go();
  static bool isUnderWay();  // from `go` until the map or the first hole comes
};
