#pragma once

#include <string>

#include "platform/core/Callback.h"

// The one place where the game asks who plays, and where that changes. The player is an account of the social
// service, a guest of it, the maker account (on devices without the social extension), or nobody. A login or
// logout switches store, inventory, friends, settings, map and server session over to the new player.
class LoginHelper {
 public:
  LoginHelper() = delete;

  static bool isLoggedIn();  // with an account of either kind; a guest is not
  static bool isLoggedInWithRave();
  static bool isLoggedInWithTAVID();
  // A guest that the social service knows. The made-up profile of a device without one is nobody.
  static bool isRaveGuest();
  // The player has come far enough to be invited, and the device has a way to log in.
  static bool shouldShowLogin();

  static bool isFacebookConnected();
  static bool isGplusConnected();
  static bool isTwitterConnected();

  static std::string getLoginName();   // "You" without an account
  static std::string getPictureURL();  // empty: none
  // Names the store of the account that is logged in; empty while none is.
  static std::string getAccountID();
  static std::string getSocialID();  // at the social service, a guest's too; empty without a profile there

  // Logins. onDone: the login itself is over; onUpdateComplete: so is the reload that follows. Each is called
  // once, however the login ends, and holds its object weakly. A social account only connects the provider.
  static void startFacebookLogin(const Callback<>& onDone = {}, const Callback<>& onUpdateComplete = {});
  static void startGoogleLogin(const Callback<>& onDone = {}, const Callback<>& onUpdateComplete = {});
  static void startGenericLogin(const Callback<>& onDone = {}, const Callback<>& onUpdateComplete = {});

  // The service's account scene, where the player may log out; a login for who has no account.
  static void showAccountSettings(const Callback<>& onDone = {});
  static void logout(const Callback<>& onDone = {});

  // The switch itself, once the identity has changed.
  static void onLogin(const Callback<>& onUpdateComplete = {});
  static void onLogout();
};
