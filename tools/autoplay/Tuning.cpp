#include "autoplay/Tuning.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <limits>
#include <set>

#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/layouts/HoleLayouts.h"

namespace {

constexpr int FirstLimitedHole = 3;                 // before it the draw pile never ends
constexpr int SmallestPile = 10, LargestPile = 50;  // a larger one brings no points for cards that are left
const std::string PlainHole = "clearTab";           // as its challenge
constexpr int StarStep = 500;
constexpr double BelowSecondStar = 0.1, BelowThirdStar = 2.0 / 3;  // parts of the results

// They teach something, and are to be won while one learns.
constexpr int Lessons[] = {14, 18, 22, 24, 38, 40, 41, 42, 44, 55, 62, 64, 73};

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

// The part of the wins that a challenge should cost: a third of the losses that the hole is meant to have.
// The draw pile brings the rest.
double costWanted(int hole) {
  return (1 - aimOf(hole).winRate) / 3;
}

// The target is a part of the second star's score.
void fitScoreChallenge(Json& hole, const Trial& trial) {
  constexpr int RoundedUpBy = 500;  // the game rounds the target up to thousands
  const int target = scoreOfClears(trial, &HoleResult::playedScore, costWanted(trial.hole)) - RoundedUpBy;
  if (target > 0) hole["challenge_param"] = 100 * target / hole["star_criteria"][1].get<int>();
}

// Of a run, or of the draws that are allowed in a row.
bool asksForCount(const Json& hole) {
  return hole.contains("challenge_param") && !asksForScore(hole);
}

// 1: the challenge should be harder, -1: easier, 0: it is about right. It costs wins by the draws that are
// spent on it, and by being missed: no larger pile makes up for that.
int stepWanted(const Trial& trial, const Trial& unchallenged) {
  constexpr double LeastCost = 0.5, MostCost = 1.6;  // of the one wanted; one card more changes much
  const double cost =
      (1 - trial.winRate() / std::max(unchallenged.winRate(), trial.clearRate())) / costWanted(trial.hole);
  return cost < LeastCost ? 1 : cost <= MostCost ? 0 : -1;
}

// False: it can't go further that way.
bool stepChallenge(Json& hole, int step) {
  constexpr int SmallestCount = 2;
  const bool isLimit = hole.value("challenge", "") == HoleChallenge::DRAWLIMIT;
  const int count = hole["challenge_param"].get<int>() + (isLimit ? -step : step);
  if (count < SmallestCount) return false;
  hole["challenge_param"] = count;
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
  if (asksForScore(hole)) fitScoreChallenge(hole, trial);
  if (!hole.contains("draw_pile_count")) return;
  const double lacking = cardsLacking(trial.hole, trial.winRate(), hole["layouts"].size());
  const int size = hole["draw_pile_count"].get<int>() + static_cast<int>(std::lround(trust * lacking));
  hole["draw_pile_count"] = std::clamp(size, SmallestPile, LargestPile);
}

std::vector<Trial> trialsOfAllHoles() {
  std::vector<Trial> trials;
  for (int hole = 1; hole <= LastHole; ++hole) {
    for (std::size_t skill = 0; skill < Skill::All.size(); ++skill)
      trials.push_back({.hole = hole, .skill = skill});
  }
  return trials;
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

// A card at a time, always on the same deals. A challenge that has once been too hard is not made harder
// again.
void fitChallenges(HoleRules& rules, Practice& practice) {
  std::vector<Trial> trials;
  for (int hole = FirstLimitedHole; hole <= LastHole; ++hole) {
    if (asksForCount(rules.hole(hole))) trials.push_back({.hole = hole, .skill = aimOf(hole).skill});
  }
  const Practice deals = practice.withNewDeals();
  const auto unchallenged = playWithoutChallenges(rules, trials, deals);
  std::set<int> eased;
  while (!trials.empty()) {
    playMany(trials, deals, rules.document());
    std::erase_if(trials, [&](const Trial& trial) {
      const int step = stepWanted(trial, Trial::among(unchallenged, trial.hole, trial.skill));
      if (step < 0) eased.insert(trial.hole);
      return step == 0 || (step > 0 && eased.contains(trial.hole)) ||
             !stepChallenge(rules.hole(trial.hole), step);
    });
  }
}

// Early rounds are short and bold. Later ones are long, and move a pile only part of the way, so that one
// round's luck doesn't decide.
void fitPiles(HoleRules& rules, Practice& practice) {
  constexpr struct { double plays, trust; } Rounds[] = {{0.25, 1}, {0.25, 1}, {0.5, 0.8}, {1, 0.6}};
  std::vector<Trial> trials;
  for (int hole = FirstLimitedHole; hole <= LastHole; ++hole)
    trials.push_back({.hole = hole, .skill = aimOf(hole).skill});
  for (const auto [plays, trust] : Rounds) {
    playMany(trials, practice.withNewDeals(plays), rules.document());
    for (const Trial& trial : trials) adjust(rules.hole(trial.hole), trial, trust);
  }
  for (const Trial& trial : trials) {
    const int size = rules.hole(trial.hole).value("draw_pile_count", DefaultPile);
    if (size == SmallestPile || size == LargestPile)
      std::printf("hole %d should have other layouts: its pile is at the limit of %d\n", trial.hole, size);
  }
}

std::vector<Trial> playAllHoles(const HoleRules& rules, const Practice& practice) {
  std::vector<Trial> trials = trialsOfAllHoles();
  playMany(trials, practice, rules.document());
  return trials;
}

std::vector<Trial> playWithoutChallenges(HoleRules rules, std::vector<Trial> trials,
                                         const Practice& practice) {
  std::erase_if(trials, [&](const Trial& trial) {
    return trial.skill != aimOf(trial.hole).skill ||
           rules.hole(trial.hole).value("challenge", PlainHole) == PlainHole;
  });
  for (const Trial& trial : trials) rules.hole(trial.hole)["challenge"] = PlainHole;
  playMany(trials, practice, rules.document());
  return trials;
}

void fitStars(HoleRules& rules, Practice& practice) {
  std::vector<Trial> trials = trialsOfAllHoles();
  std::erase_if(trials, [](const Trial& trial) {
    return trial.skill == Skill::Beginner && aimOf(trial.hole).skill != Skill::Beginner;
  });
  playMany(trials, practice.withNewDeals(), rules.document());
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
    if (asksForScore(rules.hole(hole)))
      fitScoreChallenge(rules.hole(hole), Trial::among(trials, hole, aimOf(hole).skill));
  }
}

// One layout a hole, as many at a time as there are holes.
void surveyDailyHoles(HoleRules rules, const std::string& offerFile, const Practice& practice) {
  constexpr int FirstBorrowedHole = 23;  // from here on there is a week of holes without a lesson
  const Json offer = HoleRules(offerFile).document();
  std::vector<Trial> trials;
  int hole = FirstBorrowedHole;
  for (Json daily : offer["holes"]) {
    daily.update(offer["everyHole"]);
    daily["id"] = hole;
    rules.hole(hole) = daily;
    for (std::size_t skill = 0; skill < Skill::All.size(); ++skill)
      trials.push_back({.hole = hole, .skill = skill});
    ++hole;
  }
  playMany(trials, practice, rules.document());
  for (const Trial& trial : trials) {
    std::printf("day %d, %s: wins %.0f %%, scores %d\n", trial.hole - FirstBorrowedHole + 1,
                Skill::All[trial.skill].name.data(), 100 * trial.winRate(), trial.winningScore(0.5));
  }
}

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
