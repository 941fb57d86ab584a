#pragma once

#include <memory>

#include "platform/core/Callback.h"

class GameBackground;
class VortElementContainer;
class VortStage;

// The sky drops onto the first course, and cards lie on it. Runs on the installed device, frame by frame.
class Scene : public Object {
 public:
  void setUp() override;

 private:
  void onReady();
  void onTextures();
  void onCourse();
  void dropSky();
  void layCards();
  void onFrame();

  std::shared_ptr<VortStage> _stage;
  std::shared_ptr<GameBackground> _course;
  std::shared_ptr<VortElementContainer> _cards;
};
