/*
 * Counts the player's items, with bought and free units, and their use, in one stock record per
 * item id. Buying and using change separate counters, and what is left is worked out from them
 * when asked. `clearEscrow` folds the counters into a single bought count, settles the coins in
 * the same step and saves.
 */
#include "framework/Console.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PlayerState.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/GameNews.h"

namespace {

// An id without a record gets an empty one, so even asking for a count adds an entry.
PlayerState::Stock& stockOf(int itemId) {
  return PlayerState::the().inventory[itemId];
}

bool isHoleRunning() {
  const auto hole = GameLinks::the().hole();
  return hole && !hole->isOver;
}

// Units that come and go during a hole stay apart: the server does not know them yet, and its counts may
// arrive at any moment.
void changeBought(int itemId, int quantity) {
  PlayerState::Stock& stock = stockOf(itemId);
  (isHoleRunning() ? stock.boughtInHole : stock.purchased) += quantity;
}

}  // namespace

void PlayerItems::addItemToInventory(int itemId, int quantity) {
  if (quantity > 0) changeBought(itemId, quantity);
}

void PlayerItems::removeItemFromInventory(int itemId, int quantity) {
  if (quantity > 0) changeBought(itemId, -quantity);
}

void PlayerItems::addFreeItemToInventory(int itemId, int quantity) {
  if (quantity > 0) stockOf(itemId).free += quantity;
}

bool PlayerItems::useItem(int itemId) {
  PlayerState::Stock& stock = stockOf(itemId);
  // Decided before anything is counted, since the choice also says which counter goes up.
  const bool isFree = stock.freeLeft() > 0;
  if (!isFree && stock.purchasedLeft() <= 0) {
    Console::error("tried to use item that player doesn't have " + std::to_string(itemId));
    return false;
  }
  const messages::PremiumItem* const item = PremiumItems::getItem(itemId);
  // A bundle is an offer: what it holds is used, not the bundle.
  if (!item || item->category() != PremiumItems::CATEGORY_BUNDLE)
    ++(isFree ? stock.usedFree : stock.usedPurchased);
  // Told for a bundle too, though its count stays; an id without a known item is counted but not
  // told.
  if (item) GameNews::itemUsed.tell(*item);
  return true;
}

int PlayerItems::getInventoryItemCount(int itemId) {
  return stockOf(itemId).purchasedLeft() + stockOf(itemId).freeLeft();
}
int PlayerItems::getInventoryItemPurchasedCount(int itemId) {
  return stockOf(itemId).purchasedLeft();
}
int PlayerItems::getInventoryItemFreeCount(int itemId) {
  return stockOf(itemId).freeLeft();
}
int PlayerItems::getInventoryItemUsedCount(int itemId) {
  return stockOf(itemId).usedPurchased + stockOf(itemId).usedFree;
}

std::vector<int> PlayerItems::getUsedPurchasedList() {
  std::vector<int> ids;
  for (const auto& [id, stock] : PlayerState::the().inventory) {
    // Two bought units of item 7 used give 7, 7.
    ids.insert(ids.end(), static_cast<std::size_t>(stock.usedPurchased), id);
  }
  return ids;
}

void PlayerItems::clearEscrow() {
  PlayerState& state = PlayerState::the();
  // Must precede the reset of the escrow, which `getBucks` adds in: 100 coins and an escrow of -30
  // become 70 and 0.
  state.bucks = std::max(0, getBucks());
  state.escrow = 0;
  for (auto& [id, stock] : state.inventory) {
    // Read before the next line resets the record, or there would be no loss to tell.
    const int unusedFree = stock.freeLeft();
    stock = {.purchased = stock.purchasedLeft()};
    const messages::PremiumItem* const item = PremiumItems::getItem(id);
    if (unusedFree > 0 && item) GameNews::itemLost.tell(*item, unusedFree);
  }
  save();
}
