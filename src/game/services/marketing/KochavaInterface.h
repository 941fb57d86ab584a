#pragma once

#include <string>
#include <utility>
#include <vector>

// The service that tells where players come from. Without its client on the device every call does nothing.
class KochavaInterface {
 public:
  using Identities = std::vector<std::pair<std::string, std::string>>;

  KochavaInterface() = delete;

  static void init();
  static bool isSupported() { return IsSupported; }
  static void linkIdentity(const Identities& identities);
  static void trackEvent(const std::string& eventName, const std::string& data = "");
  static void trackSpacialEvent(const std::string& eventName, double x = 0, double y = 0, double z = 0);

 private:
  static inline bool IsSupported = false;
};
