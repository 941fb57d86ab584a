#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "game/core/player/PlayerItems.h"
#include "messages/Messages.h"

// The data behind PlayerItems, shared by its sources. All that belongs to the player stands here, and `clear`
// makes it anew.
struct PlayerState {
  static PlayerState& the();

  // The units of one item.
  struct Stock {
    int purchased = 0;      // as the server counts, and those bought between holes
    int boughtInHole = 0;   // the server hears of them with the hole's result
    int usedPurchased = 0;  // since the last settlement, as all below
    int free = 0;
    int usedFree = 0;

    int purchasedLeft() const { return purchased + boughtInHole - usedPurchased; }
    int freeLeft() const { return free - usedFree; }
  };

  std::vector<std::weak_ptr<const PlayerItems::Deed>> unconfirmed;
  int bucks = 0;   // as the server confirmed them
  int escrow = 0;  // earned and spent since the last settlement
  int tees = 0;
  int lives = 0;
  int livesHeldBack = 0;
  std::optional<double> nextLifeMs;  // wall clock
  std::uint32_t unlockBits = 0;
  int spins = 0;
  bool hasDailySpin = false;
  std::map<int, Stock> inventory;  // by item id
  std::vector<messages::ClaimPrize> unclaimedPrizes;
  std::vector<std::shared_ptr<messages::Gift>> gifts;
  int giftRequestsLeft = 0;
  std::vector<messages::Prize> dailyReward;
  int dailyRewardTally = 0, dailyRewardIndex = 0;
  std::map<int, messages::HoleStats> holesPlayed;  // by id
  int storeTier = -1;
  int bundleTier = -1;
  int currentHoleId = 1;
};
