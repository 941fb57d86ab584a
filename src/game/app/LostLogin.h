#pragma once

#include <string>

#include "platform/core/Callback.h"

// Tells a player who was logged out against his will, says that his progress is safe, and offers the login.
class LostLogin {
 public:
  LostLogin() = delete;

  // The server no longer takes the account that is logged in. A hole in play is played to its end, and its
  // result seen; then the login ends, and the player is told. `reason`: the server's, if it gave one.
  static void end(const std::string& reason);

  // Shows at once, while the game starts on the way to the title.
  static void tell(const std::string& reason = "");
  // That way goes on with `next`: at once, or when he has answered.
  static void tellBefore(const Callback<>& next);
  static bool isUntold();
};
