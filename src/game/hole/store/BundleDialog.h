#pragma once

#include <string>

#include "platform/core/Callback.h"

// The offer of several power-ups in one purchase. Nothing is for sale yet: it closes at once.
class BundleDialog {
 public:
  static constexpr const char* LOCATION_STORE = "store";

  BundleDialog() = delete;
  static void show(const std::string& /*sku*/, const std::string& /*triggerLocation*/,
                   const Callback<>& onClose = nullptr) {
    onClose();
  }
  static bool isShowing() { return false; }
  static void introduce() {}  // offers the player's bundle, if it is a new one
};
