#pragma once

#include "platform/core/Event.h"
#include "platform/data/Value.h"

// Tells that an item's count changed ("ItemsUpdated": `ID`, `Quantity`) or that a prize was claimed
// ("RewardClaimed": `ID`, `Reason`).
class PlayerItemsEvent : public Event {
 public:
  static constexpr const char* ItemUpdateEvent = "ItemsUpdated";
  static constexpr const char* RewardClaimedEvent = "RewardClaimed";

  explicit PlayerItemsEvent(std::string type, ValueMap data = {})
      : Event(std::move(type)), Data(std::move(data)) {}

  ValueMap Data;
};
