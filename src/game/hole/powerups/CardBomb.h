#pragma once

#include "game/hole/powerups/Sweep.h"
#include "platform/core/Geometry.h"

// A blast that grows from the card and takes the open cards around it, those that lay right under it too. It
// is over so soon that the end of a tableau doesn't wait for it.
class CardBomb : public Sweep {
 public:
  using Sweep::Sweep;
  void go() override;

 private:
  void flash() const;
  void update(double seconds) override;
  bool reaches(const GameCard& card) const override;

  Point _centre;
  double _radius = 0;
};
