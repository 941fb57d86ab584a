#pragma once

#include <string>
#include <vector>

#include "autoplay/HoleRules.h"
#include "autoplay/PlayMany.h"

// Fits the rules of the holes to how well people play, by playing them.

constexpr int LastHole = 90;

// How often a beginner should clear a hole: nearly always at first, less than half the time at the end, with
// easier holes in between.
double wantedClearRate(int hole);

// Sets every draw pile to the size with which beginners clear the hole as often as wanted.
void fitDrawPiles(HoleRules& rules, const std::string& packageFolder, int plays);

// Every hole with every skill.
std::vector<Trial> playAllHoles(const HoleRules& rules, const std::string& packageFolder, int plays);

// Sets the scores of one, two and three stars. Clearing the hole brings the first, about half of a fair
// player's clears the second, and one of eight tries of a good player the third.
void fitStars(HoleRules& rules, const std::vector<Trial>& trials);

void writeTable(HoleRules& rules, const std::vector<Trial>& trials, const std::string& file);
