#pragma once

#include <string>
#include <vector>

#include "autoplay/Trial.h"
#include "platform/data/Json.h"

struct Practice {
  std::string packageFolder;
  int plays = 0;      // of each trial
  int processes = 1;  // at once; a process holds one game
  int firstSeed = 1;

  // Far from the deals that measure what was fitted, however many they are.
  Practice forFitting() const;
  // For a part of the plays, on the deals after those that were used so far.
  Practice withNewDeals(double part = 1);
};

// `rules` stand in place of the package's, in the form of data/hole_layouts.json. The same rules and practice
// always give the same results.
void playMany(std::vector<Trial>& trials, const Practice& practice, const Json& rules);
