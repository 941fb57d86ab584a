/*
 * Builds the three offers of an item by joining its sku with the endings of the player's tier,
 * then lets the bundle or the offer wall take a place. The endings are settled first, with tier 0
 * as the fallback, then the places are filled, and a bundle has the last word.
 */
#include "game/hole/store/TierOffers.h"

#include <algorithm>

#include "framework/Console.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/StoreSettings.h"
#include "game/hole/store/ItemBuying.h"
#include "game/services/marketing/TapjoyInterface.h"

std::optional<TierOffers> TierOffers::of(const PremiumItems::Item& item) {
  const bool hasBundle = ItemBuying::isPartOfBundle(item.item_id()) &&
                         !(GameSettings::DebugPowerupStore && GameSettings::DebugPowerupStoreNoBundle);
  const bool hasOfferWall = TapjoyInterface::isValidItemID(item.item_id()) &&
                            TapjoyInterface::shouldShowLivesOfferWall() && Gateway::hasServerConnection();

  auto endings = PlayerItems::getPowerupStoreOffers();
  if (endings.size() < Count) Console::warning("The player's tier of the store has no three offers");
  const bool listsOfferWall = std::find(endings.begin(), endings.end(), "tapjoy") != endings.end();
  if (endings.size() < Count || (listsOfferWall && !hasOfferWall)) {
    endings = PlayerItems::getPowerupStoreOffersByID(0);
  }
  if (endings.size() < Count) return std::nullopt;

  TierOffers offers;
  // The place of a bundle that the tier doesn't list. A setting of 5 becomes 2, and -1 becomes 0.
  std::size_t special =
      std::clamp<int>(GameSettings::FullScreenBundleStoreSpecialOfferPosition, 0, Count - 1);
  for (std::size_t i = 0; i < Count; ++i) {
    offers.places[i] = {Kind::Pack, item.sku() + endings[i]};
    if (endings[i] == "bundle" && hasBundle) offers.places[special = i] = {Kind::Bundle, ""};
    if (endings[i] == "tapjoy" && hasOfferWall) offers.places[special = i] = {Kind::OfferWall, ""};
  }
  // For a player with a bundle it beats the offer wall: if only "tapjoy" is listed, at index 2,
  // special is 2 and the bundle replaces the wall.
  if (hasBundle) offers.places[special] = {Kind::Bundle, ""};
  return offers;
}
