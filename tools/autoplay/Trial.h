#pragma once

#include <vector>

#include "autoplay/PracticeGround.h"

// A hole to be played often with one skill, and how it went.
struct Trial {
  int hole;
  std::size_t skill;  // in Skill::All
  std::vector<HoleResult> results = {};

  double clearRate() const;
  double winRate() const;
  // The score that this part of the wins reaches at most; 0 without a win.
  int winningScore(double part) const;
  double partOfWinsWith(int score) const;  // or more

  static const Trial& among(const std::vector<Trial>& trials, int hole,
                            std::size_t skill);  // throws std::out_of_range
};

// The number that this part of them reaches at most.
int quantile(std::vector<int> numbers, double part);
