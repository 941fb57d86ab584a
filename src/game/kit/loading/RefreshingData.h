#pragma once

// The spinner over everything while the player has to wait; one at a time. Whoever shows it clears it.
class RefreshingData {
 public:
  RefreshingData() = delete;
  static void show(bool dimmer = true, double offsetX = 0);
  static void clear();
  static bool isShown();
};
