/*
 * Holds the catalogue of items in one map by id and answers questions about names, prices and
 * unlocking. The map is filled from a built-in table on first use, and setPremiumItems then
 * overwrites single rows in place. Lookups hand out pointers into that map, and most other queries
 * build on getItem or on a walk through the rows. Whether an item is locked follows from comparing
 * its unlock hole with the player's current hole in PlayerItems, so the answers change as the
 * player advances.
 */
#include "game/core/player/PremiumItems.h"

#include <algorithm>
#include <array>
#include <map>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/settings/StoreSettings.h"
#include "game/core/shell/GameLinks.h"
#include "messages/Messages.h"
#include "platform/services/Locale.h"

namespace {

using Item = messages::PremiumItem;

// One line of the built-in table; builtInItems turns it into a full record, with `unlockHole`
// becoming min_holeid.
struct BuiltInItem {
  int id;
  const char* name;
  const char* category;
  int unlockHole;
  int price;
  const char* sku;
};

constexpr int NeverUnlocked = 1000000;  // beyond every hole of the map

constexpr std::array<BuiltInItem, 13> BuiltInItems = {{
    {PremiumItems::ITEMID_PLUS5, "plus5cards", "game", 7, 5000, "plus5"},
    {PremiumItems::ITEMID_MULLIGAN, "mulligan", "buffpremium", 8, 1000, "mulligan"},
    {PremiumItems::ITEMID_XRAY, "xray", "game", NeverUnlocked, 5000, "xray"},
    {PremiumItems::ITEMID_DEFUSER, "defuser", "buff", 62, 5000, "defuser"},
    {PremiumItems::ITEMID_SHUFFLE, "shuffle", "buff", 6, 5000, "shuffle"},
    {PremiumItems::ITEMID_ANTIHAZARD, "antihazard", "buff", 44, 5000, "antihazard"},
    {PremiumItems::ITEMID_FLIPSIDE, "flipside", "buff", 22, 5000, "flipside"},
    {PremiumItems::ITEMID_MEGA, "megas", "mega", 18, 13000, "mega"},
    {PremiumItems::ITEMID_JOKER, "joker", "buff", 14, 1000, "joker"},
    {PremiumItems::ITEMID_BULLSEYE, "bullseye", "buff", 10, 5000, "bullseye"},
    {PremiumItems::ITEMID_GREATSHOT, "greatshot", "greatshot", 4, 0, "greatshot"},
    {PremiumItems::ITEMID_NEWPLAYER, "newplayer", "bundle", 9, 0, "newplayer"},
    {PremiumItems::ITEMID_STOREBUNDLE, "storebundle", "bundle", 0, 0, "storebundle"},
}};

std::map<int, Item> builtInItems() {
  std::map<int, Item> items;
  for (const BuiltInItem& row : BuiltInItems) {
    Item& item = items[row.id];
    item.set_item_id(row.id);
    item.set_name(row.name);
    item.set_category(row.category);
    item.set_min_holeid(row.unlockHole);
    // A single price, so getPrice returns it for every use count until a row with more steps
    // replaces this one.
    item.add_price(row.price);
    item.set_price_currency(Item::IAP);
    item.set_sku(row.sku);
  }
  // Both rows must already come from the table: operator[] would otherwise create a record without
  // id or name.
  Item& newPlayer = items[PremiumItems::ITEMID_NEWPLAYER];
  newPlayer.set_sale_placement("newplayer_playhaven");
  newPlayer.set_limit(1);
  Item& storeBundle = items[PremiumItems::ITEMID_STOREBUNDLE];
  storeBundle.set_sale_placement("storebundle_playhaven");
  storeBundle.set_limit(0);
  return items;
}

// Built at the first call, so no other static object can meet it unfilled. A map keeps its
// elements in place when others are added, which the pointers handed out rely on.
std::map<int, Item>& items() {
  static std::map<int, Item> items = builtInItems();
  return items;
}

// Walks by ascending id, so the lowest id wins when several items match.
template <class Condition>
const Item* firstItem(Condition condition) {
  for (const auto& [id, item] : items()) {
    if (condition(item)) return &item;
  }
  return nullptr;
}

bool isPowerup(const Item& item) {
  return item.category() == PremiumItems::CATEGORY_BUFF || item.category() == PremiumItems::CATEGORY_MEGA ||
         item.category() == PremiumItems::CATEGORY_BUFFPREMIUM;
}

bool hasCategoryOf(const ValueList& categories, const Item* item) {
  // False for a null item, so callers can pass the result of getItem unchecked.
  return item && std::find(categories.begin(), categories.end(), Value(item->category())) != categories.end();
}

}  // namespace

void PremiumItems::setPremiumItems(const std::vector<Item>& rows) {
  // The whole record is replaced: a field the row lacks falls back to its default and does not
  // keep the built-in value. Items without a new row stay as they were. A new row also overrides
  // the unlock hole set by unlockAllPowerups.
  for (const Item& row : rows) items()[row.item_id()] = row;
}

const PremiumItems::Item* PremiumItems::getItem(int id) {
  const auto found = items().find(id);
  return found == items().end() ? nullptr : &found->second;
}

const PremiumItems::Item* PremiumItems::getItemByName(std::string_view name) {
  return firstItem([&](const Item& item) { return item.name() == name; });
}

const PremiumItems::Item* PremiumItems::getItemBySKU(std::string_view sku) {
  return firstItem([&](const Item& item) { return item.sku() == sku; });
}

