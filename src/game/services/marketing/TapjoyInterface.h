#pragma once

#include <string>

// The offer wall. It is not connected yet.
class TapjoyInterface {
 public:
  TapjoyInterface() = delete;
  static void setUserID(const std::string& /*raveId*/) {}
};
