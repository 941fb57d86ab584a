#pragma once

#include <string>

// Something that the device's shop sells. No shop is connected yet.
class InAppProduct {
 public:
  std::string localizedPrice;
};
