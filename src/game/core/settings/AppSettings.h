/*
 * Binds names to entries of the settings table, giving for most of them the value that holds until
 * a source sets another. They are references into the table, not copies, so what applyVars() or
 * configure() assigns is seen at the next read. Code that needs a lasting value has to copy it.
 */
#pragma once

#include "game/core/settings/SettingsTable.h"

// Start-up, servers, language, and devices that need something special.
namespace GameSettings {

inline std::string& ServerURL = SettingsTable::address("ServerURL");  // ends in "/client_post"
inline std::string& ServerRootURL = SettingsTable::address("ServerRootURL");
// Paths are appended without a separator, as in AssetsURL + "tavid/index.html", so the slash at
// the end is required.
inline std::string& AssetsURL = SettingsTable::address("AssetsURL");  // ends in "/"
// While this is empty, OnlineCheckURL() uses "netcheck" below AssetsURL.
inline std::string& _onlineCheckURL = SettingsTable::address("_onlineCheckURL");
// "en_US" here and "en-US" in DefaultLocale differ as texts, so a plain comparison of the two
// fails.
inline std::string& Locale = SettingsTable::text("Locale", "en_US");  // the device's
inline std::string& DefaultLocale = SettingsTable::text("DefaultLocale", "en-US");
inline std::string& LocaleOverride = SettingsTable::text("LocaleOverride");
inline bool& ShowIntroVideo = SettingsTable::flag("ShowIntroVideo", false);
inline bool& DebugConsoleEnabled = SettingsTable::flag("DebugConsoleEnabled", false);
inline std::uint32_t& MinimumStorageRequired = SettingsTable::count("MinimumStorageRequired", 50000);  // KB
inline std::int32_t& ReloadDataAfter = SettingsTable::integer("ReloadDataAfter", 300);  // s in the background
inline std::int32_t& DefaultBackground = SettingsTable::integer("DefaultBackground", 0);  // 0: current course
// With 18 holes to a course, 19 is the first hole of the second.
inline std::uint32_t& GuestLoginHoleThreshold = SettingsTable::count("GuestLoginHoleThreshold", 19);
inline std::uint32_t& ShowLoginLevelThreshold = SettingsTable::count("ShowLoginLevelThreshold", 3);
inline std::string& StringsFile = SettingsTable::text("StringsFile", "strings.json");
inline std::string& HoleDataFile = SettingsTable::text("HoleDataFile", "hole_layouts.json");
inline std::string& UpdateGoogleURL = SettingsTable::text("UpdateGoogleURL");
inline std::uint32_t& WaitForDownloadHoleThreshold = SettingsTable::count("WaitForDownloadHoleThreshold", 18);
inline std::int32_t& DefaultCardback = SettingsTable::integer("DefaultCardback", 4);

// Device models that need something special.
inline ValueList& ReverseOrientationDevices = SettingsTable::list("ReverseOrientationDevices", "[]");
// The default is JSON text; the raw string spares escaping its quotes.
inline ValueList& AmazonReverseOrientationExclusionList = SettingsTable::list(
    "AmazonReverseOrientationExclusionList", R"(["Amazon KFOT", "Amazon Kindle Fire", "Amazon SD4930UR"])");
inline ValueList& LowFrameRateDevices = SettingsTable::list("LowFrameRateDevices", R"(["Amazon KFTT"])");
inline ValueList& VideoSkipDevices = SettingsTable::list("VideoSkipDevices", R"(["samsung GT-P5210"])");

inline std::int32_t& MaxOfflineGamesStored = SettingsTable::integer("MaxOfflineGamesStored", 256);

inline std::string& IntroVideoFilename = SettingsTable::text("IntroVideoFilename", "videos/intro.mp4");

// Const, so game code can only read it; configure() is the way to set it.
inline const std::string& StandInURL =
    SettingsTable::constant("StandInURL");  // of tools/standin; ends in "/"

}  // namespace GameSettings
