#pragma once

#include <string>

#include "platform/core/Callback.h"

// The one door to interstitials. A placement shows the campaign's message for it, or else what the device
// library has for it; mostly nothing. One request at a time, and the game is paused while something shows.
//
//   PlayHavenInterface::requestContent(GameSettings::PlayHavenPlacement_EnterMap);
class PlayHavenInterface {
 public:
  using DismissHandler = Callback<bool>;  // true: something was on the screen, and has gone
  // Whether he has bought what it offered, and whether it was dismissed; (false, false): nothing was shown.
  using PurchaseHandler = Callback<bool, bool>;

  PlayHavenInterface() = delete;

  static void init();

  // Each handler is called once at most, the purchase's first, and its object is held weakly. While a request
  // is open, the next is answered at once with (false, true) and false. Content that closes for a purchase
  // leaves onPurchaseComplete waiting for that purchase.
  static void requestContent(const std::string& placement, const DismissHandler& onDismissComplete = nullptr,
                             const PurchaseHandler& onPurchaseComplete = nullptr);
  static void showFirstLaunchInterstitial();  // the first launch of a day has a placement of its own
  static void preloadContent(const std::string& placement);
  static bool isBusy();

  // The device library's reports.
  static void onContentDisplayed();
  static void onContentDismissed(const std::string& jsonString);
  static void onContentFailed(const std::string& jsonString);
  static void onPurchaseRequested(const std::string& jsonString);
};
