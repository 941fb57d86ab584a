/*
 * Binds each tunable to an entry of the settings table: the function that is called fixes the
 * kind, the first argument is the key, and the second, where there is one, is the default. The
 * members are references and hold no value of their own, so a change to the entry shows at the
 * next read, while a copy kept by a caller goes stale. Lists are written here as JSON text and
 * come back as ValueList. What constant returns is a const reference, which can't be assigned
 * through its member. Being inline, the members exist once for the whole program, however many
 * sources include the header.
 */
#pragma once

#include "game/core/settings/SettingsTable.h"

// Every tunable value of the game with its kind and default. Read them through GameSettings, each time they
// are needed: the server may change any of them at any moment, by these names.
//
//   if (cards > GameSettings::MaxDrawCardsLeft) return 0;
//   const double oneStar = GameSettings::StarScoreMultipliers[0].number();
//
// Texts without a default are hosts, addresses and ids that the local configuration gives; empty ones switch
// their service off. Colours are 0xRRGGBB.
class SettingsCatalogue : public SettingsTable {
 public:
  // Start-up, servers, language.
  static inline std::string& ServerURL = address("ServerURL");  // ends in "/client_post"
  static inline std::string& ServerRootURL = address("ServerRootURL");
  static inline std::string& AssetsURL = address("AssetsURL");  // ends in "/"
  // The leading underscore belongs to the key too, so whatever sets this address by name has to
  // spell it the same way.
  static inline std::string& _onlineCheckURL = address("_onlineCheckURL");
  static inline std::string& Locale = text("Locale", "en_US");  // the device's
  // Written with a hyphen, where Locale's default has an underscore. A plain comparison of the two
  // texts says that they differ, although both mean American English.
  static inline std::string& DefaultLocale = text("DefaultLocale", "en-US");
  static inline std::string& LocaleOverride = text("LocaleOverride");
  static inline bool& ShowIntroVideo = flag("ShowIntroVideo", false);
  static inline bool& DebugConsoleEnabled = flag("DebugConsoleEnabled", false);
  // About 50 MB. The kind is unsigned: taking a larger number from it wraps round to a huge one
  // instead of going below zero, so compare rather than subtract.
  static inline std::uint32_t& MinimumStorageRequired = count("MinimumStorageRequired", 50000);  // KB
  // 300 s are 5 minutes. The two refresh times that follow are in milliseconds, so the numbers
  // can't be compared as they stand.
  static inline std::int32_t& ReloadDataAfter = integer("ReloadDataAfter", 300);  // s in the background
  // 10 * 60 * 1000 = 600000, which is 10 minutes.
  static inline double& TimeBetweenGiftRefresh = real("TimeBetweenGiftRefresh", 600000);          // ms
  static inline double& TimeBetweenProgressRefresh = real("TimeBetweenProgressRefresh", 600000);  // ms
  static inline std::int32_t& DefaultBackground = integer("DefaultBackground", 0);  // 0: current course
  static inline std::uint32_t& GuestLoginHoleThreshold = count("GuestLoginHoleThreshold", 19);
  static inline std::uint32_t& ShowLoginLevelThreshold = count("ShowLoginLevelThreshold", 3);
  static inline std::string& StringsFile = text("StringsFile", "strings.json");
  static inline std::string& HoleDataFile = text("HoleDataFile", "hole_layouts.json");
  static inline std::string& UpdateGoogleURL = text("UpdateGoogleURL");
  static inline std::string& FacebookAppID = text("FacebookAppID");
  static inline std::uint32_t& WaitForDownloadHoleThreshold = count("WaitForDownloadHoleThreshold", 18);
  // 1800000 / 60000 = 30 minutes. Five such spans make 9000000 ms, or two and a half hours; a
  // signed 32-bit number of milliseconds ends at about 24.8 days.
  static inline std::int32_t& TimeToRegenerateLife = integer("TimeToRegenerateLife", 1800000);  // ms
  static inline bool& LocalNotificationLivesFillEnabled = flag("LocalNotificationLivesFillEnabled", true);
  static inline std::int32_t& PushNotificationSessionThreshold =
      integer("PushNotificationSessionThreshold", 12);  // play sessions between two prompts
  // Settings puts this into CardBack before it lays the stored preferences over it, so it shows
  // only where those hold no number under "cb". The value taken over is also remembered as the
  // starting point, which keeps the default from being stored as the player's own choice.
  // Settings.h starts CardBack with the same 4, but as a number of its own that doesn't follow
  // this entry.
  static inline std::int32_t& DefaultCardback = integer("DefaultCardback", 4);

