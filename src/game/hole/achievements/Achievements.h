#pragma once

#include "messages/Messages.h"

class GameCard;

// Counts towards the player's achievements. There are none yet.
class Achievements {
 public:
  Achievements() = delete;
  static void onClearCard(const GameCard& /*card*/) {}
  static void onEnterFire() {}
  static void onEnterFlawless() {}
  static void onEnterTarvo() {}
  static void onUpdateStreak(int /*streak*/) {}
  static void onUsePowerup(const messages::PremiumItem& /*item*/) {}
};
