#pragma once

#include <memory>

#include "renderer/elements/VortElementContainer.h"

// The world map. There is none yet.
class MapSign : public VortElementContainer {
 public:
  static std::shared_ptr<MapSign>& instance() {
    static std::shared_ptr<MapSign> sign;
    return sign;
  }
  static bool summaryShowing() { return false; }
  static void show() {}
  static void update(bool /*resetPlayer*/ = false) {}
  bool isPlayerVisible() const { return true; }
  void centerMapToPlayer() {}
  void setPlayerAtHole(int /*holeId*/) {}
};
