#pragma once

#include "game/hole/powerups/Sweep.h"

class VortElementContainer;

// A flaming ball chases Pobbin across the screen, from either side, and takes the open cards of the played
// card's row.
class WormBurner : public Sweep {
 public:
  using Sweep::Sweep;
  void go() override;

 private:
  void buildChase();
  void update(double seconds) override;
  bool reaches(const GameCard& card) const override;
  void stop();

  double _direction = 1;                         // -1: travelling left
  std::shared_ptr<VortElementContainer> _chase;  // ball and worm; its origin is the ball's tip
};
