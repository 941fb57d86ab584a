#pragma once

#include <memory>

#include "platform/core/Callback.h"
#include "platform/core/Geometry.h"

class VortTexture;

// A life comes back: a heart pops up on a panel and flies to the strip's count of lives.
class ReturnHeartAnimation {
 public:
  ReturnHeartAnimation() = delete;

  // The heart's picture has its origin in the middle. start: in units of the GPU stage.
  static void giveHeart(const std::shared_ptr<VortTexture>& heart, Point start, double scale,
                        const Callback<>& onArrival);
};
