/*
 * Declares the tunable settings for lives, offers and the store. Each reference is bound to its
 * table row during static initialisation, so a later change by name is seen at the next read
 * without reloading anything. All are of the default kind, Tunable, and so open to every source.
 */
#pragma once

#include "game/core/settings/SettingsTable.h"

// Lives, and what is offered to the player.
namespace GameSettings {

// 1800000 / 60000 = 30 minutes.
inline std::int32_t& TimeToRegenerateLife = SettingsTable::integer("TimeToRegenerateLife", 1800000);  // ms
inline bool& LocalNotificationLivesFillEnabled =
    SettingsTable::flag("LocalNotificationLivesFillEnabled", true);

inline bool& UseHoleFailUpsell = SettingsTable::flag("UseHoleFailUpsell", true);

inline std::int32_t& MaxGuaranteedPlayable = SettingsTable::integer("MaxGuaranteedPlayable", 5);
inline std::int32_t& NumPlusCardsPerUse = SettingsTable::integer("NumPlusCardsPerUse", 5);
inline std::int32_t& MaxNumPlusCardsToShow = SettingsTable::integer("MaxNumPlusCardsToShow", 5);
inline std::int32_t& MinHoleForUpsellPurchases = SettingsTable::integer("MinHoleForUpsellPurchases", 19);

// An item for those who have at most so many cards left and have failed at least so often in a row.
inline ValueList& HoleFailedSuggestedPurchases = SettingsTable::list("HoleFailedSuggestedPurchases", R"([
    {"numCards": 1, "itemID": 1009, "fails": 0},
    {"numCards": 3, "itemID": 1001, "fails": 0},
    {"numCards": 11, "itemID": 1008, "fails": 6}])");
inline std::int32_t& MaxLives = SettingsTable::integer("MaxLives", 6);
inline std::int32_t& GetMoreLivesDialog = SettingsTable::integer("GetMoreLivesDialog", 1);  // layout 0 to 3
inline std::int32_t& RatingIncentiveBonusItem = SettingsTable::integer("RatingIncentiveBonusItem", 1009);
inline std::int32_t& RatingIncentiveBonusQuantity = SettingsTable::integer("RatingIncentiveBonusQuantity", 1);

// A row of its own beside MaxLives: changing one leaves the other as it is.
inline std::int32_t& MaxLivesGenerated = SettingsTable::integer("MaxLivesGenerated", 5);
// When set by name, a text turns a flag on only if it is exactly "true"; the text "1" turns it
// off, the number 1 on.
inline bool& SpinEnabled = SettingsTable::flag("SpinEnabled", false);
// One minute, held unsigned: a value of -1 set by name would wrap to 4294967295.
inline std::uint32_t& IAPTimeoutMillis = SettingsTable::count("IAPTimeoutMillis", 60000);
inline bool& UseStoreFullScreenPurchase = SettingsTable::flag("UseStoreFullScreenPurchase", true);
inline std::int32_t& FullScreenBundleStoreSpecialOfferPosition =
    SettingsTable::integer("FullScreenBundleStoreSpecialOfferPosition", 2);
inline bool& DebugPowerupStore = SettingsTable::flag("DebugPowerupStore", false);
inline bool& DebugPowerupStoreNoBundle = SettingsTable::flag("DebugPowerupStoreNoBundle", true);
// Can also be set as plain text: "buff,mega" is split at the comma into the same two entries.
inline ValueList& AvailableFreeItemCategories =
    SettingsTable::list("AvailableFreeItemCategories", R"(["buff", "mega"])");
inline ValueList& AvailableTutorialItemCategories =
    SettingsTable::list("AvailableTutorialItemCategories", R"(["buff", "buffpremium", "mega"])");
// Paths count rows by position, not by "tier": "PowerupStoreTiers.1.skuAddons.2" is the third
// ending of the second row. The two agree as long as the rows stay sorted from 0.
inline ValueList& PowerupStoreTiers =  // product name endings of the three offers
    SettingsTable::list("PowerupStoreTiers", R"([
    {"tier": 0, "skuAddons": ["", "_b", "_c"]},
    {"tier": 1, "skuAddons": ["", "_b", "tapjoy"]},
    {"tier": 2, "skuAddons": ["", "_b", "_c"]},
    {"tier": 3, "skuAddons": ["", "_c", "_d"]}])");
// A new list replaces all rows, while a map such as {"0.sku": "newplayer2"} changes that one
// field.
inline ValueList& SegmentedBundles = SettingsTable::list("SegmentedBundles", R"([
    {"tier": 0, "sku": "newplayer"},
    {"tier": 1, "sku": "newplayer2"},
    {"tier": 2, "sku": "newplayer3"},
    {"tier": 3, "sku": "userbundle1"},
    {"tier": 4, "sku": "userbundle2"},
    {"tier": 5, "sku": "userbundle3"}])");

}  // namespace GameSettings
