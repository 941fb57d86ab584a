#pragma once

#include "game/core/settings/SettingsTable.h"

// Power-up cards in the draw pile, critters and mega power-ups.
namespace GameSettings {

// Power-up cards in the draw pile: places (first, last) and chances.
inline std::int32_t& IntroPowerupInsertRange = SettingsTable::integer("IntroPowerupInsertRange", 15);
inline ValueList& PowerupInsertRange1 = SettingsTable::list("PowerupInsertRange1", "[2, 15]");
inline ValueList& PowerupInsertRange2 = SettingsTable::list("PowerupInsertRange2", "[10, 20]");
inline ValueList& PowerupInsertRange3 = SettingsTable::list("PowerupInsertRange3", "[15, 29]");
inline ValueList& PowerupDropProbs =
    SettingsTable::list("PowerupDropProbs", "[1, 0.7, 0.5]");  // factors on a hole's own chance, by slot
inline std::optional<ValueList>& PowerupDropOverride =
    SettingsTable::optionalList("PowerupDropOverride");  // replaces every hole's chances
inline ValueList& Plus5PowerupDropProbs = SettingsTable::list("Plus5PowerupDropProbs", "[5]");  // percent

// Critter cards: chances of the first, second, ... one, for the first, second and later tableaus.
inline ValueList& BonusCardProbs = SettingsTable::list("BonusCardProbs", "[0.75, 0.85, 1]");
inline ValueList& BonusCardProbs2 = SettingsTable::list("BonusCardProbs2", "[0.5, 0.25, 0.05]");
inline ValueList& BonusCardProbs3 = SettingsTable::list("BonusCardProbs3", "[0, 0, 0]");
inline std::int32_t& LUCKY_STICKY_CHANCE_1 =
    SettingsTable::integer("LUCKY_STICKY_CHANCE_1", 80);  // weights of
inline std::int32_t& LUCKY_STICKY_CHANCE_2 =
    SettingsTable::integer("LUCKY_STICKY_CHANCE_2", 18);  // 1, 2 and 3
inline std::int32_t& LUCKY_STICKY_CHANCE_3 =
    SettingsTable::integer("LUCKY_STICKY_CHANCE_3", 2);  // sticky cards
inline double& LUCKY_STICKY_CARD_CHANCE = SettingsTable::real("LUCKY_STICKY_CARD_CHANCE", 0.2);
inline std::int32_t& LuckyBounceMin = SettingsTable::integer("LuckyBounceMin", 3);
inline std::int32_t& LuckyBounceMax = SettingsTable::integer("LuckyBounceMax", 6);
inline std::int32_t& LuckyRadius = SettingsTable::integer("LuckyRadius", 52);
inline std::int32_t& SkyballRadius = SettingsTable::integer("SkyballRadius", 100);  // sideways
inline std::int32_t& WormRadius = SettingsTable::integer("WormRadius", 100);        // up and down
inline std::int32_t& BombRadius = SettingsTable::integer("BombRadius", 300);
inline std::int32_t& NumCardsClearedByRampage = SettingsTable::integer("NumCardsClearedByRampage", 12);
inline std::int32_t& NumCardsClearedByCGW = SettingsTable::integer("NumCardsClearedByCGW", 10);

}  // namespace GameSettings
