#pragma once

#include "game/core/shell/KestrinTarvo.h"

// The application as it starts: it waits for the display and the GPU, lays the screen out, drives every frame
// and runs the loading steps (StartUp.h).
class Launcher : public KestrinTarvo {
 public:
  void setUp() override;
  void leave() override;
  void setServerVersion(const std::string& version) override;

 protected:
  // The two steps in which a device differs: whether the game may start here, and what comes before `init`.
  virtual bool canRun() { return true; }
  virtual void start();

  // The clock, stores, settings and texts; then the loading steps.
  void init();
  virtual void enterGame();  // what follows them

 private:
  void loaded();
  void onGameStageReady();
  void layOut();
  void showUnsupported();
  void frameUpdate();
  void drawScene();
  void showVersionText();

  Gate::Hold _noWays;  // until the loading screen is there, which goes on with it
  bool _initialized = false;
};