  // Device models that need something special.
  static inline ValueList& ReverseOrientationDevices = list("ReverseOrientationDevices", "[]");
  // The default is JSON inside a raw string literal, so the quotes around the names need no
  // backslashes. An entry has to match the device's text in full wherever the two are compared as
  // whole strings.
  static inline ValueList& AmazonReverseOrientationExclusionList = list(
      "AmazonReverseOrientationExclusionList", R"(["Amazon KFOT", "Amazon Kindle Fire", "Amazon SD4930UR"])");
  static inline ValueList& LowFrameRateDevices = list("LowFrameRateDevices", R"(["Amazon KFTT"])");
  static inline ValueList& VideoSkipDevices = list("VideoSkipDevices", R"(["samsung GT-P5210"])");

  // Scoring.
  static inline std::int32_t& CardPoints = integer("CardPoints", 100);
  // An amount in points and not a factor, whatever the name says: at the defaults a quarter of
  // CardPoints.
  static inline std::int32_t& CardPointsStreakMultiplier =
      integer("CardPointsStreakMultiplier", 25);  // more for every card of the current drive
  static inline std::int32_t& ClearTableauPoints = integer("ClearTableauPoints", 500);
  static inline std::int32_t& ClearStackPoints = integer("ClearStackPoints", 200);  // last card of a stack
  static inline std::int32_t& LeftoverDrawBonusPoints = integer("LeftoverDrawBonusPoints", 1000);  // a card
  // The limit itself still counts when it is tested as in the example above the class: with 50
  // cards left the bonus at 1000 a card is 50000, with 51 it is 0.
  static inline std::int32_t& MaxDrawCardsLeft = integer("MaxDrawCardsLeft", 50);  // larger piles: no bonus

  // Modes: flawless play, fire (fast play), and Tarvo (both).
  static inline std::int32_t& FlawlessTrigger = integer("FlawlessTrigger", 52);
  // The largest value of a signed 32-bit number, so no count of that type can exceed it. The mode
  // is switched on by giving a smaller number.
  static inline std::int32_t& SuperFlawlessTrigger = integer("SuperFlawlessTrigger", 2147483647);  // never
  static inline std::int32_t& FlawlessScoreMultiplier = integer("FlawlessScoreMultiplier", 2);
  static inline std::int32_t& SuperFlawlessScoreMultiplier = integer("SuperFlawlessScoreMultiplier", 2);
  static inline std::int32_t& FireScoreMultiplier = integer("FireScoreMultiplier", 2);
  // An entry of its own and not worked out from the other two: 2 * 2 would give 4, while this is
  // 5. Changing the factor for fire or for flawless play therefore leaves it as it is.
  static inline std::int32_t& TarvoScoreMultiplier = integer("TarvoScoreMultiplier", 5);
  static inline double& FireModeTrigger = real("FireModeTrigger", 5);  // seconds saved by fast plays
  static inline double& FireModeSpeedThreshold = real("FireModeSpeedThreshold", 1);  // s between fast plays
  // The soft start comes first and this span after it, so at the defaults the two add up to 5 + 5
  // = 10 s.
  static inline double& FireModeTime = real("FireModeTime", 5);                    // s, after the soft start
  static inline double& FireModeSoftStartTime = real("FireModeSoftStartTime", 5);  // s
  static inline double& FireModeAccumDecayRate = real("FireModeAccumDecayRate", 2);          // per second
  // Tighter than FireModeSpeedThreshold: a gap of 0.8 s is within the 1 s for fast plays but
  // beyond the 0.6 s given here.
  static inline double& FireModeContinueThreshold = real("FireModeContinueThreshold", 0.6);  // s
  // Split by bytes, 0xFF8855 is red 255, green 136, blue 85; the tint below is 255, 111, 255. The
  // highest byte stays zero, as there is no alpha in it.
  static inline std::uint32_t& FireTint = count("FireTint", 0xFF8855);
  static inline std::uint32_t& TarvoTint = count("TarvoTint", 0xFF6FFF);

