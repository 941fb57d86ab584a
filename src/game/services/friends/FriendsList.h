#pragma once

#include <memory>

#include "game/services/friends/FriendData.h"
#include "net/social/RaveUser.h"

// The registry of the player's friends. It registers none yet.
class FriendsList {
 public:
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
  static void refreshFriendProgress() {}

 private:
  static inline bool _initted = false;
  static inline std::shared_ptr<FriendData> _self = std::make_shared<FriendData>();
};
