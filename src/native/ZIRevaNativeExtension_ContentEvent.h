#pragma once

#include <string>
#include <utility>

#include "platform/core/Event.h"

// What has become of an interstitial that the device library was asked for.
class ZIRevaNativeExtension_ContentEvent : public Event {
 public:
  static constexpr const char* CONTENT_EVENT = "CONTENT_EVENT";

  static constexpr const char* CONTENT_OPENED = "CONTENT_OPENED";
  static constexpr const char* CONTENT_CLOSED = "CONTENT_CLOSED";
  static constexpr const char* CONTENT_ERROR = "CONTENT_ERROR";
  static constexpr const char* CONTENT_START_PURCHASE = "CONTENT_START_PURCHASE";

  ZIRevaNativeExtension_ContentEvent(std::string eventType, std::string jsonString)
      : Event(CONTENT_EVENT), eventType(std::move(eventType)), jsonString(std::move(jsonString)) {}

  std::string eventType;   // one of the kinds above, or one that the game passes over
  std::string jsonString;  // the particulars, unchecked
};
