/*
 * Gathers what the game needs to reach outside services: switches, page addresses, placement
 * names, ids and keys. The entries in the first part are plain references into SettingsTable, so
 * code may change them while the game runs; those in the last part are const references, which the
 * code that includes them can read but not assign. An entry is looked up by the same name as its
 * variable, so renaming one means changing both.
 */
#pragma once

#include "game/core/settings/SettingsTable.h"

// Outside services: their switches, addresses, ids and keys.
namespace GameSettings {

inline std::string& FacebookAppID = SettingsTable::text("FacebookAppID");
// LocalStorage::updateUser subtracts this and the session count from zero when a device has no
// prompt recorded, which puts the last prompt far enough back for one to show at once.
inline std::int32_t& PushNotificationSessionThreshold =
    SettingsTable::integer("PushNotificationSessionThreshold", 12);  // play sessions between two prompts

// Separate from KontagentEventsEnabled below, which is on by default; switching one leaves the
// other as it is.
inline bool& KontagentBetaEventsEnabled = SettingsTable::flag("KontagentBetaEventsEnabled", false);

inline std::string& RatingNotHavingFunURL = SettingsTable::text("RatingNotHavingFunURL");
// Given as a hole, as is the next entry, whereas PushNotificationSessionThreshold above counts
// play sessions.
inline std::int32_t& PushNotificationHoleMinimum = SettingsTable::integer("PushNotificationHoleMinimum", 37);
inline std::int32_t& PushNotificationHoleFreq = SettingsTable::integer("PushNotificationHoleFreq", 9);

// The maker's other game: its picture, its store pages, its free and full editions.
inline std::string& KestrinCrossPromoImage =
    SettingsTable::text("KestrinCrossPromoImage", "kestrin/playKestrin_sm_en.png");
// One store page for each of iPad, iPhone, Google and Amazon. The eight entries after these split
// the same four into a free and a full edition, so a further platform would take three entries.
inline std::string& KestrinIpadURLAppStore = SettingsTable::text("KestrinIpadURLAppStore");
inline std::string& KestrinIphoneURLAppStore = SettingsTable::text("KestrinIphoneURLAppStore");
inline std::string& KestrinGoogleURLAppStore = SettingsTable::text("KestrinGoogleURLAppStore");
inline std::string& KestrinAmazonURLAppStore = SettingsTable::text("KestrinAmazonURLAppStore");
inline std::string& KestrinIpadFreeURL = SettingsTable::text("KestrinIpadFreeURL");
inline std::string& KestrinIpadFullURL = SettingsTable::text("KestrinIpadFullURL");
inline std::string& KestrinIphoneFreeURL = SettingsTable::text("KestrinIphoneFreeURL");
inline std::string& KestrinIphoneFullURL = SettingsTable::text("KestrinIphoneFullURL");
inline std::string& KestrinGoogleFreeURL = SettingsTable::text("KestrinGoogleFreeURL");
inline std::string& KestrinGoogleFullURL = SettingsTable::text("KestrinGoogleFullURL");
inline std::string& KestrinAmazonFreeURL = SettingsTable::text("KestrinAmazonFreeURL");
inline std::string& KestrinAmazonFullURL = SettingsTable::text("KestrinAmazonFullURL");

inline bool& KontagentEventsEnabled = SettingsTable::flag("KontagentEventsEnabled", true);
inline bool& LeanPlumEnabled = SettingsTable::flag("LeanPlumEnabled", true);
// The client key can be changed, while the app id that goes with it is a constant further down.
inline std::string& LeanPlumClientKey = SettingsTable::text("LeanPlumClientKey");
inline bool& ChartboostEnabled = SettingsTable::flag("ChartboostEnabled", true);
inline bool& TapjoyEnabled = SettingsTable::flag("TapjoyEnabled", true);
// The sense is reversed: true turns the check off, and false is needed to have it.
inline bool& TapjoyDisableAdvertisingIdCheck = SettingsTable::flag("TapjoyDisableAdvertisingIdCheck", true);
// Holds the name of an event and is not a switch, although its own name begins like one.
inline std::string& TapjoyEnableOfferwallEvent =
    SettingsTable::text("TapjoyEnableOfferwallEvent", "show_lives_offerwall");
inline std::string& LivesCurrencyID = SettingsTable::text("LivesCurrencyID");
// A JSON array in a raw string, which spares escaping the quotes. The entries pair an id with a
// currency, and the ids have gaps (1002, 1004, 1005, 1007, 1010), so find an entry by its id and
// not by counting up from the first.
inline ValueList& TapjoyPowerupCurrencyIDs = SettingsTable::list("TapjoyPowerupCurrencyIDs", R"([
    {"id": 1002, "currency": ""},
    {"id": 1004, "currency": ""},
    {"id": 1005, "currency": ""},
    {"id": 1007, "currency": ""},
    {"id": 1010, "currency": ""}])");
