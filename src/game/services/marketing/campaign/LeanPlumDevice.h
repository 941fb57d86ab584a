#pragma once

#include <string>

#include "platform/data/Value.h"

// This device, as the campaign service knows it: by the device library's profile, or by what the platform
// tells where there is none.
class LeanPlumDevice {
 public:
  LeanPlumDevice() = delete;

  static std::string id();  // one that had to be made up is stored, and stays
  static std::string name();
  static ValueMap startParameters();
};
