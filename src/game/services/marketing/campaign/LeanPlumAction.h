#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/data/Value.h"

class LeanPlumMessage;

// What a button of a campaign message does: it follows a link, into the game or out of it, or shows a further
// message.
class LeanPlumAction {
 public:
  static constexpr std::string_view OPEN_URL = "Open URL";

  // None for what is no object. An action of an unknown kind does nothing.
  static std::shared_ptr<const LeanPlumAction> fromJSON(const Value& json);
  void doAction() const;
  // Into the game; source: who has brought the link. Set by the application.
  static inline std::function<void(const std::string& url, const std::string& source)> followDeepLink;

  std::string url;
  std::shared_ptr<LeanPlumMessage> message;
};
