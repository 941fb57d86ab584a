#pragma once

// The pause menu of a running hole, and the options menu everywhere else: signs (UIModuleBase) that hang on
// the overlay above the dimmed game. It holds game time for as long as it shows.
class PauseMenu {
 public:
  static constexpr double SCALER = 1.1;  // of all its art

  PauseMenu() = delete;
  static bool isVisible();
  static void showPauseMenu();  // nothing when it is open
  // Saves the preferences, open or not; lets go of no pause but the menu's own.
  static void close();
};
