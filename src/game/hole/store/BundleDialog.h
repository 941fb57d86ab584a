#pragma once

#include <string>

#include "platform/core/Callback.h"

// The offer of a bundle of items. There is no such dialog yet.
class BundleDialog {
 public:
  BundleDialog() = delete;
  static void show(const std::string& /*sku*/, const std::string& /*trigger*/,
                   const Callback<>& /*onClose*/ = nullptr) {}
  static void introduce() {}  // offers the player's bundle, if it is a new one
};
