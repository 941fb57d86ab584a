#pragma once

#include "game/core/settings/SettingsTable.h"

// What plays are worth: points, modes, and the streak meter.
namespace GameSettings {

// Scoring.
inline std::int32_t& CardPoints = SettingsTable::integer("CardPoints", 100);
inline std::int32_t& CardPointsStreakMultiplier =
    SettingsTable::integer("CardPointsStreakMultiplier", 25);  // more for every card of the current drive
inline std::int32_t& ClearTableauPoints = SettingsTable::integer("ClearTableauPoints", 500);
inline std::int32_t& ClearStackPoints =
    SettingsTable::integer("ClearStackPoints", 200);  // last card of a stack
inline std::int32_t& LeftoverDrawBonusPoints =
    SettingsTable::integer("LeftoverDrawBonusPoints", 1000);  // a card
inline std::int32_t& MaxDrawCardsLeft =
    SettingsTable::integer("MaxDrawCardsLeft", 50);  // larger piles: no bonus

// Modes: flawless play, fire (fast play), and Tarvo (both).
inline std::int32_t& FlawlessTrigger = SettingsTable::integer("FlawlessTrigger", 52);
inline std::int32_t& SuperFlawlessTrigger =
    SettingsTable::integer("SuperFlawlessTrigger", 2147483647);  // never
inline std::int32_t& FlawlessScoreMultiplier = SettingsTable::integer("FlawlessScoreMultiplier", 2);
inline std::int32_t& SuperFlawlessScoreMultiplier = SettingsTable::integer("SuperFlawlessScoreMultiplier", 2);
inline std::int32_t& FireScoreMultiplier = SettingsTable::integer("FireScoreMultiplier", 2);
inline std::int32_t& TarvoScoreMultiplier = SettingsTable::integer("TarvoScoreMultiplier", 5);
inline double& FireModeTrigger = SettingsTable::real("FireModeTrigger", 5);  // seconds saved by fast plays
inline double& FireModeSpeedThreshold =
    SettingsTable::real("FireModeSpeedThreshold", 1);                  // s between fast plays
inline double& FireModeTime = SettingsTable::real("FireModeTime", 5);  // s, after the soft start
inline double& FireModeSoftStartTime = SettingsTable::real("FireModeSoftStartTime", 5);    // s
inline double& FireModeAccumDecayRate = SettingsTable::real("FireModeAccumDecayRate", 2);  // per second
inline double& FireModeContinueThreshold = SettingsTable::real("FireModeContinueThreshold", 0.6);  // s
inline std::uint32_t& FireTint = SettingsTable::count("FireTint", 0xFF8855);
inline std::uint32_t& TarvoTint = SettingsTable::count("TarvoTint", 0xFF6FFF);

// The streak meter. Sizes are by tier; later tiers use the last one.
inline std::int32_t& DefaultGreatShotCount = SettingsTable::integer("DefaultGreatShotCount", 14);
inline ValueList& GreatShotCount = SettingsTable::list("GreatShotCount", "[14]");
inline std::int32_t& GreatShotPointsPerTier = SettingsTable::integer("GreatShotPointsPerTier", 500);
inline std::int32_t& NumHelperCardsGivenChallengeComplete =
    SettingsTable::integer("NumHelperCardsGivenChallengeComplete", 2);

inline const std::string& GREAT_SHOT_NONE = SettingsTable::constant("GREAT_SHOT_NONE", "GreatShotNone");
inline const std::string& GREAT_SHOT_HELPER = SettingsTable::constant("GREAT_SHOT_HELPER", "GreatShotHelper");
inline const std::string& GREAT_SHOT_PLUS_CARDS =
    SettingsTable::constant("GREAT_SHOT_PLUS_CARDS", "GreatShotPlusCards");
inline const std::string& GREAT_SHOT_POINTS = SettingsTable::constant("GREAT_SHOT_POINTS", "GreatShotPoints");

}  // namespace GameSettings
