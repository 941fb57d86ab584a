#pragma once

#include "game/hole/powerups/Critter.h"

class VortElementContainer;

// The card drops out of sight; then a darezo rides a flaming ball up its column, and takes every card that is
// open when he passes it.
class Skyball : public Critter {
 public:
  using Critter::Critter;
  void go() override;

 private:
  void update(double seconds) override;
  void fall(double seconds);
  void launch();
  void addRider();
  void rise(double seconds);
  void sweepUpTo(double y);
  void stop();

  double _fallFromY = 0, _fallSeconds = 0;
  std::shared_ptr<VortElementContainer> _ball;  // none while the card falls
  double _sweptY = 0;                           // the column is done with below it
};
