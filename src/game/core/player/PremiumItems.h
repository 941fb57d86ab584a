#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "messages/Messages.h"

// The catalogue of all that can be owned and used in a hole. The server's rows replace the built-in ones.
class PremiumItems {
 public:
  PremiumItems() = delete;

  using Item = messages::PremiumItem;
  using ItemList = std::vector<const Item*>;

  enum ItemId {
    ITEMID_LIFE = 0,  // has no row
    ITEMID_PLUS5 = 1001,
    ITEMID_MULLIGAN,
    ITEMID_XRAY,
    ITEMID_DEFUSER,
    ITEMID_SHUFFLE,
    ITEMID_ANTIHAZARD,
    ITEMID_FLIPSIDE,
    ITEMID_MEGA,
    ITEMID_JOKER,
    ITEMID_BULLSEYE,
    ITEMID_GREATSHOT,
    ITEMID_NEWPLAYER,
    ITEMID_STOREBUNDLE,
  };

  static constexpr const char* CATEGORY_BUFF = "buff";
  static constexpr const char* CATEGORY_BUFFPREMIUM = "buffpremium";
  static constexpr const char* CATEGORY_MEGA = "mega";
  static constexpr const char* CATEGORY_GAME = "game";
  static constexpr const char* CATEGORY_GREATSHOT = "greatshot";
  static constexpr const char* CATEGORY_BUNDLE = "bundle";

  static void setPremiumItems(const std::vector<Item>& items);
  // None when unknown. Valid until a row of the same id arrives.
  static const Item* getItem(int id);
  static const Item* getItemByName(std::string_view name);
  static const Item* getItemBySKU(std::string_view sku);
  static std::string getName(int id);     // in the player's language
  static std::string imageClass(int id);  // symbol of the item's picture; empty: none
  // Of a text about the item: "ITEM_JOKER" and the ending.
  static std::string textKey(const Item& item, std::string_view ending = "");

  static ItemList getItemsByCategory(std::string_view category, bool unlockedOnly = false);
  // Power-ups that unlock up to the last hole of a course. 0: the course has no holes.
  static ItemList getPowerupsByCourse(int lastHoleId, bool unlockedOnly = false);

  // An item unlocks at its own hole, where a tutorial shows it. `isLockedFromHole`: in that hole it may be
  // used at once, in all others only after it.
  static bool isLocked(int id);
  static bool isLockedFromHole(int id, int holeId);
  static bool isValidFreeCategory(int id);
  static bool isValidCategoryForTutorial(int id);
  static const Item* getPowerupUnlockAtHole(int holeId);
  static bool shouldShowItemTutorial(int id, int holeId, bool freeOnly = false);
  static const Item* getNextPowerupToUnlock();  // only during a hole
  static bool isNextToUnlock(int id);
  static void unlockAllPowerups();  // until the next start

  static int getPrice(int id, int useCount = 0);  // the price rises with every use
  static int getPriceCurrency(int id);            // a Currency of the item's record; 0: unknown item
  static bool isOnSale(int id);
};
