#pragma once

#include <memory>

class HoleDescriptor;

// Opens holes for play.
class HoleStart {
 public:
  HoleStart() = delete;

  // Leaves the title and starts the hole on a fresh board.
  static void startGame(const std::shared_ptr<HoleDescriptor>& hole, bool showInterstitial = false);

  // The same once the panel has left that the hole was chosen on.
  static void startGameIn(double seconds, const std::shared_ptr<HoleDescriptor>& hole,
                          bool showInterstitial = false);

  // The player has chosen something else: a hole that is still on its way gives way to the map.
  static void callOff();

  static int livesToPlay(int holeId);  // what a start costs
};
