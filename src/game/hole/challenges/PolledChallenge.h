#pragma once

#include "game/hole/challenges/HoleChallenge.h"

// A challenge whose objective can come about between two moves: it looks at the board after each move, and
// five times a second.
class PolledChallenge : public HoleChallenge {
 public:
  using HoleChallenge::HoleChallenge;

  void start() override;
  void stop() override;
  void cardPlayed(const Card& /*card*/) override { poll(); }
  void cardDrawn(bool /*error*/, const Card& /*card*/) override { poll(); }
  void cardMulligan(const Card& /*card*/) override { poll(); }

 protected:
  void poll();
  virtual void check() = 0;  // not called once the challenge is met
};
