/*
 * Offers a static registry of the items in force, asked by name, next to queries for the items on
 * sale. Both sides use the catalogue's item type, but the shelf queries say nothing about what is
 * active.
 */
#pragma once

#include <string_view>

#include "game/core/player/PremiumItems.h"

// Items that change a rule for the rest of the hole, by name, and the store's shelves.
class Buffs {
 public:
  Buffs() = delete;

  // These strings are compared exactly with an item's name(), so a change here must match the
  // catalogue.
  static constexpr const char* MEGAS = "megas";
  static constexpr const char* FATDECK = "fatdeck";
  static constexpr const char* SUPERSIZE = "supersize";
  static constexpr const char* MULLIGAN = "mulligan";
  // The value differs from the constant's name: a lookup with it searches for "joker".
  static constexpr const char* DAREZOSWILD = "joker";
  static constexpr const char* XRAYVISION = "xray";
  static constexpr const char* SAFETYNET = "safetynet";
  static constexpr const char* SUPERFLAWLESS = "superflawless";
  static constexpr const char* ANTIHAZARD = "antihazard";
  static constexpr const char* DEFUSER = "defuser";
  static constexpr const char* FLIPSIDE = "flipside";
  static constexpr const char* SHUFFLE = "shuffle";
  static constexpr const char* BULLSEYE = "bullseye";
  static constexpr const char* GREATSHOT = "greatshot";

  static bool isActive(std::string_view name);
  // Adds without a check and returns true each time.
  static bool addActiveBuff(const PremiumItems::Item& item);
  static bool removeActiveBuff(const PremiumItems::Item& item);  // false: it was not active
  static void reset();

  static PremiumItems::ItemList getAllBuffs();
  static PremiumItems::ItemList getAllPremiumBuffs();
  static PremiumItems::ItemList getAllMegas();
  static PremiumItems::ItemList getAllGreatshots();
};
