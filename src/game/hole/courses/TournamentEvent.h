#pragma once

#include <memory>

#include "platform/data/Value.h"

// Timed tournaments on courses of their own. None is ever running yet.
class TournamentEvent {
 public:
  static void init(const Value& /*events*/) {}
  static std::shared_ptr<TournamentEvent> getCurrentEvent() { return nullptr; }
  static std::shared_ptr<TournamentEvent> getLastEvent() { return nullptr; }
  static int getNumLivesRequiredToPlay(int /*holeId*/) { return 0; }  // beyond the one of every hole
};
