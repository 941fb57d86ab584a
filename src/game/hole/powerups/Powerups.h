#pragma once

#include <vector>

#include "platform/core/Callback.h"

// How many critters are at work on the board, and what waits for them to finish: the end of a tableau, say.
class Powerups {
 public:
  int getPowerupCount() const { return _count; }
  void increment() { ++_count; }
  void decrement();

  // Runs when no critter is at work: now, or later.
  void setCallback(const Callback<>& function);
  void removeCallback(const Callback<>& function);

 private:
  int _count = 0;
  std::vector<Callback<>> _waiting;
};
