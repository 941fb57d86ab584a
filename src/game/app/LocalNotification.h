#pragma once

#include <string>

// The one reminder of the game: all lives are back. It is set when the game goes to the background without a
// life.
class LocalNotification {
 public:
  LocalNotification() = delete;

  static constexpr const char* LIVES_FILL = "LIVES_FILL";

  static void setLivesFillNotification();
  static void cancelLivesFillNotification();
  static void setNotification(const std::string& code, const std::string& title, const std::string& body,
                              double whenMs);  // wall clock
};
