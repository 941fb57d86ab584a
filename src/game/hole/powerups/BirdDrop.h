#pragma once

#include <vector>

#include "game/hole/powerups/Critter.h"

class VortElementContainer;
class VortMovie;

// The pelican crosses the top of the screen, from either side, and drops up to five clods, each on an open
// card below it.
class BirdDrop : public Critter {
 public:
  using Critter::Critter;
  void go() override;

 private:
  struct Clod {
    std::shared_ptr<VortElementContainer> picture;
    Card target;  // none: it falls through
  };

  void buildBird();
  std::shared_ptr<VortElementContainer> addClod();
  void update(double seconds) override;
  void flap(double seconds);
  void placeBird();
  void passColumns();
  void drop();
  bool fall(const Clod& clod, double seconds);  // false: it has landed
  void hitCard(const Clod& clod);
  void stop();
  double skyX(const GameCard& card) const;

  // Bird and clods. It is mirrored for a flight to the left: in it, the bird always flies towards larger x.
  std::shared_ptr<VortElementContainer> _sky;
  std::shared_ptr<VortMovie> _bird;
  std::shared_ptr<VortElementContainer> _heldClod;
  double _x = 0, _velocity = 0;
  int _nextColumn = 0;  // each has one chance of a clod
  int _dropped = 0;
  std::vector<Clod> _falling;
};
