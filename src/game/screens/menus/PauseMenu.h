#pragma once

// The menu over a paused game. It holds game time for as long as it shows.
class PauseMenu {
 public:
  PauseMenu() = delete;
  static bool isVisible();
  static void showPauseMenu();  // nothing when it is open
  static void close();
};
