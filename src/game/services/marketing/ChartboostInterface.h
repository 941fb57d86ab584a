#pragma once

// The advertising service. It is not connected yet.
class ChartboostInterface {
 public:
  ChartboostInterface() = delete;
  static void startSession() {}
};
