#pragma once

#include "framework/Gate.h"

// The spinner over everything while the player has to wait. It turns as long as anybody holds it; how it
// looks is up to the first.
//
//   _spinner = RefreshingData::show();   // until released, or until _spinner goes
class RefreshingData {
 public:
  RefreshingData() = delete;
  [[nodiscard]] static Gate::Hold show(bool dimmer = true, double offsetX = 0);
  static bool isShown();
};
