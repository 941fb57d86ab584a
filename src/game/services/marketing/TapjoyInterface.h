#pragma once

#include <string>

#include "platform/core/Callback.h"

// The offer wall, where players earn lives and items outside the game; the game server credits them. There is
// one when it is switched on, the configuration names its application, and its client has connected.
class TapjoyInterface {
 public:
  TapjoyInterface() = delete;

  static void init();       // once the social service has answered
  static void setUserID();  // after a login or logout

  static bool shouldShowLivesOfferWall();  // there is a wall; without one the calls below do nothing
  static void showOffers(const std::string& currency = "");  // none: for lives
  static bool isValidItemID(int itemId);                     // the wall has a currency for it
  static void showOffersByItemID(int itemId);

  // The wall pays into an account on the server, and a guest gets one for it. Nothing shows if the player has
  // gone on to something else by then.
  static void signInFirst(const Callback<>& show);

  static void sendEvent(const std::string& eventName);
  static void showDisplayAd();  // a banner at the top of the screen
};
