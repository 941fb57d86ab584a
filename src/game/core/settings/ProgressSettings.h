/*
 * Declares the settings that say at which hole a feature or tutorial starts, along with star, text
 * and timing values. Each is a reference to an entry that SettingsTable gives out for a name and a
 * default, so code reads the setting like a plain variable. Being inline, each reference exists
 * once in the program, however many files include it.
 */
#pragma once

#include "game/core/settings/SettingsTable.h"

// From which hole on something is there, and what a hole's stars ask.
namespace GameSettings {

inline std::int32_t& HoleStars = SettingsTable::integer("HoleStars", 3);

// String keys, one picked by chance.
inline ValueList& HoleStrokeProgressStrings =
    SettingsTable::list("HoleStrokeProgressStrings", R"(["HOLE_PROGRESS_TEXT_0"])");
inline ValueList& HoleCompleteSuccessStrings = SettingsTable::list("HoleCompleteSuccessStrings", R"([
    "CONGRAT_TEXT_0", "CONGRAT_TEXT_1", "CONGRAT_TEXT_2", "CONGRAT_TEXT_3", "CONGRAT_TEXT_4",
    "CONGRAT_TEXT_5", "CONGRAT_TEXT_6", "CONGRAT_TEXT_7", "CONGRAT_TEXT_8", "CONGRAT_TEXT_9",
    "CONGRAT_TEXT_10", "CONGRAT_TEXT_11", "CONGRAT_TEXT_12", "CONGRAT_TEXT_13"])");

inline std::int32_t& WormUnlocksAtHole = SettingsTable::integer("WormUnlocksAtHole", 3);
inline std::int32_t& SkyballUnlocksAtHole = SettingsTable::integer("SkyballUnlocksAtHole", 3);
inline std::int32_t& BombUnlocksAtHole = SettingsTable::integer("BombUnlocksAtHole", 3);
inline std::int32_t& LuckyBounceUnlocksAtHole = SettingsTable::integer("LuckyBounceUnlocksAtHole", 55);
// With this default and the next, holes with lower ids stay without the feature until a smaller
// number is set.
inline std::int32_t& BirdDropUnlocksAtHole = SettingsTable::integer("BirdDropUnlocksAtHole", 9999999);
inline std::int32_t& FireBonusUnlocksAtHole = SettingsTable::integer("FireBonusUnlocksAtHole", 9999999);

// Has as many entries as HoleStars has by default, three.
inline ValueList& StarScoreMultipliers = SettingsTable::list("StarScoreMultipliers", "[1, 2, 5]");
// This unlock, the next and the tutorial hole after them share the default 9 but are separate
// entries; moving one leaves the others.
inline std::int32_t& UnlockFlawlessAtHole = SettingsTable::integer("UnlockFlawlessAtHole", 9);
inline std::int32_t& UnlockFireAtHole = SettingsTable::integer("UnlockFireAtHole", 9);
inline std::int32_t& FlawlessTutorialHole = SettingsTable::integer("FlawlessTutorialHole", 9);
// Position matters: 40 belongs to the first hazard, so reordering the list moves tutorials to
// other hazards.
inline ValueList& ShowHazardTutorialAtHoles =
    SettingsTable::list("ShowHazardTutorialAtHoles", "[40, 41, 42, 114]");  // in the order of AllHazards
inline std::int32_t& StoreUnlockHole = SettingsTable::integer("StoreUnlockHole", 7);
// In milliseconds, so 5000 is 5 seconds; the next entry is in seconds.
inline std::int32_t& TutorialIdleTimeoutMillis = SettingsTable::integer("TutorialIdleTimeoutMillis", 5000);
inline double& AutoOpenHoleSummaryAfter =
    SettingsTable::real("AutoOpenHoleSummaryAfter", 2.2);  // s; 0: never

inline std::int32_t& DailyUnlockHole = SettingsTable::integer("DailyUnlockHole", 13);
inline bool& DailyEnabled = SettingsTable::flag("DailyEnabled", true);
inline std::int32_t& AchievementsUnlockHole = SettingsTable::integer("AchievementsUnlockHole", 17);

}  // namespace GameSettings
