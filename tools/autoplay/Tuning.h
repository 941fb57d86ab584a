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
// fair player in arcs that end in harder and harder holes.
struct Aim {
  std::size_t skill;
  double winRate;
};
Aim aimOf(int hole);

std::vector<int> allHoles();

// The three fits, in their order. Each uses up deals of the practice, so that none is judged on another's.

// Sets runs and draw limits so that a fair player who doesn't look at the challenge misses it now and then.
void fitChallenges(HoleRules& rules, const std::vector<int>& holes, Practice& practice);

// Moves draw piles towards the aims, round after round. Names the holes for which no pile will do.
void fitPiles(HoleRules& rules, const std::vector<int>& holes, Practice& practice);

// Sets the scores of the stars. Any win brings the first, all but few of a fair player's the second, and
// nearly half of a good player's the third: the gates ask for more than two stars a hole.
void fitStars(HoleRules& rules, const std::vector<int>& holes, Practice& practice);
// For holes whose other rules were set by hand: also the score that a challenge asks for stays.
void fitStarsAlone(HoleRules& rules, const std::vector<int>& holes, Practice& practice);

std::vector<Trial> playWithAllSkills(const HoleRules& rules, const std::vector<int>& holes,
                                     const Practice& practice);

// A fair player's plays of those holes that have a challenge, without an eye on it.
std::vector<Trial> playUnaware(HoleRules& rules, const std::vector<int>& holes, const Practice& practice);
