#pragma once

#include <string>
#include <utility>

#include "platform/core/Event.h"

// A report of the device library. `type` is its code, `eventType` what it has to say: the kind of a manager
// event, a push token, the JSON text of a push message.
class ZIRevaNativeExtension_Event : public Event {
 public:
  static constexpr const char* MANAGER_EVENT = "MANAGER_EVENT";
  static constexpr const char* PUSH_REGISTER_SUCCESS = "PUSH_REGISTER_SUCCESS";
  static constexpr const char* PUSH_MESSAGE = "PUSH_MESSAGE";

  // The kinds of manager event that the game acts on.
  static constexpr const char* TAVUDID_UPDATED = "TAVUDID_UPDATED";  // the device id is known
  static constexpr const char* MEMORY_WARNING = "MEMORY_WARNING";

  ZIRevaNativeExtension_Event(std::string type, std::string eventType)
      : Event(std::move(type)), eventType(std::move(eventType)) {}

  std::string eventType;
};
