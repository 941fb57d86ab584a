/*
 * Turns the results of a trial's plays into rates, means and scores. The rates count the matching
 * results and divide through partOf; the scores come from the won plays alone, and quantile reads
 * one off at a given place in their order. Nothing is kept between calls, so each one goes through
 * the results again.
 */
#include "autoplay/Trial.h"

#include <algorithm>
#include <stdexcept>
#include <string>

namespace {

std::vector<int> winningScores(const Trial& trial) {
  std::vector<int> scores;
  for (const HoleResult& result : trial.results) {
    if (result.isWon) scores.push_back(result.score);
  }
  return scores;
}

// An empty whole gives 0, so a trial without plays, clears or wins has a rate of 0 and not NaN.
double partOf(std::ptrdiff_t count, std::size_t all) {
  return all > 0 ? static_cast<double>(count) / static_cast<double>(all) : 0;
}

}  // namespace

double Trial::winRate() const {
  return partOf(std::ranges::count_if(results, &HoleResult::isWon), results.size());
}

double Trial::metRate() const {
  return partOf(std::ranges::count_if(results, &HoleResult::isMet), results.size());
}

double Trial::challengeRate() const {
  return partOf(std::ranges::count_if(results, &HoleResult::isWon),
                static_cast<std::size_t>(std::ranges::count_if(results, &HoleResult::isCleared)));
}

double Trial::partOfPlaysWith(int HoleResult::*mode) const {
  return partOf(std::ranges::count_if(results, [mode](const auto& result) { return result.*mode > 0; }),
                results.size());
}

double Trial::meanOfWins(double HoleResult::*number) const {
  double sum = 0, wins = 0;
  for (const HoleResult& result : results) {
    if (!result.isWon) continue;
    sum += result.*number;
    ++wins;
  }
  return wins > 0 ? sum / wins : 0;
}

int Trial::winningScore(double part) const {
  return quantile(winningScores(*this), part);
}

double Trial::partOfWinsWith(int score) const {
  const auto scores = winningScores(*this);
  return partOf(std::ranges::count_if(scores, [score](int reached) { return reached >= score; }),
                scores.size());
}

// The answer refers into the vector, so it must not outlive it.
const Trial& Trial::among(const std::vector<Trial>& trials, int hole, std::size_t skill) {
  const auto found = std::ranges::find_if(
      trials, [&](const Trial& trial) { return trial.hole == hole && trial.skill == skill; });
  if (found == trials.end()) throw std::out_of_range("hole " + std::to_string(hole) + " was not played");
  return *found;
}

// Sorts its own copy. The place is rounded down: with five numbers and a part of 0.55 it is 2.2,
// thus the third smallest. The part must lie between 0 and 1.
int quantile(std::vector<int> numbers, double part) {
  if (numbers.empty()) return 0;
  std::ranges::sort(numbers);
  return numbers[static_cast<std::size_t>(part * static_cast<double>(numbers.size() - 1))];
}
