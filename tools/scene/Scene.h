#pragma once

#include <memory>

#include "platform/core/Callback.h"

class CardTable;
class GameBackground;
class VortElementContainer;
class VortStage;

// The sky drops onto the first course, where cards show their motions (CardTable.h). The title's music makes
// way for the course's track, and that for its loop. Runs on the installed device, frame by frame.
class Scene : public Object {
 public:
  void setUp() override;

 private:
  void onReady();
  void onTextures();
  void onCourse();
  void dropSky();
  void onGround();
  void onFrame();

  std::shared_ptr<VortStage> _stage;
  std::shared_ptr<GameBackground> _course;
  std::shared_ptr<VortElementContainer> _ground;
  std::shared_ptr<CardTable> _table;
};
