#pragma once

#include "SceneTest.h"
#include "framework/TimeMan.h"
#include "platform/core/Random.h"

// A stage with the frame clock on it.
class MovingScene : public Scene {
 public:
  explicit MovingScene(int framesPerSecond = 60, bool recorded = false) : Scene(1024, 768, recorded) {
    Platform::the().random = std::make_shared<SeededRandom>(7);
    display->frameRate = framesPerSecond;
    TimeMan::init(*display);
  }
  ~MovingScene() {
    TimeMan::init(*display);  // nothing of a test outlives it
  }

  void update(int times = 1) {
    for (; times > 0; --times) TimeMan::frameUpdate();
  }
};
