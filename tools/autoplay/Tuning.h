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

// The three fits, in their order. Each uses up deals of the practice, so that none is judged on another's.

// Sets the runs and draw limits so that each challenge costs some wins, and not too many.
void fitChallenges(HoleRules& rules, Practice& practice);

// Moves draw piles towards the aims, round after round. Names the holes for which no pile will do.
void fitPiles(HoleRules& rules, Practice& practice);

// Sets the scores of the stars. Any win brings the first, nine in ten of a fair player's the second, and one
// in three of a good player's the third: the gates ask for more than two stars a hole.
void fitStars(HoleRules& rules, Practice& practice);

// Every hole with every skill.
std::vector<Trial> playAllHoles(const HoleRules& rules, const Practice& practice);

// Those of the trials whose hole has a challenge and is made for their skill, played as if it had none.
std::vector<Trial> playWithoutChallenges(HoleRules rules, std::vector<Trial> trials,
                                         const Practice& practice);

// Prints how often each skill wins the stand-in's daily holes, and with what middling score.
void surveyDailyHoles(HoleRules rules, const std::string& offerFile, const Practice& practice);

// Prints for every layout how many cards a beginner draws in it: in half of the plays at most, and in nine of
// ten.
void surveyLayouts(HoleRules rules, const Practice& practice);
