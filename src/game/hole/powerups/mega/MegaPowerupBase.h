#pragma once

#include <utility>

#include "game/hole/powerups/MegaPowerup.h"

class PlayBoard;

// One run of a mega power-up. MegaPowerup makes and drives it.
class MegaPowerupBase : public Object {
 public:
  explicit MegaPowerupBase(PlayBoard& board) : Board(board) {}

  void setOnComplete(const Callback<>& onComplete) { _onComplete = onComplete; }

  virtual void start(double /*powerLevel*/, bool /*inPreview*/) {}
  virtual void endPreview() {}
  virtual void activate() {}
  virtual void setPaused(bool /*paused*/) {}
  virtual void stop() {}
  virtual void cleanup() {}

 protected:
  // It leaves the registry, which cleans it up, and then tells whoever started it.
  void complete() {
    const Callback<> onComplete = std::exchange(_onComplete, nullptr);
    MegaPowerup::cleanup();
    onComplete();
  }

  PlayBoard& Board;  // its clean-up ends every mega

 private:
  Callback<> _onComplete;
};
