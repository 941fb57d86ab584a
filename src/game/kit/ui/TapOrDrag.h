#pragma once

#include <cmath>
#include <optional>
#include <utility>

#include "framework/AppBase.h"
#include "platform/display/Input.h"

// Tells a tap on a piece of a scrolling row from a drag that begins there.
class TapOrDrag {
 public:
  void press(const PointerEvent& event) { _pressedAt = Point{event.stageX, event.stageY}; }

  // Once for every press. dragFromUnits: a finger that has moved as far is dragging.
  bool isTap(const PointerEvent& release, double dragFromUnits) {
    const auto start = std::exchange(_pressedAt, std::nullopt);
    return start && std::hypot(release.stageX - start->x, release.stageY - start->y) <
                        dragFromUnits * AppBase::PixelsPerUnit;
  }

 private:
  std::optional<Point> _pressedAt;  // px
};
