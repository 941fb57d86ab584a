#pragma once

#include <string>

#include "platform/core/Callback.h"

// Tells a player who was logged out against his will, says that his progress is safe, and offers the login.
class LostLogin {
 public:
  LostLogin() = delete;

  // Shows at once, while the game starts on the way to the title. `reason`: the server's, if it gave one.
  static void tell(const std::string& reason = "");
  // That way goes on with `next`: at once, or when he has answered.
  static void tellBefore(const Callback<>& next);
  static bool isUntold();
};
