#pragma once

#include "platform/core/Callback.h"

// Finds out who plays, before the player's store is opened.
class SocialStart {
 public:
  SocialStart() = delete;

  // Starts the social service and checks its stored login. A device without it reads the maker account.
  static void run(const Callback<>& onDone);
  // Once the online check has answered, too: a login that the service refused while the network is up gives
  // way to a guest, and the answer is true. One whose check had no answer stays.
  static void dropRefusedLogin(const Callback<bool>& onDone);
};
