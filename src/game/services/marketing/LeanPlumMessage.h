#pragma once

#include <string>

// Messages of the campaign service. None ever arrives yet.
class LeanPlumMessage {
 public:
  LeanPlumMessage() = delete;
  static int getNumUnreadInboxMessages() { return 0; }
  static void show(const std::string& /*placement*/) {}
};
