#pragma once

#include "framework/TimeMan.h"
#include "game/TestLinks.h"
#include "platform/core/Random.h"
#include "renderer/SceneTest.h"

// A stage whose game clock runs at 60 frames a second, moved by hand.
struct EffectScene : testing::Test {
  EffectScene() {
    installLinks();
    Platform::the().random = std::make_shared<SeededRandom>(1);
    TimeMan::init(*scene.display);
  }
  ~EffectScene() override { TimeMan::init(*scene.display); }

  void frame() {
    scene.clock->advance(1000.0 / 60);
    TimeMan::frameUpdate();
  }
  void frames(int count) {
    for (; count > 0; --count) frame();
  }
  // As the board does at the end of a hole.
  static void endHole() {
    TimeMan::clearAllCalls();
    TimeMan::clearAllListeners();
  }

  std::shared_ptr<VortElementContainer> addObject(double x, double y) {
    const auto object = scene.layer->addChild(make<VortElementContainer>());
    object->setX(x);
    object->setY(y);
    return object;
  }

  Scene scene{1024, 768, true};
};
