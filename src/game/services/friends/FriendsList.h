#pragma once

#include <memory>

#include "game/services/friends/FriendData.h"

// The player's friends. There are none yet, and no entry of the player's own.
class FriendsList {
 public:
  FriendsList() = delete;
  static std::shared_ptr<FriendData> getSelfData() { return nullptr; }
};
