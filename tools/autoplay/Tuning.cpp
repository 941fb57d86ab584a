#include "autoplay/Tuning.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <limits>
#include <numeric>

#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/layouts/HoleLayouts.h"

namespace {

constexpr int FirstLimitedHole = 3;                 // before it the draw pile never ends
constexpr int SmallestPile = 10, LargestPile = 50;  // a larger one brings no points for cards that are left
constexpr int StarStep = 500;
constexpr double BelowSecondStar = 0.1, BelowThirdStar = 2.0 / 3;  // parts of the results

// They teach something, and are to be won while one learns.
constexpr int Lessons[] = {14, 18, 22, 24, 38, 40, 41, 42, 44, 55, 62};

int starScore(int score) {
  return static_cast<int>(std::lround(1.0 * score / StarStep)) * StarStep;
}

// Well below any score with which the hole was, or can be, cleared.
int lowestClear(const std::vector<Trial>& trials, int hole) {
  constexpr double Leeway = 0.9;
  constexpr int Step = 100;
  int lowest = std::numeric_limits<int>::max();
  for (const Trial& trial : trials) {
    if (trial.hole != hole) continue;
    for (const HoleResult& result : trial.results) {
      lowest =
          std::min(lowest, result.isCleared ? std::min(result.score, result.leastScore) : result.leastScore);
    }
  }
  return static_cast<int>(Leeway * lowest) / Step * Step;
}

int scoreOfClears(const Trial& trial, int HoleResult::*score, double part) {
  std::vector<int> scores;
  for (const HoleResult& result : trial.results) {
    if (result.isCleared) scores.push_back(result.*score);
  }
  return quantile(scores, part);
}

int secondStar(const Trial& trial) {
  return starScore(scoreOfClears(trial, &HoleResult::score, BelowSecondStar));
}

bool asksForScore(const Json& hole) {
  return hole.value("challenge", "") == HoleChallenge::SCORE;
}

// The target is a part of the second star's score. It takes a third of the losses that the hole is meant to
// have, the draw pile the rest.
void fitScoreChallenge(Json& hole, const Trial& trial) {
  constexpr int RoundedUpBy = 500;  // the game rounds the target up to thousands
  const double missing = (1 - aimOf(trial.hole).winRate) / 3;
  const int target = scoreOfClears(trial, &HoleResult::playedScore, missing) - RoundedUpBy;
  if (target > 0) hole["challenge_param"] = 100 * target / hole["star_criteria"][1].get<int>();
}

// False: it can't be made easier.
bool easeChallenge(Json& hole) {
  constexpr int ShortestRun = 2;
  const int param = hole.value("challenge_param", 0);
  const int eased = param + (hole.value("challenge", "") == HoleChallenge::DRAWLIMIT ? 1 : -1);
  if (param == 0 || eased < ShortestRun || asksForScore(hole)) return false;
  hole["challenge_param"] = eased;
  return true;
}

double logOdds(double rate) {
  constexpr double Margin = 0.02;
  rate = std::clamp(rate, Margin, 1 - Margin);
  return std::log(rate / (1 - rate));
}

// Each further card multiplies the odds of a win by about the same, the less the more tableaus it serves.
double cardsLacking(int hole, double winRate, std::size_t tableaus) {
  constexpr double LogOddsOfACard = 0.3;
  return (logOdds(aimOf(hole).winRate) - logOdds(winRate)) / LogOddsOfACard * std::sqrt(tableaus);
}

// A hole that names no size of its pile keeps the usual one.
void adjust(Json& hole, const Trial& trial, double trust) {
  constexpr double LeastShareOfClears = 0.7;
  if (asksForScore(hole)) fitScoreChallenge(hole, trial);
  const bool isChallengeHard =
      trial.winRate() < std::min(LeastShareOfClears * trial.clearRate(), aimOf(trial.hole).winRate);
  const bool isEased = isChallengeHard && easeChallenge(hole);
  if (!hole.contains("draw_pile_count")) return;
  const double winRate =
      isEased ? std::midpoint(trial.winRate(), trial.clearRate()) : trial.winRate();  // a guess
  const int size =
      hole["draw_pile_count"].get<int>() +
      static_cast<int>(std::lround(trust * cardsLacking(trial.hole, winRate, hole["layouts"].size())));
  hole["draw_pile_count"] = std::clamp(size, SmallestPile, LargestPile);
}

}  // namespace

