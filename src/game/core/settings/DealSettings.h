#pragma once

#include "game/core/settings/SettingsTable.h"

// The deal, the draw pile and its helping hand, and the rules of play with one deck of 52 cards.
namespace GameSettings {

inline std::int32_t& IdleTimeoutMillis = SettingsTable::integer("IdleTimeoutMillis", 3000);  // until the hint

// Rules of play with one deck of 52 cards.
inline bool& Setting52Card_Force52CardDeck = SettingsTable::flag("Setting52Card_Force52CardDeck", false);
inline bool& Setting52Card_Use52CardDeckForTournament =
    SettingsTable::flag("Setting52Card_Use52CardDeckForTournament", false);
inline std::int32_t& Setting52Card_LeftoverDrawBonusPointBase =
    SettingsTable::integer("Setting52Card_LeftoverDrawBonusPointBase", 250);  // of the first card left
inline std::int32_t& Setting52Card_LeftoverDrawBonusPointIncrease =
    SettingsTable::integer("Setting52Card_LeftoverDrawBonusPointIncrease", 250);  // for each further card
inline std::int32_t& Setting52Card_MinPlayedCardsToOfferPlusCards =
    SettingsTable::integer("Setting52Card_MinPlayedCardsToOfferPlusCards", 7);
inline bool& Setting52Card_CarryOverDrawPile = SettingsTable::flag("Setting52Card_CarryOverDrawPile", false);
inline bool& Setting52Card_ForceSuperStreakPointsOnly =
    SettingsTable::flag("Setting52Card_ForceSuperStreakPointsOnly", false);
inline bool& Setting52Card_NoCritterCard = SettingsTable::flag("Setting52Card_NoCritterCard", false);
inline bool& Setting52Card_NoChallengeCompleteBonus =
    SettingsTable::flag("Setting52Card_NoChallengeCompleteBonus", false);
inline bool& Setting52Card_ChallengeCompleteAddToDraw =
    SettingsTable::flag("Setting52Card_ChallengeCompleteAddToDraw", false);
inline bool& Setting52Card_PullPlusCardsFromDraw =
    SettingsTable::flag("Setting52Card_PullPlusCardsFromDraw", false);
inline bool& Setting52Card_ClearAllCardsNotRequired =
    SettingsTable::flag("Setting52Card_ClearAllCardsNotRequired", false);
inline bool& Setting52Card_RemoveDisabledPowerups =
    SettingsTable::flag("Setting52Card_RemoveDisabledPowerups", false);
inline bool& Setting52Card_DisablePowerupsFromList =
    SettingsTable::flag("Setting52Card_DisablePowerupsFromList", false);
inline ValueList& Setting52Card_DisabledPowerupList =
    SettingsTable::list("Setting52Card_DisabledPowerupList", "[1008]");  // item ids

// Deal and draw pile.
inline std::int32_t& DrawPileCount = SettingsTable::integer("DrawPileCount", 30);
inline std::int32_t& MinTableausPerHole = SettingsTable::integer("MinTableausPerHole", 1);
inline bool& DrawPileAllAtStart =
    SettingsTable::flag("DrawPileAllAtStart", true);  // else spread over the tableaus

// The helping hand: chances that a draw is made playable.
inline bool& MagicDealPickCardFromDrawDeck = SettingsTable::flag("MagicDealPickCardFromDrawDeck", true);
inline ValueList& MagicDealUnplayableProbs = SettingsTable::list(
    "MagicDealUnplayableProbs", "[0, 0.36, 0.56, 0.83, 0.99, 1]");  // by unplayable draws in a row
inline ValueList& MagicDealGuaranteedPlayableProbs = SettingsTable::list(
    "MagicDealGuaranteedPlayableProbs", "[0.25, 0.5, 0.8, 1]");  // the same, after a long dry run
inline ValueList& MagicDealEndProbs =
    SettingsTable::list("MagicDealEndProbs", "[0, 0, 0, 0, 0, 0]");  // at least, by tableau cards left

inline bool& RandomlyAssignSuit = SettingsTable::flag("RandomlyAssignSuit", false);

}  // namespace GameSettings
