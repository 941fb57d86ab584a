#pragma once

#include "platform/core/Callback.h"

// Who the player is, and the ways to log in. Nobody can yet.
class LoginHelper {
 public:
  LoginHelper() = delete;
  static bool isLoggedIn() { return false; }
  static bool isLoggedInWithRave() { return false; }
  static void startGenericLogin(const Callback<>& onDone = nullptr) { onDone(); }
  static void startFacebookLogin(const Callback<>& onDone = nullptr) { onDone(); }
};
