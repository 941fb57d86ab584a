#pragma once

#include <cstdint>
#include <string>

// The leaderboards and achievements of the store that the game came from. A port installs its store's client
// in Platform::gameServices; this base is the service of a device that has none. No call blocks, shows
// anything or is answered.
class GameServices {
 public:
  virtual ~GameServices() = default;

  virtual bool isSupported() const { return false; }
  virtual bool isAuthenticated() const { return false; }
  virtual void authenticate() {}
  virtual void submitAchievement(const std::string& /*name*/, double /*amtComplete*/) {}
  virtual void submitLeaderboardScore(std::int32_t /*score*/, const std::string& /*leaderboard*/) {}
};
