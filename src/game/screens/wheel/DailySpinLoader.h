#pragma once

// The way from the map down to the prize wheel. A darezo holds up a sign while its pictures are read.
class DailySpinLoader {
 public:
  DailySpinLoader() = delete;

  // Anywhere but on the map it only leaves a line in the log.
  static void loadWheel();
  static bool isLoading();  // until the map has been told to go
  static bool isAway();     // from `loadWheel` until the way back up has ended
};
