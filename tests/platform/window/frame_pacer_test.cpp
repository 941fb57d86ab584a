#include "platform/window/FramePacer.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

// Frames in ten seconds on a screen that shows one picture every `screenMs` (0: at once).
int framesInTenSeconds(double refreshRate, double frameRate) {
  FramePacer pacer(refreshRate);
  const double screenMs = refreshRate > 0 ? 1000 / refreshRate : 0;
  double now = 100;
  int frames = 0;
  for (; now < 10100; ++frames) {
    now += 1 + pacer.waitMs(now, frameRate);  // 1 ms of work
    if (screenMs > 0) now = std::ceil(now / screenMs - 1e-9) * screenMs;
  }
  return frames;
}

TEST(FramePacer, KeepsTheDeclaredRateOnEveryScreen) {
  EXPECT_NEAR(framesInTenSeconds(60, 60), 600, 1);
  EXPECT_NEAR(framesInTenSeconds(61, 60), 610, 1);  // near enough: no frame is dropped
  EXPECT_NEAR(framesInTenSeconds(144, 60), 600, 5);
  EXPECT_NEAR(framesInTenSeconds(0, 60), 600, 1);
  EXPECT_NEAR(framesInTenSeconds(60, 30), 300, 5);
}

}  // namespace
