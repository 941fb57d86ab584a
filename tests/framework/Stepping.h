#pragma once

#include <memory>

#include "framework/TimeMan.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"

// The frame clock on a clock that tests move by hand.
struct Stepping {
  explicit Stepping(int framesPerSecond = 60) {
    Platform::the().clock = clock;
    display.frameRate = framesPerSecond;
    TimeMan::init(display);
  }
  ~Stepping() { TimeMan::init(display); }  // nothing of a test outlives it

  void frame(double ms = 1000.0 / 60) {
    clock->advance(ms);
    TimeMan::frameUpdate();
  }
  void frames(int count) {
    for (int i = 0; i < count; ++i) frame();
  }

  std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
  Display display{1024, 768};
};
