#pragma once

#include "game/hole/powerups/premium/BoardWidePowerup.h"

// The store's side of the darezo rampage: the darezo waits in the preview, and a tap lets him loose. The
// player plays on meanwhile.
class Mega : public BoardWidePowerup {
 public:
  explicit Mega(PlayBoard& board);

  bool available() const override { return true; }

 private:
  bool isTarget(const GameCard& /*card*/) const override { return true; }
  std::shared_ptr<PrevisAnimationBase> makePreview() override;
  void work() override;
  void hide() override;

  bool _isDarezoWaiting = false;
};