Aim aimOf(int hole) {
  constexpr int LastBeginnersHole = 10;
  constexpr double Beginners = 0.93, Easy = 0.92, Hard = 0.5, Breather = 0.15;
  if (hole <= LastBeginnersHole) return {Skill::Beginner, Beginners};
  const double way = static_cast<double>(hole - LastBeginnersHole) / (LastHole - LastBeginnersHole);
  const bool isLesson = std::ranges::count(Lessons, hole) > 0;
  const bool isFirstOrMiddle = hole % (HolesPerCourse / 2) == 1;
  return {Skill::Fair,
          std::min(Easy, std::lerp(Easy, Hard, way) + (isLesson || isFirstOrMiddle ? Breather : 0))};
}

// Early rounds are short and bold. Later ones are long, and move a pile only part of the way, so that one
// round's luck doesn't decide. Each has deals of its own, and none those of the table.
void fitDifficulty(HoleRules& rules, const Practice& practice) {
  constexpr struct { double plays, trust; } Rounds[] = {{0.25, 1}, {0.25, 1}, {0.5, 0.8}, {1, 0.6}};
  std::vector<Trial> trials;
  for (int hole = FirstLimitedHole; hole <= LastHole; ++hole)
    trials.push_back({.hole = hole, .skill = aimOf(hole).skill});
  Practice round = practice;
  for (const auto [plays, trust] : Rounds) {
    round.firstSeed += round.plays;
    round.plays = static_cast<int>(std::ceil(plays * practice.plays));
    playMany(trials, round, rules.document());
    for (const Trial& trial : trials) adjust(rules.hole(trial.hole), trial, trust);
  }
  for (const Trial& trial : trials) {
    const int size = rules.hole(trial.hole).value("draw_pile_count", DefaultPile);
    if (size == SmallestPile || size == LargestPile)
      std::printf("hole %d should have other layouts: its pile is at the limit of %d\n", trial.hole, size);
  }
}

std::vector<Trial> playAllHoles(const HoleRules& rules, const Practice& practice) {
  std::vector<Trial> trials;
  for (int hole = 1; hole <= LastHole; ++hole) {
    for (std::size_t skill = 0; skill < Skill::All.size(); ++skill)
      trials.push_back({.hole = hole, .skill = skill});
  }
  playMany(trials, practice, rules.document());
  return trials;
}

void fitStars(HoleRules& rules, std::vector<Trial>& trials, const Practice& practice) {
  std::vector<Trial> again;
  for (int hole = 1; hole <= LastHole; ++hole) {
    const int first = lowestClear(trials, hole);
    int second = secondStar(Trial::among(trials, hole, Skill::Fair));
    int third = starScore(Trial::among(trials, hole, Skill::Good).winningScore(BelowThirdStar));
    if (hole < FirstLimitedHole) {  // whoever follows the first lessons has all their stars
      third = secondStar(Trial::among(trials, hole, Skill::Beginner)) - StarStep;
      second = third - StarStep;
    }
    second = std::max(first + StarStep, second);
    rules.hole(hole)["star_criteria"] = {first, second, std::max(second + StarStep, third)};
    if (!asksForScore(rules.hole(hole))) continue;
    fitScoreChallenge(rules.hole(hole), Trial::among(trials, hole, aimOf(hole).skill));
    std::erase_if(trials, [hole](const Trial& trial) { return trial.hole == hole; });
    for (std::size_t skill = 0; skill < Skill::All.size(); ++skill)
      again.push_back({.hole = hole, .skill = skill});
  }
  playMany(again, practice, rules.document());
  trials.insert(trials.end(), again.begin(), again.end());
}

// One layout a hole, as many at a time as there are holes.
void surveyLayouts(HoleRules rules, const Practice& practice) {
  constexpr int LastLayout = 999, MoreThanEnough = 90;
  std::vector<int> layouts;
  for (int id = 0; id <= LastLayout; ++id) {
    if (std::ifstream(practice.packageFolder + "/data/" + HoleLayouts::generatePath(id)))
      layouts.push_back(id);
  }
  for (std::size_t next = 0; next < layouts.size();) {
    const std::size_t first = next;
    std::vector<Trial> trials;
    for (int hole = FirstLimitedHole; hole <= LastHole && next < layouts.size(); ++hole, ++next) {
      rules.hole(hole) = {{"id", hole}, {"layouts", {layouts[next]}}, {"draw_pile_count", MoreThanEnough}};
      trials.push_back({.hole = hole, .skill = Skill::Beginner});
    }
    playMany(trials, practice, rules.document());
    for (std::size_t i = 0; i < trials.size(); ++i) {
      std::vector<int> draws;
      for (const HoleResult& result : trials[i].results)
        draws.push_back(result.isCleared ? result.cardsDrawn : MoreThanEnough);
      std::printf("%d %d %d\n", layouts[first + i], quantile(draws, 0.5), quantile(draws, 0.9));
    }
  }
}
