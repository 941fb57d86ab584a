#pragma once

#include "platform/core/Callback.h"

// The film before a player's first game. There is none yet: it is over at once.
class Intro {
 public:
  Intro() = delete;
  static void start(const Callback<>& onEnd) { onEnd(); }
};