std::string PremiumItems::getName(int id) {
  const Item* const item = getItem(id);
  return item ? L[textKey(*item)] : std::string();
}

std::string PremiumItems::textKey(const Item& item, std::string_view ending) {
  return "ITEM_" + plainUpperCase(item.name()) + std::string(ending);
}

std::string PremiumItems::imageClass(int id) {
  // The range relies on the order of ItemId: 1004 to 1010, plus 1002 for the mulligan. An id
  // inserted between these shifts or widens it.
  const bool hasPicture = id == ITEMID_MULLIGAN || (id >= ITEMID_DEFUSER && id <= ITEMID_BULLSEYE);
  return hasPicture ? "link_powerup" + std::to_string(id) : std::string();
}

PremiumItems::ItemList PremiumItems::getItemsByCategory(std::string_view category, bool unlockedOnly) {
  ItemList found;
  for (const auto& [id, item] : items()) {
    if (item.category() != category || id == ITEMID_XRAY) continue;
    // A locked item is still listed when the player owns some of it.
    if (unlockedOnly && isLocked(id) && PlayerItems::getInventoryItemCount(id) == 0) continue;
    found.push_back(&item);
  }
  return found;
}

PremiumItems::ItemList PremiumItems::getPowerupsByCourse(int lastHoleId, bool unlockedOnly) {
  ItemList found;
  if (lastHoleId <= 0) return found;
  for (const auto& [id, item] : items()) {
    if (!isPowerup(item) || item.min_holeid() > lastHoleId) continue;
    // Unlike in getItemsByCategory, owning a locked item does not bring it into this list.
    if (!unlockedOnly || !isLocked(id)) found.push_back(&item);
  }
  return found;
}

bool PremiumItems::isLocked(int id) {
  const Item* const item = getItem(id);
  // An item with unlock hole 8 is open as soon as the current hole is 8. An unknown id counts as
  // locked.
  return !item || PlayerItems::getCurrentHoleID() < item->min_holeid();
}

bool PremiumItems::isLockedFromHole(int id, int holeId) {
  const Item* const item = getItem(id);
  if (!item) return true;
  const int current = PlayerItems::getCurrentHoleID();
  // With unlock hole 8 and current hole 8, the item is open in hole 8 but locked in hole 3; there
  // it opens once the current hole is 9.
  return holeId == item->min_holeid() ? current < item->min_holeid() : current <= item->min_holeid();
}

bool PremiumItems::isValidFreeCategory(int id) {
  return hasCategoryOf(GameSettings::AvailableFreeItemCategories, getItem(id));
}

bool PremiumItems::isValidCategoryForTutorial(int id) {
  return hasCategoryOf(GameSettings::AvailableTutorialItemCategories, getItem(id));
}

const PremiumItems::Item* PremiumItems::getPowerupUnlockAtHole(int holeId) {
  return firstItem([&](const Item& item) {
    return hasCategoryOf(GameSettings::AvailableTutorialItemCategories, &item) && item.min_holeid() == holeId;
  });
}

bool PremiumItems::shouldShowItemTutorial(int id, int holeId, bool freeOnly) {
  const Item* const item = getItem(id);
  // The category test must come first: it is false for an unknown id and so keeps the null item
  // from being read. The current hole must match too, so replaying the hole later shows no
  // tutorial.
  return (freeOnly ? isValidFreeCategory(id) : isValidCategoryForTutorial(id)) &&
         item->min_holeid() == holeId && PlayerItems::getCurrentHoleID() == holeId;
}

const PremiumItems::Item* PremiumItems::getNextPowerupToUnlock() {
  const auto hole = GameLinks::the().hole();
  if (!hole) return nullptr;
  const bool streakGivesItems = GameSettings::GreatShotBonusType() == GameSettings::GREAT_SHOT_HELPER;
  const Item* next = nullptr;
  for (const auto& [id, item] : items()) {
    // Great shot items count only while the streak bonus hands out items; otherwise reaching their
    // hole brings the player nothing to announce.
    const bool counts = isPowerup(item) || (streakGivesItems && item.category() == CATEGORY_GREATSHOT);
    if (!counts || !isLockedFromHole(id, hole->id)) continue;
    // The strict comparison keeps the lower id when two items unlock at the same hole. The result
    // stays null when nothing is locked any more.
    if (!next || item.min_holeid() < next->min_holeid()) next = &item;
  }
  return next;
}

bool PremiumItems::isNextToUnlock(int id) {
  const Item* const next = getNextPowerupToUnlock();
  return next && next->item_id() == id;
}

void PremiumItems::unlockAllPowerups() {
  for (auto& [id, item] : items()) {
    // Changes only the catalogue in memory; hole 1 is the lowest value the current hole is given,
    // so isLocked is then false for these.
    if (isPowerup(item)) item.set_min_holeid(1);
  }
}

int PremiumItems::getPrice(int id, int useCount) {
  const Item* const item = getItem(id);
  // The empty list has to be ruled out first, as clamp needs an upper bound no lower than 0.
  if (!item || item->price().empty()) return 0;
  // With prices 10, 20 and 30, a use count of 1 costs 20, and 5 is held at the last step, 30. A
  // negative count gives the first price.
  return item->price(std::clamp(useCount, 0, item->price_size() - 1));
}

int PremiumItems::getPriceCurrency(int id) {
  const Item* const item = getItem(id);
  return item ? item->price_currency() : 0;
}

bool PremiumItems::isOnSale(int id) {
  const Item* const item = getItem(id);
  return item && item->is_on_sale();
}
