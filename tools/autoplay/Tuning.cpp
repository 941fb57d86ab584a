#include "autoplay/Tuning.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <limits>
#include <numeric>
#include <set>

#include "game/hole/challenges/HoleChallenge.h"

namespace {

constexpr int FirstLimitedHole = 3;                 // before it the draw pile never ends
constexpr int FirstPlannedHole = 16;                // the challenges before it only introduce themselves
constexpr int SmallestPile = 10, LargestPile = 50;  // a larger one brings no points for cards that are left
constexpr int StarStep = 500;
constexpr double BelowSecondStar = 0.05, BelowThirdStar = 0.55;  // parts of the results

struct HoleAim {
  int hole;
  double winRate;
};
// The fair player's. Each arc climbs to a peak and lets go behind it: after a gate, and at what is new.
constexpr HoleAim Arcs[] = {{11, 0.92}, {17, 0.78}, {18, 0.92}, {19, 0.93}, {23, 0.80}, {24, 0.92},
                            {30, 0.70}, {31, 0.88}, {36, 0.64}, {37, 0.92}, {42, 0.86}, {43, 0.66},
                            {44, 0.88}, {48, 0.62}, {49, 0.85}, {52, 0.67}, {53, 0.70}, {54, 0.64},
                            {55, 0.88}, {60, 0.55}, {61, 0.82}, {66, 0.52}, {67, 0.80}, {72, 0.46},
                            {73, 0.85}, {78, 0.48}, {79, 0.78}, {84, 0.45}, {85, 0.75}, {90, 0.40}};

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

// A score challenge names its target as a part of the second star's score, and the game rounds it up.
constexpr int TargetStep = 1000;

int scoreTarget(const Json& hole) {
  const double score = hole["star_criteria"][1].get<int>() * hole["challenge_param"].get<int>() / 100.0;
  return static_cast<int>(std::ceil(score / TargetStep)) * TargetStep;
}

void setScoreTarget(Json& hole, int target) {
  hole["challenge_param"] = 100 * (target - TargetStep / 2) / hole["star_criteria"][1].get<int>();
}

// The part of the wins that a challenge should cost: a third of the losses that the hole is meant to have.
// The draw pile brings the rest.
double costWanted(int hole) {
  return (1 - aimOf(hole).winRate) / 3;
}

void fitScoreChallenge(Json& hole, const Trial& trial) {
  const int target = scoreOfClears(trial, &HoleResult::playedScore, costWanted(trial.hole));
  if (target > TargetStep / 2) setScoreTarget(hole, target);
}

// Of a run, or of the draws that are allowed in a row.
bool asksForCount(const Json& hole) {
  return hole.contains("challenge_param") && !asksForScore(hole);
}

// 1: the challenge should be harder, -1: easier, 0: it is about right. It should neither come by itself nor
// fail those who play for it: no larger pile makes up for that.
int stepWanted(const Trial& unaware, const Trial& pursuing) {
  constexpr double MostByAccident = 0.8, LeastOfClears = 0.75;
  if (pursuing.challengeRate() < LeastOfClears) return -1;
  return unaware.metRate() > MostByAccident ? 1 : 0;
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

std::vector<Trial> playWith(std::size_t skill, const HoleRules& rules, const std::vector<int>& holes,
                            const Practice& practice) {
  std::vector<Trial> trials;
  for (const int hole : holes) trials.push_back({.hole = hole, .skill = skill});
  playMany(trials, practice, rules.document());
  return trials;
}

std::vector<Trial> trialsOfAllSkills(const std::vector<int>& holes) {
  std::vector<Trial> trials;
  for (const int hole : holes) {
    for (std::size_t skill = 0; skill < Skill::All.size(); ++skill)
      trials.push_back({.hole = hole, .skill = skill});
  }
  return trials;
}

// Answers the plays that it was done by.
std::vector<Trial> setStars(HoleRules& rules, const std::vector<int>& holes, Practice& practice) {
  std::vector<Trial> trials = trialsOfAllSkills(holes);
  std::erase_if(trials, [](const Trial& trial) {
    return trial.skill == Skill::Beginner && aimOf(trial.hole).skill != Skill::Beginner;
  });
  playMany(trials, practice.withNewDeals(), rules.document());
  for (const int hole : holes) {
    const int first = lowestClear(trials, hole);
    int second = secondStar(Trial::among(trials, hole, Skill::Fair));
    int third = starScore(Trial::among(trials, hole, Skill::Good).winningScore(BelowThirdStar));
    if (hole < FirstLimitedHole) {  // whoever follows the first lessons has all their stars
      third = secondStar(Trial::among(trials, hole, Skill::Beginner)) - StarStep;
      second = third - StarStep;
    }
    second = std::max(first + StarStep, second);
    rules.hole(hole)["star_criteria"] = {first, second, std::max(second + StarStep, third)};
  }
  return trials;
}

}  // namespace

std::vector<int> allHoles() {
  std::vector<int> holes(LastHole);
  std::iota(holes.begin(), holes.end(), 1);
  return holes;
}

Aim aimOf(int hole) {
  constexpr double Beginners = 0.95;
  if (hole < Arcs[0].hole) return {Skill::Beginner, Beginners};
  const auto* next = std::ranges::lower_bound(Arcs, hole, {}, &HoleAim::hole);
  if (next->hole == hole) return {Skill::Fair, next->winRate};
  const HoleAim& last = next[-1];
  const double way = static_cast<double>(hole - last.hole) / (next->hole - last.hole);
  return {Skill::Fair, std::lerp(last.winRate, next->winRate, way)};
}

// A card at a time, always on the same deals. A challenge that has once been too hard is not made harder
// again.
void fitChallenges(HoleRules& rules, const std::vector<int>& holes, Practice& practice) {
  std::vector<int> open = holes;
  std::erase_if(open, [&](int hole) { return hole < FirstPlannedHole || !asksForCount(rules.hole(hole)); });
  const Practice deals = practice.withNewDeals();
  std::set<int> eased;
  while (!open.empty()) {
    const auto unaware = playUnaware(rules, open, deals);
    const auto pursuing = playWith(Skill::Fair, rules, open, deals);
    std::erase_if(open, [&](int hole) {
      const int step =
          stepWanted(Trial::among(unaware, hole, Skill::Fair), Trial::among(pursuing, hole, Skill::Fair));
      if (step < 0) eased.insert(hole);
      return step == 0 || (step > 0 && eased.contains(hole)) || !stepChallenge(rules.hole(hole), step);
    });
  }
}

// Early rounds are short and bold. Later ones are long, and move a pile only part of the way, so that one
// round's luck doesn't decide.
void fitPiles(HoleRules& rules, const std::vector<int>& holes, Practice& practice) {
  constexpr struct { double plays, trust; } Rounds[] = {{0.25, 1}, {0.25, 1}, {0.5, 0.8}, {1, 0.6}};
  std::vector<Trial> trials;
  for (const int hole : holes) {
    if (hole >= FirstLimitedHole) trials.push_back({.hole = hole, .skill = aimOf(hole).skill});
  }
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

std::vector<Trial> playWithAllSkills(const HoleRules& rules, const std::vector<int>& holes,
                                     const Practice& practice) {
  std::vector<Trial> trials = trialsOfAllSkills(holes);
  playMany(trials, practice, rules.document());
  return trials;
}

std::vector<Trial> playUnaware(HoleRules& rules, const std::vector<int>& holes, const Practice& practice) {
  const std::string plainHole = "clearTab";  // as its challenge
  std::vector<Trial> trials;
  for (const int hole : holes) {
    if (rules.hole(hole).value("challenge", plainHole) != plainHole)
      trials.push_back({.hole = hole, .skill = Skill::Fair, .pursuesChallenge = false});
  }
  playMany(trials, practice, rules.document());
  return trials;
}

void fitStars(HoleRules& rules, const std::vector<int>& holes, Practice& practice) {
  const auto trials = setStars(rules, holes, practice);
  for (const int hole : holes) {
    if (asksForScore(rules.hole(hole)))
      fitScoreChallenge(rules.hole(hole), Trial::among(trials, hole, aimOf(hole).skill));
  }
}

void fitStarsAlone(HoleRules& rules, const std::vector<int>& holes, Practice& practice) {
  const Json before = rules.document();
  setStars(rules, holes, practice);
  for (const Json& hole : before["holes"]) {
    const bool isFitted = std::ranges::find(holes, hole.value("id", 0)) != holes.end();
    if (isFitted && asksForScore(hole)) setScoreTarget(rules.hole(hole["id"]), scoreTarget(hole));
  }
}
