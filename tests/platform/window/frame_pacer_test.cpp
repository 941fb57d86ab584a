/*
 * Simulates ten seconds of a frame loop with made-up times, and checks how many game steps and
 * pictures the pacer allows. Each round waits, takes the steps due, works, then stands still until
 * the screen's beat.
 */
#include "platform/window/FramePacer.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

struct Paced {
  int steps = 0, pictures = 0;
};

// Ten seconds on a screen whose swap waits for its beat (0: it doesn't wait).
Paced tenSeconds(double refreshRate, double workMs, double frameRate = 60) {
  FramePacer pacer;
  const double beatMs = refreshRate > 0 ? 1000 / refreshRate : 0;
  Paced paced;
  for (double now = 1000; now < 11000; ++paced.pictures) {
    // Whole milliseconds, rounded down, so a wait may end early.
    now += std::floor(pacer.waitMs(now, frameRate));
    paced.steps += pacer.takeSteps(now, frameRate);
    now += workMs;
    // Up to the next beat, plus 0, 0.4 or 0.8 ms of jitter in turn.
    if (beatMs > 0) now = std::ceil(now / beatMs) * beatMs + paced.pictures % 3 * 0.4;
  }
  return paced;
}

TEST(FramePacer, GameTimeKeepsToTheWallClock) {
  for (const double refreshRate : {0.0, 30.0, 50.0, 59.9, 60.0, 61.0, 144.0}) {
    for (const double workMs : {1.0, 20.0, 55.0}) {
      EXPECT_NEAR(tenSeconds(refreshRate, workMs).steps, 600, 6) << refreshRate << " Hz, " << workMs << " ms";
    }
  }
  EXPECT_NEAR(tenSeconds(60, 1, 30).steps, 300, 3);
  EXPECT_NEAR(tenSeconds(0, 125).steps, 600, 12);  // eight pictures a second
}

TEST(FramePacer, AScreenOfTheDeclaredRateGetsOneStepAPicture) {
  const Paced paced = tenSeconds(60, 5);
  EXPECT_EQ(paced.steps, paced.pictures);
  // 20 ms of work misses every other beat of 16.7 ms.
  EXPECT_NEAR(tenSeconds(60, 20).pictures, 300, 2);  // too slow for that: thirty pictures a second
}

TEST(FramePacer, ALongHitchIsNotMadeUpFor) {
  FramePacer pacer;
  pacer.takeSteps(1000, 60);
  pacer.takeSteps(1017, 60);
  // Eight seconds lost give one step, and afterwards the pacer waits again as usual.
  EXPECT_EQ(pacer.takeSteps(9000, 60), 1);
  EXPECT_GT(pacer.waitMs(9001, 60), 0);
}

}  // namespace
