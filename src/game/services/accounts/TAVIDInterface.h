#pragma once

#include <string>

#include "platform/core/Callback.h"

// The maker's own account, for devices without the social extension. The player signs in on the maker's web
// page; the account is then kept in the encrypted store.
class TAVIDInterface {
 public:
  TAVIDInterface() = delete;

  // Empty: none. The token goes into the encrypted store and the sign-in message, and nowhere else.
  static inline std::string UserName, Email, AccessToken;

  static void init();  // reads the stored account
  static bool isAuthed() { return !AccessToken.empty(); }
  static void clear();  // forgets the account, also in the store

  // Shows the sign-in page; false while it shows already. onDone is told once whether the player signed in.
  // Its Cancel button forgets the stored account.
  static bool startTAVIDLoginWebview(const Callback<bool>& onDone);
  static bool isPageShown();
  static void close();
};
