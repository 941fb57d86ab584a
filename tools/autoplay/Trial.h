#pragma once

#include <vector>

#include "autoplay/PracticeGround.h"

// A hole to be played often with one skill, and how it went.
struct Trial {
  int hole;
  std::size_t skill;  // in Skill::All
  bool pursuesChallenge = true;
  std::vector<HoleResult> results = {};

  double winRate() const;
  double metRate() const;                               // the challenge, also where the hole was not cleared
  double challengeRate() const;                         // of the times that it was
  double partOfPlaysWith(int HoleResult::*mode) const;  // entered at least once
  double meanOfWins(double HoleResult::*number) const;
  // The score that this part of the wins reaches at most; 0 without a win.
  int winningScore(double part) const;
  double partOfWinsWith(int score) const;  // or more

  static const Trial& among(const std::vector<Trial>& trials, int hole,
                            std::size_t skill);  // throws std::out_of_range
};

// The number that this part of them reaches at most.
int quantile(std::vector<int> numbers, double part);
