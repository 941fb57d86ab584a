#pragma once

#include <string>
#include <vector>

#include "autoplay/PracticeGround.h"
#include "platform/data/Json.h"

// Holes to be played often, and how it went.
struct Trial {
  int hole;
  std::size_t skill;  // in Skill::All
  std::vector<HoleResult> results = {};
};

// Plays each trial so many times, on all processors: one process each, as a process holds one game. `rules`
// stand in place of the package's, in the form of data/hole_layouts.json. The same rules always give the same
// results.
void playMany(std::vector<Trial>& trials, int plays, const std::string& packageFolder, const Json& rules);
