#pragma once

// Asks the player to rate the game. There is no reward for it yet, and so it never comes.
class RatingDialog {
 public:
  RatingDialog() = delete;
  static void show() {}
};
