#pragma once

#include <set>

#include "game/hole/powerups/Critter.h"

// A critter that keeps all cards behind its front in reach, and so has to be held to one layer of them: it
// spares what its own hits uncover, and tries no card twice.
class Sweep : public Critter {
 public:
  using Critter::Critter;

 protected:
  virtual bool reaches(const GameCard& card) const = 0;
  // Hits the open cards in reach and throws them away from x. Answers how many it took.
  int sweep(double x);
  void spareCardsUnder(const GameCard& card);

 private:
  std::set<Card> _safeCards;
};
