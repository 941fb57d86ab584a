#pragma once

#include <string>

// The offer wall, where players earn lives and items outside the game. Nothing connects it yet.
class TapjoyInterface {
 public:
  TapjoyInterface() = delete;
  static void setUserID(const std::string& /*raveId*/) {}

  static bool shouldShowLivesOfferWall();
  static void showOffers();               // for lives
  static bool isValidItemID(int itemId);  // the wall has a currency for it
  static void showOffersByItemID(int itemId);
};
