#pragma once

#include <string>
#include <vector>

#include "autoplay/HoleRules.h"
#include "autoplay/PlayMany.h"

// Fits the rules of the holes to how well people play, by playing them.

constexpr int FirstLimitedHole = 3;  // before it the draw pile never ends
constexpr int LastHole = 90;

// How often a beginner should clear a hole: nearly always at first, less than half the time at the end, with
// easier holes in between.
double wantedClearRate(int hole);

// Sets every draw pile to the size with which beginners clear the hole as often as wanted, and names the
// holes for which there is none.
void fitDrawPiles(HoleRules& rules, const std::string& packageFolder, int plays);

// Prints for every layout how many cards a beginner draws in it: in half of the plays at most, and in nine of
// ten.
void surveyLayouts(HoleRules rules, const std::string& packageFolder, int plays);

// Every hole with every skill.
std::vector<Trial> playAllHoles(const HoleRules& rules, const std::string& packageFolder, int plays);

// Sets the scores of one, two and three stars. Clearing the hole brings the first; of a fair player's clears
// three in four bring the second, and one in eight the third. The gates between the courses ask for two stars
// a hole, so that two have to be usual.
void fitStars(HoleRules& rules, const std::vector<Trial>& trials);

// Eases the challenges that a fair player misses in more than one of five clears, a step at a time, and plays
// their holes anew. It follows the stars: a score challenge is a part of the second.
void easeChallenges(HoleRules& rules, std::vector<Trial>& trials, const std::string& packageFolder);

void writeTable(HoleRules& rules, const std::vector<Trial>& trials, const std::string& file);