// PlayHaven knows its placements by these strings, so a changed value must match a placement set
// up there. The first launch has a name of its own, apart from the launch entry that follows.
inline std::string& PlayHavenPlacement_FirstLaunch =
    SettingsTable::text("PlayHavenPlacement_FirstLaunch", "first_launch");
inline std::string& PlayHavenPlacement_Launch = SettingsTable::text("PlayHavenPlacement_Launch", "launch");
inline std::string& PlayHavenPlacement_BeginHole =  // the hole's id follows
    SettingsTable::text("PlayHavenPlacement_BeginHole", "begin_hole");
inline std::string& PlayHavenPlacement_CompleteHole =
    SettingsTable::text("PlayHavenPlacement_CompleteHole", "complete_hole");
inline std::string& PlayHavenPlacement_FailHole =
    SettingsTable::text("PlayHavenPlacement_FailHole", "fail_hole");
inline std::string& PlayHavenPlacement_EnterMap =
    SettingsTable::text("PlayHavenPlacement_EnterMap", "enter_map");
// The value puts the words the other way round from enter_map, so it cannot be worked out from the
// variable's name.
inline std::string& PlayHavenPlacement_EnterTournament =
    SettingsTable::text("PlayHavenPlacement_EnterTournament", "tournament_enter");
inline std::string& PlayHavenPlacement_TournamentLeaderboard =
    SettingsTable::text("PlayHavenPlacement_TournamentLeaderboard", "tournament_leaderboard");
inline std::string& SupportURL = SettingsTable::text("SupportURL");
inline std::string& LegalURL = SettingsTable::text("LegalURL");
inline std::string& PrivacyURL = SettingsTable::text("PrivacyURL");
// Support, privacy and legal pages have a switch each, beside the three addresses above, so one
// can be changed without the other two.
inline bool& UseZirevaSupport = SettingsTable::flag("UseZirevaSupport", true);
inline bool& UseZirevaPrivacy = SettingsTable::flag("UseZirevaPrivacy", true);
inline bool& UseZirevaLegal = SettingsTable::flag("UseZirevaLegal", true);
inline bool& GooglePlusSupported = SettingsTable::flag("GooglePlusSupported", true);
inline bool& TwitterSupported = SettingsTable::flag("TwitterSupported", false);

// Constants: what a full streak meter gives, and the ids and keys of outside services.
inline const std::string& RaveServerURL = SettingsTable::constant("RaveServerURL");
inline const std::string& RaveApplicationID = SettingsTable::constant("RaveApplicationID");
inline const std::string& GplusClientID = SettingsTable::constant("GplusClientID");
// These three stay defined whatever TwitterSupported says, and that switch is off by default.
inline const std::string& TwitterCallbackURL = SettingsTable::constant("TwitterCallbackURL");
inline const std::string& TwitterKey = SettingsTable::constant("TwitterKey");
inline const std::string& TwitterSecret = SettingsTable::constant("TwitterSecret");
inline const std::string& GCMProjectID = SettingsTable::constant("GCMProjectID");
inline const std::string& LeanPlumURL = SettingsTable::constant("LeanPlumURL");
// Kept as text, since a version with two dots is not a number.
inline const std::string& LeanPlumVersion = SettingsTable::constant("LeanPlumVersion", "1.0.6");
inline const std::string& LeanPlumAppID = SettingsTable::constant("LeanPlumAppID");
// One id for each of the three platforms, iOS, Amazon and Google; iPad and iPhone have no separate
// entries here, unlike in the store pages above.
inline const std::string& KochavaIOsAppID = SettingsTable::constant("KochavaIOsAppID");
inline const std::string& KochavaAmazonAppID = SettingsTable::constant("KochavaAmazonAppID");
inline const std::string& KochavaGoogleAppID = SettingsTable::constant("KochavaGoogleAppID");
inline const std::string& ChartboostAppID = SettingsTable::constant("ChartboostAppID");
inline const std::string& ChartboostSignature = SettingsTable::constant("ChartboostSignature");
inline const std::string& TapjoyAppID = SettingsTable::constant("TapjoyAppID");
inline const std::string& TapjoyAppSecretKey = SettingsTable::constant("TapjoyAppSecretKey");
// This id and the next stand beside LivesCurrencyID above, which can be changed at run time, while
// these two cannot.
inline const std::string& LivesQA2CurrencyID = SettingsTable::constant("LivesQA2CurrencyID");
inline const std::string& LivesSTCurrencyID = SettingsTable::constant("LivesSTCurrencyID");

}  // namespace GameSettings
