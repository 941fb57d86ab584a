#pragma once

#include "game/core/settings/SettingsTable.h"

// Friends, their pictures and their gifts.
namespace GameSettings {

inline double& TimeBetweenGiftRefresh = SettingsTable::real("TimeBetweenGiftRefresh", 600000);          // ms
inline double& TimeBetweenProgressRefresh = SettingsTable::real("TimeBetweenProgressRefresh", 600000);  // ms

inline std::int32_t& MaxLeaderboardEntries = SettingsTable::integer("MaxLeaderboardEntries", 10);

inline std::int32_t& GiftRequestsInGameUseFB =
    SettingsTable::integer("GiftRequestsInGameUseFB", 2);  // 0: game server only; 1: falls back to it
inline double& MinTimeBetweenGifts =
    SettingsTable::real("MinTimeBetweenGifts", 86400000);  // ms, to one friend
inline std::int32_t& MaxFriends = SettingsTable::integer("MaxFriends", 200);
inline std::string& FacebookPictureURL =
    SettingsTable::address("FacebookPictureURL");  // an id and "/picture" follow
inline std::string& FacebookProfilePicSize = SettingsTable::text("FacebookProfilePicSize", "large");
inline std::string& FacebookFriendProfilePicSize =
    SettingsTable::text("FacebookFriendProfilePicSize", "normal");
inline bool& CacheProfilePic = SettingsTable::flag("CacheProfilePic", true);
inline bool& PreloadProfilePic = SettingsTable::flag("PreloadProfilePic", false);

}  // namespace GameSettings
