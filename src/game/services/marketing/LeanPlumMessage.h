#pragma once

#include <string>

// Messages of the campaign service. None ever arrives yet.
class LeanPlumMessage {
 public:
  LeanPlumMessage() = delete;
  static int getNumUnreadInboxMessages() { return 0; }
  static bool hasMessageForPlacement(const std::string& /*placement*/) { return false; }
  static void show(const std::string& /*placement*/) {}
};
