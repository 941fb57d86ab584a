#pragma once

#include "game/core/player/PremiumItems.h"
#include "platform/core/Callback.h"

// Spending the player's money on rows of the catalogue (PremiumItems): coins, tees, or real money through the
// shop. useCount: how often the item was used, for a price that rises. discount: a share of the price.
class ItemBuying {
 public:
  ItemBuying() = delete;

  static bool canBuy(int itemId, int useCount = 0, double discount = 0);
  // Buys one unit unless the player has one, and uses it at once in the hole that runs now. If that is over
  // by the time the unit is there, the player keeps it. onComplete, whose object is held weakly, gets true
  // only when the unit was used.
  static void buyItemWithCallback(const PremiumItems::Item& item, const Callback<bool>& onComplete = nullptr,
                                  int useCount = 0, double discount = 0, bool autoConsume = true);

  static bool isPartOfBundle(int itemId);                // of the one on offer
  static bool isActive(const PremiumItems::Item* item);  // its effect runs in the hole
};
