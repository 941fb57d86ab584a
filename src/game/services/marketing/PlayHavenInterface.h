#pragma once

#include <string>

#include "platform/core/Callback.h"

// Interstitials by placement. There are none yet: every request is answered at once, nothing was shown.
class PlayHavenInterface {
 public:
  PlayHavenInterface() = delete;
  static void init() {}
  static void requestContent(const std::string& /*placement*/, const Callback<bool>& onShown = nullptr) {
    onShown(false);
  }
  static void showFirstLaunchInterstitial() { requestContent("launch"); }
};
