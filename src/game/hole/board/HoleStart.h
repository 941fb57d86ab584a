#pragma once

#include <memory>

#include "platform/core/Callback.h"

class HoleDescriptor;

// Opens holes for play and reports their start.
class HoleStart {
 public:
  HoleStart() = delete;

  // Leaves the title and starts the hole on a fresh board.
  static void startGame(const std::shared_ptr<HoleDescriptor>& hole, bool showInterstitial = false);

  // Calls at once, unless a start is under way: then when that has ended. The new board would cover whatever
  // opens in between.
  static void callAfterStart(const Callback<>& step);

  // At the first tap that counts: opens the record of the game, tells the server and takes the lives.
  static void sendGameStart(int holeId);

  static int livesToPlay(int holeId);  // what a start costs
};
