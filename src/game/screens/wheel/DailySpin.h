#pragma once

#include <vector>

#include "messages/Messages.h"

// The prize wheel. So far it only keeps what the server has put on its two wheels.
class DailySpin {
 public:
  static inline std::vector<messages::Prize> REWARD_SLOT_VALUES, FREE_REWARD_SLOT_VALUES;
  static inline std::vector<int> REWARD_SLOT_ICONS, FREE_REWARD_SLOT_ICONS;
};
