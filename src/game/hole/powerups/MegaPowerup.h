#pragma once

// The great power-ups that take over the board for a while. There are none yet.
class MegaPowerup {
 public:
  MegaPowerup() = delete;
  static bool isCurrentlyActive() { return false; }
  static void clearPurchase() {}  // and the type, for the next hole
  static void stop() {}           // lets it finish
  static void cleanup() {}
};
