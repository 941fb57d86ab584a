#pragma once

#include <string>

#include "platform/data/Value.h"

// The maker's device library. It is not connected yet.
class ZIREvaInterface {
 public:
  ZIREvaInterface() = delete;
  static inline bool LowMemory = false;
  static bool isSupported() { return false; }
  static void suspend() {}
  static void resume() {}
  static void showLegal() {}
  static void showSupport() {}
  static void showPrivacy() {}
  static void rateApp() {}
  static bool launchExternalApp(const std::string& /*packageOrScheme*/) { return false; }
  static void handlePush(const std::string& /*payload*/) {}
  static void registerPushToken() {}
  static ValueMap getDeviceProfile() { return {}; }
};
