#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/services/friends/FriendData.h"
#include "messages/Messages.h"
#include "net/social/RaveUser.h"

// The registry of the player's friends. It registers none yet.
class FriendsList {
 public:
  using Friends = std::vector<std::shared_ptr<FriendData>>;

  FriendsList() = delete;

  static void init() {}
  static void initFriends(const RaveUsers& /*friends*/) { _initted = true; }
  static bool isInitted() { return _initted; }
  static void clearFriends() {
    _initted = false;
    _self = std::make_shared<FriendData>();
  }
  static std::shared_ptr<FriendData> getSelfData() { return _self; }
  static std::shared_ptr<FriendData> getFriendByRaveID(const std::string& /*id*/) { return nullptr; }
  static int getNumFriends() { return 0; }
  // With the game data: each friend's results, and the player's own from PlayerItems; then saved.
  static void setProgress(const std::vector<messages::PlayerProgress>& /*ofFriends*/) {}
  static void refreshFriendProgress() {}

  // Where the friends are, and how they have done.
  static inline std::optional<double> TimeLastProgressUpdate;  // wall clock, ms
  static Friends getFriendsByHole(int /*holeId*/) { return {}; }
  static Friends getFriendsByCourse(int /*courseId*/) { return {}; }
  static Friends getFriendsByScore(int /*holeId*/) { return {}; }
  static std::shared_ptr<FriendData> getFriendWithHighScore(int /*holeId*/) { return nullptr; }

 private:
  static inline bool _initted = false;
  static inline std::shared_ptr<FriendData> _self = std::make_shared<FriendData>();
};
