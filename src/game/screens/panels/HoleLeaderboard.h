#pragma once

#include <memory>

#include "game/services/friends/FriendsList.h"
#include "renderer/elements/VortElementContainer.h"

class HoleDescriptor;

// The friends' scores on a hole, below its panel. Nobody has friends yet, and it shows nothing.
class HoleLeaderboard : public VortElementContainer {
 public:
  HoleLeaderboard(const std::shared_ptr<HoleDescriptor>& /*hole*/, const FriendsList::Friends& /*friends*/) {}
  void show() {}
  void close() {}
  void cleanup() {}
};
