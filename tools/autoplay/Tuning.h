#pragma once

#include <vector>

#include "autoplay/HoleRules.h"
#include "autoplay/PlayMany.h"

// Fits the rules of the holes to how well people play, by playing them. A win is a hole cleared with its
// challenge met.

constexpr int LastHole = 90;
constexpr int HolesPerCourse = 18;
constexpr int DefaultPile = 30;

// Who a hole is made for, and how often he should win it: the beginner nine times in ten at first, then the
// fair player less and less often, down to one in two, with easier holes in between.
struct Aim {
  std::size_t skill;
  double winRate;
};
Aim aimOf(int hole);

// Moves draw piles towards the aims, round after round, and eases the challenges that cost too many of the
// clears. Names the holes for which no pile will do.
void fitDifficulty(HoleRules& rules, const Practice& practice);

// Every hole with every skill.
std::vector<Trial> playAllHoles(const HoleRules& rules, const Practice& practice);

// Sets the scores of the stars. Any win brings the first, nine in ten of a fair player's the second, and one
// in three of a good player's the third: the gates ask for more than two stars a hole. Holes whose challenge
// is a part of the second star's score are played anew.
void fitStars(HoleRules& rules, std::vector<Trial>& trials, const Practice& practice);

// Prints for every layout how many cards a beginner draws in it: in half of the plays at most, and in nine of
// ten.
void surveyLayouts(HoleRules rules, const Practice& practice);
