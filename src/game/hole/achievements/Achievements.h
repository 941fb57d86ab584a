#pragma once

#include "messages/Messages.h"

class GameCard;

// Counts towards the player's achievements. There are none yet.
class Achievements {
 public:
  Achievements() = delete;
  static bool hasAchievements() { return false; }
  static int getNumUnclaimedRewards() { return 0; }
  static void onClearCard(const GameCard& /*card*/) {}
  static void onEnterFire() {}
  static void onEnterFlawless() {}
  static void onEnterTarvo() {}
  static void onUpdateStreak(int /*streak*/) {}
  static void init() {}                                                  // fetches them
  static void onPushed(const messages::Achievement& /*achievement*/) {}  // to be recorded, and toasted
  static void onUsePowerup(const messages::PremiumItem& /*item*/) {}
};
