#pragma once

#include "game/hole/board/HoleOutcome.h"

// Where a player goes from a hole that has ended.
class WaysOn {
 public:
  explicit WaysOn(HoleOutcome outcome) : _outcome(std::move(outcome)) {}

  // Without a life the player is offered more first, and goes to the map if none comes of it.
  void replay() const;
  // wantsNext: the cart drives on to the next hole, if this one was won.
  void leaveForMap(bool wantsNext) const;

 private:
  void announceWin() const;
  void backToMap(bool advances) const;

  HoleOutcome _outcome;
};
