#pragma once

#include "framework/easing/GenericEaser.h"

// Tosses an object, turning, up or down to a height and takes it away there.
class TossUp {
 public:
  TossUp() = delete;

  static constexpr double TURN_DEGREES = 540;

  static GenericEaser::Ptr tossUp(const std::shared_ptr<SceneNode>& object, double time, double destinationY,
                                  const Callback<>& onComplete = nullptr);
};
