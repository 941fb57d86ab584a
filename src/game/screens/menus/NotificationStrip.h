#pragma once

// The strip over the map: player, stars, lives. There is no map yet, and so nothing to show.
class NotificationStrip {
 public:
  NotificationStrip() = delete;
  static bool isVisible() { return false; }
  static void incrementLives(int /*count*/ = 1) {}
  static void decrementLives(int /*count*/ = 1) {}
  static void update() {}
};
