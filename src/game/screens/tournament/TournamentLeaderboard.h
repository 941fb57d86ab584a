#pragma once

#include "renderer/elements/VortElementContainer.h"

// The best players of a tournament. None is ever running yet.
class TournamentLeaderboard : public VortElementContainer {
 public:
  void show() {}
};
