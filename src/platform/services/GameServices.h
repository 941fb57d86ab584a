#pragma once

#include <cstdint>
#include <string>

// The device's leaderboards. Never blocks, shows nothing, answers nothing; absent on this device.
class GameServices {
 public:
  virtual ~GameServices() = default;
  virtual void submitScore(std::int32_t /*score*/, const std::string& /*leaderboard*/) {}
};
