#pragma once

// The advertising service, which only wants to know when a session begins: at the start, and at every return
// from the background.
class ChartboostInterface {
 public:
  ChartboostInterface() = delete;

  static void init() { startSession(); }
  static void startSession();
};
