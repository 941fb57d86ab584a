/*
 * Checks whether a unit can be paid for, gets it, and uses it in the hole that asked.
 * buyItemWithCallback has three ways to a unit: one the player already has, the shop, or coins and
 * tees. All three end in the same callback, which tries to use the unit and reports whether that
 * worked.
 */
#include "game/hole/store/ItemBuying.h"

#include <algorithm>
#include <cmath>

#include "game/core/player/PlayerItems.h"
#include "game/hole/board/Buffs.h"
#include "game/hole/cards/CardBoard.h"
#include "game/hole/powerups/MegaPowerup.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/purchases/InAppPurchase.h"

namespace {

int discountedPrice(int itemId, int useCount, double discount) {
  const int price = PremiumItems::getPrice(itemId, useCount);
  // The discount is rounded to the nearest whole number, halves up: a price of 15 at 0.25 takes
  // off 3.75, rounded to 4, and leaves 11.
  return price - static_cast<int>(std::floor(price * discount + 0.5));
}

// The player must be able to afford the full price.
bool payWithBalance(const PremiumItems::Item& item, int useCount, double discount) {
  if (!ItemBuying::canBuy(item.item_id(), useCount)) return false;
  PlayerItems::addItemToInventory(item.item_id());
  const int price = discountedPrice(item.item_id(), useCount, discount);
  item.price_currency() == PremiumItems::Item::COINS ? PlayerItems::removeBucks(price)
                                                     : PlayerItems::removeTees(price);
  return true;
}

// The hole may have ended, or been started again, since it asked. Then the unit stays the player's.
bool useInHole(const std::weak_ptr<CardBoard>& asking, const PremiumItems::Item& item) {
  const auto board = asking.lock();
  // The hole that asked must still be the current one and running. A unit that comes back into
  // another hole is not spent there.
  const bool isPlayed = board && board == CardBoard::current() && board->Running;
  if (!isPlayed || PlayerItems::getInventoryItemCount(item.item_id()) <= 0) return false;
  if (!PlayerItems::useItem(item.item_id())) return false;
  if (item.category() == PremiumItems::CATEGORY_BUFF) Buffs::addActiveBuff(item);
  return true;
}

}  // namespace

bool ItemBuying::canBuy(int itemId, int useCount, double discount) {
  const int currency = PremiumItems::getPriceCurrency(itemId);
  // For real money only the shop and the login count; price and discount are not looked at.
  if (currency == PremiumItems::Item::IAP) return InAppPurchase::isAvailable() && LoginHelper::isLoggedIn();
  const int price = discountedPrice(itemId, useCount, discount);
  // A price brought down to 0 is refused, too: 10 at a discount of 1 leaves 0.
  if (price <= 0) return false;
  if (currency == PremiumItems::Item::COINS) return price <= PlayerItems::getBucks();
  return currency == PremiumItems::Item::TEES && price <= PlayerItems::getTees();
}

void ItemBuying::buyItemWithCallback(const PremiumItems::Item& item, const Callback<bool>& onComplete,
                                     int useCount, double discount, bool autoConsume) {
  // The hole is held weakly, so a purchase that takes long does not keep an ended one alive.
  const auto onBought = [item, autoConsume, hole = std::weak_ptr(CardBoard::current()),
                         onComplete = onComplete.weak()](bool success) {
    // Without autoConsume the unit stays in the inventory and the listener gets false, even after
    // a successful purchase.
    onComplete(success && autoConsume && useInHole(hole, item));
  };
  if (PlayerItems::getInventoryItemCount(item.item_id()) > 0) return onBought(true);
  if (item.price_currency() == PremiumItems::Item::IAP)
    return InAppPurchase::buyProduct(item.sku(), onBought);
  onBought(payWithBalance(item, useCount, discount));
}

bool ItemBuying::isPartOfBundle(int itemId) {
  const auto& items = InAppPurchase::getProductBySKU(PlayerItems::getBundleOfferSku()).itemIDs;
  return std::find(items.begin(), items.end(), itemId) != items.end();
}

bool ItemBuying::isActive(const PremiumItems::Item* item) {
  if (!item) return false;
  // Which mega item was bought is not compared: while there is a current purchase, each item of
  // the category counts as active.
  if (item->category() == PremiumItems::CATEGORY_MEGA) return MegaPowerup::getCurrentPurchase().has_value();
  return item->category() == PremiumItems::CATEGORY_BUFF && Buffs::isActive(item->name());
}
