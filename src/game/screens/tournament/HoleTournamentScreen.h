#pragma once

#include <memory>

#include "renderer/elements/VortElementContainer.h"

class CourseDescriptor;

// The scorecard of a tournament. None is ever running yet.
class HoleTournamentScreen : public VortElementContainer {
 public:
  explicit HoleTournamentScreen(const std::shared_ptr<CourseDescriptor>& /*course*/) {}
  static std::shared_ptr<HoleTournamentScreen> instance() { return nullptr; }  // the open one
  void show() {}
  void close() {}
};
