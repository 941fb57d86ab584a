#pragma once

#include <memory>

#include "platform/core/Callback.h"

class VortImage;

// A life is spent: a heart flies from the strip to its place on a panel, and the strip's count drops on the
// way. The player's lives change elsewhere, when the hole starts.
class ConsumeHeartAnimation {
 public:
  ConsumeHeartAnimation() = delete;

  // heart: lies in its place on the panel. paper: its label, if any, which slides off to the right with it;
  // onDone is called when that begins. scale: the heart's at rest.
  static void consumeHeart(const std::shared_ptr<VortImage>& heart, const std::shared_ptr<VortImage>& paper,
                           double scale = 0.56, int numLives = 1, const Callback<>& onDone = nullptr);
};
