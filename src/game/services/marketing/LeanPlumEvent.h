#pragma once

#include <memory>
#include <string>
#include <utility>

#include "platform/core/Event.h"

class LeanPlumAction;

// What became of a campaign message; LeanPlum dispatches it. Every "opened" is followed by one "closed".
// "error" stands alone: nothing was shown.
class LeanPlumEvent : public Event {
 public:
  static constexpr const char* MESSAGE_OPENED = "opened";
  static constexpr const char* MESSAGE_CLOSED = "closed";
  static constexpr const char* MESSAGE_ERROR = "error";

  explicit LeanPlumEvent(std::string type, std::string placement = "",
                         std::shared_ptr<const LeanPlumAction> action = nullptr)
      : Event(std::move(type)), placement(std::move(placement)), action(std::move(action)) {}

  // As given to LeanPlumMessage::show. Empty for a message that the inbox or another message has opened.
  std::string placement;
  std::shared_ptr<const LeanPlumAction> action;  // that the player chose, if any
};
