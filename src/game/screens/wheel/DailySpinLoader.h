#pragma once

// The way down to the prize wheel. There is no wheel yet.
class DailySpinLoader {
 public:
  DailySpinLoader() = delete;
  static bool isLoading() { return false; }
};