  static inline std::int32_t& IdleTimeoutMillis = integer("IdleTimeoutMillis", 3000);  // until the hint
  static inline bool& UseHoleFailUpsell = flag("UseHoleFailUpsell", true);
  // Equal to the number of entries in StarScoreMultipliers, but neither follows the other. Whoever
  // changes one should look at the other.
  static inline std::int32_t& HoleStars = integer("HoleStars", 3);

  // The streak meter. Sizes are by tier; later tiers use the last one.
  static inline std::int32_t& DefaultGreatShotCount = integer("DefaultGreatShotCount", 14);
  // With a single entry each tier has the size 14. With "[10, 14]" the first tier would need 10,
  // and the second and those after it 14.
  static inline ValueList& GreatShotCount = list("GreatShotCount", "[14]");
  static inline std::int32_t& GreatShotPointsPerTier = integer("GreatShotPointsPerTier", 500);
  static inline std::int32_t& NumHelperCardsGivenChallengeComplete =
      integer("NumHelperCardsGivenChallengeComplete", 2);

  // String keys, one picked by chance.
  static inline ValueList& HoleStrokeProgressStrings =
      list("HoleStrokeProgressStrings", R"(["HOLE_PROGRESS_TEXT_0"])");
  // These are keys and not the texts themselves, so a new one also needs its text in the strings
  // file. Quotes and line breaks can stand as they are in the raw literal, since JSON skips white
  // space between the entries.
  static inline ValueList& HoleCompleteSuccessStrings = list("HoleCompleteSuccessStrings", R"([
      "CONGRAT_TEXT_0", "CONGRAT_TEXT_1", "CONGRAT_TEXT_2", "CONGRAT_TEXT_3", "CONGRAT_TEXT_4",
      "CONGRAT_TEXT_5", "CONGRAT_TEXT_6", "CONGRAT_TEXT_7", "CONGRAT_TEXT_8", "CONGRAT_TEXT_9",
      "CONGRAT_TEXT_10", "CONGRAT_TEXT_11", "CONGRAT_TEXT_12", "CONGRAT_TEXT_13"])");
  static inline bool& KontagentBetaEventsEnabled = flag("KontagentBetaEventsEnabled", false);

  // Rules of play with one deck of 52 cards.
  static inline bool& Setting52Card_Force52CardDeck = flag("Setting52Card_Force52CardDeck", false);
  static inline bool& Setting52Card_Use52CardDeckForTournament =
      flag("Setting52Card_Use52CardDeckForTournament", false);
  // The first card left brings the base, and each one after it brings the increase more than the
  // one before. Three cards give 250 + 500 + 750 = 1500 at the defaults, where the flat
  // LeftoverDrawBonusPoints would give 3000.
  static inline std::int32_t& Setting52Card_LeftoverDrawBonusPointBase =
      integer("Setting52Card_LeftoverDrawBonusPointBase", 250);  // of the first card left
  static inline std::int32_t& Setting52Card_LeftoverDrawBonusPointIncrease =
      integer("Setting52Card_LeftoverDrawBonusPointIncrease", 250);  // for each further card
  static inline std::int32_t& Setting52Card_MinPlayedCardsToOfferPlusCards =
      integer("Setting52Card_MinPlayedCardsToOfferPlusCards", 7);
  static inline bool& Setting52Card_CarryOverDrawPile = flag("Setting52Card_CarryOverDrawPile", false);
  static inline bool& Setting52Card_ForceSuperStreakPointsOnly =
      flag("Setting52Card_ForceSuperStreakPointsOnly", false);
  static inline bool& Setting52Card_NoCritterCard = flag("Setting52Card_NoCritterCard", false);
  static inline bool& Setting52Card_NoChallengeCompleteBonus =
      flag("Setting52Card_NoChallengeCompleteBonus", false);
  static inline bool& Setting52Card_ChallengeCompleteAddToDraw =
      flag("Setting52Card_ChallengeCompleteAddToDraw", false);
  static inline bool& Setting52Card_PullPlusCardsFromDraw =
      flag("Setting52Card_PullPlusCardsFromDraw", false);
  static inline bool& Setting52Card_ClearAllCardsNotRequired =
      flag("Setting52Card_ClearAllCardsNotRequired", false);
  static inline bool& Setting52Card_RemoveDisabledPowerups =
      flag("Setting52Card_RemoveDisabledPowerups", false);
  static inline bool& Setting52Card_DisablePowerupsFromList =
      flag("Setting52Card_DisablePowerupsFromList", false);
  // By the rule in Settings.h an item's tutorial bit is its id minus 1000, so 1008 belongs to
  // TUTORIAL_MEGA. The list is filled although the flag above is off by default; the two are set
  // separately.
  static inline ValueList& Setting52Card_DisabledPowerupList =
      list("Setting52Card_DisabledPowerupList", "[1008]");  // item ids

  // Deal and draw pile.
  static inline std::int32_t& DrawPileCount = integer("DrawPileCount", 30);
  static inline std::int32_t& MinTableausPerHole = integer("MinTableausPerHole", 1);
  static inline bool& DrawPileAllAtStart = flag("DrawPileAllAtStart", true);  // else spread over the tableaus

  // The helping hand: chances that a draw is made playable.
  static inline bool& MagicDealPickCardFromDrawDeck = flag("MagicDealPickCardFromDrawDeck", true);
  // The position is the number of unplayable draws so far: after none the chance is 0, after two
  // 0.56, after five 1, so a run can't outlast the list. The chance that no help has come after
  // one, two and three such draws is 0.64 * 0.44 * 0.17, or about 5 percent.
  static inline ValueList& MagicDealUnplayableProbs =
      list("MagicDealUnplayableProbs", "[0, 0.36, 0.56, 0.83, 0.99, 1]");  // by unplayable draws in a row
  // Starts at 0.25 instead of 0 and reaches certainty at the fourth entry, two earlier than the
  // list above.
  static inline ValueList& MagicDealGuaranteedPlayableProbs =
      list("MagicDealGuaranteedPlayableProbs", "[0.25, 0.5, 0.8, 1]");  // the same, after a long dry run
  // A lower bound for the chance and not a replacement: an entry of 0.5 would lift 0.36 to 0.5 and
  // leave 0.83 alone. The zeros of the default lift nothing.
  static inline ValueList& MagicDealEndProbs =
      list("MagicDealEndProbs", "[0, 0, 0, 0, 0, 0]");  // at least, by tableau cards left

  // Power-up cards in the draw pile: places (first, last) and chances.
  static inline std::int32_t& IntroPowerupInsertRange = integer("IntroPowerupInsertRange", 15);
  // The three ranges overlap: places 10 to 15 lie in the first and the second, 15 to 20 in the
  // second and the third. Two cards can therefore draw the same place.
  static inline ValueList& PowerupInsertRange1 = list("PowerupInsertRange1", "[2, 15]");
  static inline ValueList& PowerupInsertRange2 = list("PowerupInsertRange2", "[10, 20]");
  // The upper end lies just below DrawPileCount's default of 30. A shorter pile calls for a second
  // look at this range.
  static inline ValueList& PowerupInsertRange3 = list("PowerupInsertRange3", "[15, 29]");
  // A hole whose own chance is 0.4 comes to 0.4, 0.28 and 0.2 for the three slots.
  static inline ValueList& PowerupDropProbs =
      list("PowerupDropProbs", "[1, 0.7, 0.5]");  // factors on a hole's own chance, by slot
  // Unset and empty are different here: without a value the holes keep their own chances, while an
  // empty list is a value and still counts as an override. Test the optional before reading the
  // list.
  static inline std::optional<ValueList>& PowerupDropOverride =
      optionalList("PowerupDropOverride");  // replaces every hole's chances
  // 5 stands for 0.05 on the scale of the other chances, which run from 0 to 1. Divide by 100
  // before comparing or combining them.
  static inline ValueList& Plus5PowerupDropProbs = list("Plus5PowerupDropProbs", "[5]");  // percent

  // Critter cards: chances of the first, second, ... one, for the first, second and later tableaus.
  static inline ValueList& BonusCardProbs = list("BonusCardProbs", "[0.75, 0.85, 1]");
  // The chances fall from card to card, whereas those for the first tableau rise to certainty at
  // the third.
  static inline ValueList& BonusCardProbs2 = list("BonusCardProbs2", "[0.5, 0.25, 0.05]");
  // All zeros: from the third tableau on there are no critter cards unless the server sends other
  // chances.
  static inline ValueList& BonusCardProbs3 = list("BonusCardProbs3", "[0, 0, 0]");
  static inline std::int32_t& WormUnlocksAtHole = integer("WormUnlocksAtHole", 3);
  static inline std::int32_t& SkyballUnlocksAtHole = integer("SkyballUnlocksAtHole", 3);
  static inline std::int32_t& BombUnlocksAtHole = integer("BombUnlocksAtHole", 3);
  static inline std::int32_t& LuckyBounceUnlocksAtHole = integer("LuckyBounceUnlocksAtHole", 55);
  // A number far beyond the other unlock holes, which keeps this card and the next one out of play
  // until a smaller one is set.
  static inline std::int32_t& BirdDropUnlocksAtHole = integer("BirdDropUnlocksAtHole", 9999999);
  static inline std::int32_t& FireBonusUnlocksAtHole = integer("FireBonusUnlocksAtHole", 9999999);
  // Only the proportions matter for weights. The defaults add up to 100 and so read as
  // percentages: one card in 80 of 100 cases, and 0.8 * 1 + 0.18 * 2 + 0.02 * 3 = 1.22 cards on
  // average. If one is changed, the divisor has to be the new sum.
  static inline std::int32_t& LUCKY_STICKY_CHANCE_1 = integer("LUCKY_STICKY_CHANCE_1", 80);  // weights of
  static inline std::int32_t& LUCKY_STICKY_CHANCE_2 = integer("LUCKY_STICKY_CHANCE_2", 18);  // 1, 2 and 3
  static inline std::int32_t& LUCKY_STICKY_CHANCE_3 = integer("LUCKY_STICKY_CHANCE_3", 2);   // sticky cards
  // A fraction from 0 to 1, unlike the weights before it: 0.2 is one case in five.
  static inline double& LUCKY_STICKY_CARD_CHANCE = real("LUCKY_STICKY_CARD_CHANCE", 0.2);
  // The two ends are separate entries and nothing here keeps them in order, so a change to one has
  // to leave the minimum no larger than the maximum.
  static inline std::int32_t& LuckyBounceMin = integer("LuckyBounceMin", 3);
  static inline std::int32_t& LuckyBounceMax = integer("LuckyBounceMax", 6);
  static inline std::int32_t& LuckyRadius = integer("LuckyRadius", 52);
  static inline std::int32_t& SkyballRadius = integer("SkyballRadius", 100);  // sideways
  static inline std::int32_t& WormRadius = integer("WormRadius", 100);        // up and down
  static inline std::int32_t& BombRadius = integer("BombRadius", 300);
  static inline std::int32_t& NumCardsClearedByRampage = integer("NumCardsClearedByRampage", 12);
  static inline std::int32_t& NumCardsClearedByCGW = integer("NumCardsClearedByCGW", 10);
  static inline bool& RandomlyAssignSuit = flag("RandomlyAssignSuit", false);

  // Holes, map, tutorials.
  static inline ValueList& StarScoreMultipliers = list("StarScoreMultipliers", "[1, 2, 5]");
  static inline std::int32_t& UnlockFlawlessAtHole = integer("UnlockFlawlessAtHole", 9);
  static inline std::int32_t& UnlockFireAtHole = integer("UnlockFireAtHole", 9);
  // The same hole as the default of UnlockFlawlessAtHole, but set on its own. Move both together,
  // or the tutorial and the mode it explains come apart.
  static inline std::int32_t& FlawlessTutorialHole = integer("FlawlessTutorialHole", 9);
  // The position decides which hazard is meant, so the order must stay. It isn't the order of the
  // tutorial bits: water comes first here but has bit 17, and sand comes second with bit 16, so 16
  // plus the position gives the wrong bit for these two.
  static inline ValueList& ShowHazardTutorialAtHoles =
      list("ShowHazardTutorialAtHoles", "[40, 41, 42, 114]");  // water, sand, rough, crabgrass
  static inline std::int32_t& StoreUnlockHole = integer("StoreUnlockHole", 7);
  static inline std::int32_t& TutorialIdleTimeoutMillis = integer("TutorialIdleTimeoutMillis", 5000);
  static inline double& AutoOpenHoleSummaryAfter = real("AutoOpenHoleSummaryAfter", 2.2);  // s; 0: never
  static inline std::int32_t& MaxOfflineGamesStored = integer("MaxOfflineGamesStored", 256);
  static inline std::int32_t& MaxGuaranteedPlayable = integer("MaxGuaranteedPlayable", 5);
  static inline std::int32_t& NumPlusCardsPerUse = integer("NumPlusCardsPerUse", 5);
  static inline std::int32_t& MaxNumPlusCardsToShow = integer("MaxNumPlusCardsToShow", 5);
  static inline std::int32_t& MinHoleForUpsellPurchases = integer("MinHoleForUpsellPurchases", 19);
  // An item for those who have at most so many cards left and have failed at least so often in a row.
  static inline ValueList& HoleFailedSuggestedPurchases = list("HoleFailedSuggestedPurchases", R"([
      {"numCards": 1, "itemID": 1009, "fails": 0},
      {"numCards": 3, "itemID": 1001, "fails": 0},
      {"numCards": 11, "itemID": 1008, "fails": 6}])");
  // One more than the default of MaxLivesGenerated. They are two limits, and raising one doesn't
  // move the other.
  static inline std::int32_t& MaxLives = integer("MaxLives", 6);
  static inline std::int32_t& GetMoreLivesDialog = integer("GetMoreLivesDialog", 1);  // layout 0 to 3
  static inline std::string& IntroVideoFilename = text("IntroVideoFilename", "videos/intro.mp4");
  // 1009 - 1000 = 9, which is TUTORIAL_JOKER among the tutorial bits. HoleFailedSuggestedPurchases
  // offers the same item to those with one card left.
  static inline std::int32_t& RatingIncentiveBonusItem = integer("RatingIncentiveBonusItem", 1009);
  static inline std::int32_t& RatingIncentiveBonusQuantity = integer("RatingIncentiveBonusQuantity", 1);
  static inline std::string& RatingNotHavingFunURL = text("RatingNotHavingFunURL");
  static inline std::int32_t& PushNotificationHoleMinimum = integer("PushNotificationHoleMinimum", 37);
  static inline std::int32_t& PushNotificationHoleFreq = integer("PushNotificationHoleFreq", 9);
  static inline std::int32_t& DailyUnlockHole = integer("DailyUnlockHole", 13);
  static inline bool& DailyEnabled = flag("DailyEnabled", true);
  static inline std::int32_t& MaxLeaderboardEntries = integer("MaxLeaderboardEntries", 10);
  static inline std::int32_t& AchievementsUnlockHole = integer("AchievementsUnlockHole", 17);

  // The maker's other game: its picture, its store pages, its free and full editions.
  static inline std::string& KestrinCrossPromoImage =
      text("KestrinCrossPromoImage", "kestrin/playKestrin_sm_en.png");
  // One entry for each kind of device or store, so the caller has to choose by platform. The free
  // and full editions below are split up in the same way.
  static inline std::string& KestrinIpadURLAppStore = text("KestrinIpadURLAppStore");
  static inline std::string& KestrinIphoneURLAppStore = text("KestrinIphoneURLAppStore");
  static inline std::string& KestrinGoogleURLAppStore = text("KestrinGoogleURLAppStore");
  static inline std::string& KestrinAmazonURLAppStore = text("KestrinAmazonURLAppStore");
  static inline std::string& KestrinIpadFreeURL = text("KestrinIpadFreeURL");
  static inline std::string& KestrinIpadFullURL = text("KestrinIpadFullURL");
  static inline std::string& KestrinIphoneFreeURL = text("KestrinIphoneFreeURL");
  static inline std::string& KestrinIphoneFullURL = text("KestrinIphoneFullURL");
  static inline std::string& KestrinGoogleFreeURL = text("KestrinGoogleFreeURL");
  static inline std::string& KestrinGoogleFullURL = text("KestrinGoogleFullURL");
  static inline std::string& KestrinAmazonFreeURL = text("KestrinAmazonFreeURL");
  static inline std::string& KestrinAmazonFullURL = text("KestrinAmazonFullURL");

  // Lives, items, store.
  static inline std::int32_t& MaxLivesGenerated = integer("MaxLivesGenerated", 5);
  static inline bool& SpinEnabled = flag("SpinEnabled", false);
  // One minute. Being unsigned, it can't carry a negative number as a sign for "no limit".
  static inline std::uint32_t& IAPTimeoutMillis = count("IAPTimeoutMillis", 60000);
  static inline bool& UseStoreFullScreenPurchase = flag("UseStoreFullScreenPurchase", true);
  static inline std::int32_t& FullScreenBundleStoreSpecialOfferPosition =
      integer("FullScreenBundleStoreSpecialOfferPosition", 2);
  static inline bool& DebugPowerupStore = flag("DebugPowerupStore", false);
  static inline bool& DebugPowerupStoreNoBundle = flag("DebugPowerupStoreNoBundle", true);
  static inline ValueList& AvailableFreeItemCategories =
      list("AvailableFreeItemCategories", R"(["buff", "mega"])");
  // The same categories as for free items, and "buffpremium" besides.
  static inline ValueList& AvailableTutorialItemCategories =
      list("AvailableTutorialItemCategories", R"(["buff", "buffpremium", "mega"])");
  // The position within skuAddons picks the offer, so each tier needs all three entries in order.
  // The second offer ends in "_b" for tiers 0 to 2 but in "_c" for tier 3.
  static inline ValueList& PowerupStoreTiers =  // product name endings of the three offers
      list("PowerupStoreTiers", R"([
      {"tier": 0, "skuAddons": ["", "_b", "_c"]},
      {"tier": 1, "skuAddons": ["", "_b", "tapjoy"]},
      {"tier": 2, "skuAddons": ["", "_b", "_c"]},
      {"tier": 3, "skuAddons": ["", "_c", "_d"]}])");
  // Whole names and not endings as in PowerupStoreTiers. The tiers run from 0 to 5 here and only
  // from 0 to 3 there, so a tier number that fits this list may have no entry in the other.
  static inline ValueList& SegmentedBundles = list("SegmentedBundles", R"([
      {"tier": 0, "sku": "newplayer"},
      {"tier": 1, "sku": "newplayer2"},
      {"tier": 2, "sku": "newplayer3"},
      {"tier": 3, "sku": "userbundle1"},
      {"tier": 4, "sku": "userbundle2"},
      {"tier": 5, "sku": "userbundle3"}])");

  // Friends.
  static inline std::int32_t& GiftRequestsInGameUseFB =
      integer("GiftRequestsInGameUseFB", 2);  // 0: game server only; 1: falls back to it
  // 24 * 60 * 60 * 1000 = 86400000, one day.
  static inline double& MinTimeBetweenGifts = real("MinTimeBetweenGifts", 86400000);  // ms, to one friend
  static inline std::int32_t& MaxFriends = integer("MaxFriends", 200);
  // The id is put straight behind this text, so the address has to end in its own separator: with
  // id 42 the end reads "42/picture".
  static inline std::string& FacebookPictureURL =
      address("FacebookPictureURL");  // an id and "/picture" follow
  // Facebook's picture address takes a size by name; "large" and "normal" are two of the names it
  // knows, so a number of pixels won't do here.
  static inline std::string& FacebookProfilePicSize = text("FacebookProfilePicSize", "large");
  static inline std::string& FacebookFriendProfilePicSize = text("FacebookFriendProfilePicSize", "normal");
  static inline bool& CacheProfilePic = flag("CacheProfilePic", true);
  static inline bool& PreloadProfilePic = flag("PreloadProfilePic", false);

  // Outside services.
  static inline bool& KontagentEventsEnabled = flag("KontagentEventsEnabled", true);
  static inline bool& LeanPlumEnabled = flag("LeanPlumEnabled", true);
  // Can be changed while the game runs, unlike this service's address, version and application id,
  // which are constants further down.
  static inline std::string& LeanPlumClientKey = text("LeanPlumClientKey");
  static inline bool& ChartboostEnabled = flag("ChartboostEnabled", true);
  static inline bool& TapjoyEnabled = flag("TapjoyEnabled", true);
  static inline std::string& TapjoyEnableOfferwallEvent =
      text("TapjoyEnableOfferwallEvent", "show_lives_offerwall");
  static inline std::string& LivesCurrencyID = text("LivesCurrencyID");
  // Pairs an item id with the currency that pays for it. By the rule in Settings.h the ids belong
  // to the tutorials for mulligan, defuser, shuffle, flipside and bullseye. Look entries up by
  // "id" and not by position, as the ids have gaps.
  static inline ValueList& TapjoyPowerupCurrencyIDs = list("TapjoyPowerupCurrencyIDs", R"([
      {"id": 1002, "currency": ""},
      {"id": 1004, "currency": ""},
      {"id": 1005, "currency": ""},
      {"id": 1007, "currency": ""},
      {"id": 1010, "currency": ""}])");
  static inline std::string& PlayHavenPlacement_FirstLaunch =
      text("PlayHavenPlacement_FirstLaunch", "first_launch");
  static inline std::string& PlayHavenPlacement_Launch = text("PlayHavenPlacement_Launch", "launch");
  static inline std::string& PlayHavenPlacement_BeginHole =  // the hole's id follows
      text("PlayHavenPlacement_BeginHole", "begin_hole");
  static inline std::string& PlayHavenPlacement_CompleteHole =
      text("PlayHavenPlacement_CompleteHole", "complete_hole");
  static inline std::string& PlayHavenPlacement_FailHole = text("PlayHavenPlacement_FailHole", "fail_hole");
  static inline std::string& PlayHavenPlacement_EnterMap = text("PlayHavenPlacement_EnterMap", "enter_map");
  // The words stand the other way round than in the key: the value is "tournament_enter". The
  // service goes by the value, so it can't be derived from the member's name.
  static inline std::string& PlayHavenPlacement_EnterTournament =
      text("PlayHavenPlacement_EnterTournament", "tournament_enter");
  static inline std::string& PlayHavenPlacement_TournamentLeaderboard =
      text("PlayHavenPlacement_TournamentLeaderboard", "tournament_leaderboard");
  static inline std::string& SupportURL = text("SupportURL");
  static inline std::string& LegalURL = text("LegalURL");
  static inline std::string& PrivacyURL = text("PrivacyURL");
  static inline bool& UseZirevaSupport = flag("UseZirevaSupport", true);
  static inline bool& UseZirevaPrivacy = flag("UseZirevaPrivacy", true);
  static inline bool& UseZirevaLegal = flag("UseZirevaLegal", true);
  static inline bool& GooglePlusSupported = flag("GooglePlusSupported", true);
  static inline bool& TwitterSupported = flag("TwitterSupported", false);

  // Constants: what a full streak meter gives, and the ids and keys of outside services.
  static inline const std::string& GREAT_SHOT_NONE = constant("GREAT_SHOT_NONE", "GreatShotNone");
  // The four kinds are told apart by these texts, so compare with the members rather than with
  // literals of your own: a misspelt member doesn't compile, a misspelt literal simply never
  // matches.
  static inline const std::string& GREAT_SHOT_HELPER = constant("GREAT_SHOT_HELPER", "GreatShotHelper");
  static inline const std::string& GREAT_SHOT_PLUS_CARDS =
      constant("GREAT_SHOT_PLUS_CARDS", "GreatShotPlusCards");
  static inline const std::string& GREAT_SHOT_POINTS = constant("GREAT_SHOT_POINTS", "GreatShotPoints");
  static inline const std::string& StandInURL = constant("StandInURL");  // of tools/standin; ends in "/"
  static inline const std::string& RaveServerURL = constant("RaveServerURL");
  static inline const std::string& RaveApplicationID = constant("RaveApplicationID");
  static inline const std::string& GplusClientID = constant("GplusClientID");
  static inline const std::string& TwitterCallbackURL = constant("TwitterCallbackURL");
  static inline const std::string& TwitterKey = constant("TwitterKey");
  static inline const std::string& TwitterSecret = constant("TwitterSecret");
  static inline const std::string& GCMProjectID = constant("GCMProjectID");
  static inline const std::string& LeanPlumURL = constant("LeanPlumURL");
  // A text and not a number, since it has two points. Comparing such texts by order misleads:
  // "1.0.10" sorts before "1.0.6".
  static inline const std::string& LeanPlumVersion = constant("LeanPlumVersion", "1.0.6");
  static inline const std::string& LeanPlumAppID = constant("LeanPlumAppID");
  // One id for each platform or store; the build's own has to be picked by the caller.
  static inline const std::string& KochavaIOsAppID = constant("KochavaIOsAppID");
  static inline const std::string& KochavaAmazonAppID = constant("KochavaAmazonAppID");
  static inline const std::string& KochavaGoogleAppID = constant("KochavaGoogleAppID");
  static inline const std::string& ChartboostAppID = constant("ChartboostAppID");
  static inline const std::string& ChartboostSignature = constant("ChartboostSignature");
  static inline const std::string& TapjoyAppID = constant("TapjoyAppID");
  static inline const std::string& TapjoyAppSecretKey = constant("TapjoyAppSecretKey");
  // Constant, while LivesCurrencyID can be changed by the server. Code that picks one of the three
  // can hold them all only through a const reference or a copy.
  static inline const std::string& LivesQA2CurrencyID = constant("LivesQA2CurrencyID");
  static inline const std::string& LivesSTCurrencyID = constant("LivesSTCurrencyID");
};
