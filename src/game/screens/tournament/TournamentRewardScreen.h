#pragma once

// Hands out the prize of a tournament. There is no such screen yet.
class TournamentRewardScreen {
 public:
  TournamentRewardScreen() = delete;
  static void show() {}
};
