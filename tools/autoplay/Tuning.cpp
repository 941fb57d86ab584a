#include "autoplay/Tuning.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <limits>
#include <stdexcept>

#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/layouts/HoleLayouts.h"

namespace {

constexpr int SmallestPile = 12, LargestPile = 50;  // a larger one brings no points for cards that are left
constexpr int DefaultPile = 30;
constexpr int MoreThanEnough = 90;
constexpr int HolesPerCourse = 18;

// They teach something, and are to be cleared while one learns.
constexpr int Lessons[] = {1, 2, 6, 8, 10, 14, 18, 22, 40, 41, 42, 44, 62};

// Of the plays that cleared the hole, the lowest first.
std::vector<int> scoresOf(const Trial& trial) {
  std::vector<int> scores;
  for (const HoleResult& result : trial.results) {
    if (result.isCleared) scores.push_back(result.score);
  }
  std::sort(scores.begin(), scores.end());
  return scores;
}

// The score that this part of them reaches at most.
int quantile(const std::vector<int>& sorted, double part) {
  if (sorted.empty()) return 0;
  return sorted[static_cast<std::size_t>(part * static_cast<double>(sorted.size() - 1))];
}

int rounded(double score, int step) {
  return static_cast<int>(std::lround(score / step)) * step;
}

// Well below any score with which the hole was, or can be, cleared.
int lowestClear(const std::vector<Trial>& trials, int hole) {
  constexpr double Leeway = 0.9;
  int lowest = std::numeric_limits<int>::max();
  for (const Trial& trial : trials) {
    if (trial.hole != hole) continue;
    for (const HoleResult& result : trial.results) {
      lowest =
          std::min(lowest, result.isCleared ? std::min(result.score, result.leastScore) : result.leastScore);
    }
  }
  return static_cast<int>(Leeway * lowest);
}

double rateOf(const Trial& trial, bool HoleResult::*outcome) {
  return static_cast<double>(std::ranges::count_if(trial.results, outcome)) /
         static_cast<double>(trial.results.size());
}

double clearRate(const Trial& trial) {
  return rateOf(trial, &HoleResult::isCleared);
}

double rateAbove(const Trial& trial, int score) {
  const auto reached =
      std::count_if(trial.results.begin(), trial.results.end(),
                    [score](const HoleResult& result) { return result.isCleared && result.score >= score; });
  return static_cast<double>(reached) / static_cast<double>(trial.results.size());
}

const Trial& trialOf(const std::vector<Trial>& trials, int hole, std::size_t skill) {
  const auto found = std::find_if(trials.begin(), trials.end(), [&](const Trial& trial) {
    return trial.hole == hole && trial.skill == skill;
  });
  if (found == trials.end()) throw std::out_of_range("hole " + std::to_string(hole) + " was not played");
  return *found;
}

// How many cards the players had to draw, the least first.
std::vector<int> drawsOf(const Trial& trial) {
  std::vector<int> draws;
  for (const HoleResult& result : trial.results)
    draws.push_back(result.isCleared ? result.cardsDrawn : MoreThanEnough);
  std::sort(draws.begin(), draws.end());
  return draws;
}

}  // namespace

double wantedClearRate(int hole) {
  constexpr int LastEasyHole = 10;
  constexpr double Easy = 0.92, Hard = 0.4, Breather = 0.12;
  const double way = std::max(0.0, static_cast<double>(hole - LastEasyHole) / (LastHole - LastEasyHole));
  const bool isLesson = std::find(std::begin(Lessons), std::end(Lessons), hole) != std::end(Lessons);
  const bool isFirstOrMiddle = hole % (HolesPerCourse / 2) == 1;
  return std::min(Easy, Easy - way * (Easy - Hard) + (isLesson || isFirstOrMiddle ? Breather : 0));
}

namespace {

// The holes with a pile that can end, to be played by beginners.
std::vector<Trial> beginnersTrials() {
  std::vector<Trial> trials;
  for (int hole = FirstLimitedHole; hole <= LastHole; ++hole)
    trials.push_back({.hole = hole, .skill = Skill::Beginner});
  return trials;
}

// A hole that names no size keeps the usual one.
void setDrawPile(HoleRules& rules, int hole, int size) {
  if (!rules.hole(hole).contains("draw_pile_count")) return;
  if (size < SmallestPile || size > LargestPile) {
    std::printf("hole %d should have other layouts: they want %d cards to draw\n", hole, size);
  }
  rules.hole(hole)["draw_pile_count"] = std::clamp(size, SmallestPile, LargestPile);
}

}  // namespace

// How many cards a player has to draw hardly depends on how many there are. So each hole is played with more
// than enough, and the draws tell what would have sufficed. A second round makes up for the rest.
void fitDrawPiles(HoleRules& rules, const std::string& packageFolder, int plays) {
  constexpr double RateOfACard = 0.035;  // what one more card to draw adds, about
  HoleRules generous = rules;
  std::vector<Trial> trials = beginnersTrials();
  for (const Trial& trial : trials) generous.hole(trial.hole)["draw_pile_count"] = MoreThanEnough;
  playMany(trials, plays, packageFolder, generous.document());
  for (const Trial& trial : trials)
    setDrawPile(rules, trial.hole, quantile(drawsOf(trial), wantedClearRate(trial.hole)));

  playMany(trials, plays, packageFolder, rules.document());
  for (const Trial& trial : trials) {
    const double lacking = wantedClearRate(trial.hole) - clearRate(trial);
    const int size = rules.hole(trial.hole).value("draw_pile_count", DefaultPile);
    setDrawPile(rules, trial.hole, size + static_cast<int>(std::lround(lacking / RateOfACard)));
  }
}

// One layout a hole, as many at a time as there are holes.
void surveyLayouts(HoleRules rules, const std::string& packageFolder, int plays) {
  constexpr int LastLayout = 999;
  std::vector<int> layouts;
  for (int id = 0; id <= LastLayout; ++id) {
    if (std::ifstream(packageFolder + "/data/" + HoleLayouts::generatePath(id))) layouts.push_back(id);
  }
  for (std::size_t next = 0; next < layouts.size();) {
    const std::size_t first = next;
    std::vector<Trial> trials;
    for (int hole = FirstLimitedHole; hole <= LastHole && next < layouts.size(); ++hole, ++next) {
      rules.hole(hole) = {{"id", hole}, {"layouts", {layouts[next]}}, {"draw_pile_count", MoreThanEnough}};
      trials.push_back({.hole = hole, .skill = Skill::Beginner});
    }
    playMany(trials, plays, packageFolder, rules.document());
    for (std::size_t i = 0; i < trials.size(); ++i) {
      const auto draws = drawsOf(trials[i]);
      std::printf("%d %d %d\n", layouts[first + i], quantile(draws, 0.5), quantile(draws, 0.9));
    }
  }
}

std::vector<Trial> playAllHoles(const HoleRules& rules, const std::string& packageFolder, int plays) {
  std::vector<Trial> trials;
  for (int hole = 1; hole <= LastHole; ++hole) {
    for (std::size_t skill = 0; skill < Skill::All.size(); ++skill)
      trials.push_back({.hole = hole, .skill = skill});
  }
  playMany(trials, plays, packageFolder, rules.document());
  return trials;
}

void fitStars(HoleRules& rules, const std::vector<Trial>& trials) {
  constexpr double BelowSecond = 1.0 / 4, BelowThird = 7.0 / 8;
  constexpr int Step = 500, FirstStep = 100;
  for (int hole = 1; hole <= LastHole; ++hole) {
    const auto scores = scoresOf(trialOf(trials, hole, Skill::Fair));
    const int first = lowestClear(trials, hole) / FirstStep * FirstStep;
    const int second = std::max(first + Step, rounded(quantile(scores, BelowSecond), Step));
    const int third = std::max(second + Step, rounded(quantile(scores, BelowThird), Step));
    rules.hole(hole)["star_criteria"] = {first, second, third};
  }
}

namespace {

// False: it can't be made easier.
bool easeChallenge(Json& hole) {
  constexpr int ShortestRun = 2, PercentStep = 5;
  const std::string type = hole.value("challenge", "");
  const int param = hole.value("challenge_param", 0);
  const int eased = param - (type == HoleChallenge::DRAWLIMIT ? -1
                             : type == HoleChallenge::SCORE   ? PercentStep
                                                              : 1);
  if (param == 0 || eased < ShortestRun) return false;
  hole["challenge_param"] = eased;
  return true;
}

}  // namespace

void easeChallenges(HoleRules& rules, std::vector<Trial>& trials, const std::string& packageFolder) {
  constexpr double WantedShare = 0.8;
  const int plays = static_cast<int>(trials.front().results.size());
  for (;;) {
    std::vector<Trial> again;
    for (int hole = 1; hole <= LastHole; ++hole) {
      const Trial& fair = trialOf(trials, hole, Skill::Fair);
      const bool isHard = rateOf(fair, &HoleResult::isWon) < WantedShare * clearRate(fair);
      if (!isHard || !easeChallenge(rules.hole(hole))) continue;
      std::erase_if(trials, [hole](const Trial& trial) { return trial.hole == hole; });
      for (std::size_t skill = 0; skill < Skill::All.size(); ++skill)
        again.push_back({.hole = hole, .skill = skill});
    }
    if (again.empty()) return;
    playMany(again, plays, packageFolder, rules.document());
    trials.insert(trials.end(), again.begin(), again.end());
  }
}

void writeTable(HoleRules& rules, const std::vector<Trial>& trials, const std::string& file) {
  std::ofstream output(file);
  output << "# How the holes play\n\n"
            "Made by `autoplay tune`: a beginner, a fair and a good player (`tools/autoplay/Skill.h`) play "
            "each hole "
         << trials.front().results.size()
         << "\ntimes, without power-ups. Cleared: of a hundred tries. Score: the middle one of those that "
            "cleared the "
            "hole.\nWon: cleared with the challenge met.\n\n"
            "| Hole | Tableaus | Draw pile | Wanted | Cleared by beginner | fair | good | Score of beginner "
            "| fair | good "
            "| Stars at | | | Three stars: fair | good | Challenge | Won by beginner | fair | good |\n"
            "|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|:--|--:|--:|--:|\n";
  const auto percent = [](double rate) { return std::to_string(std::lround(rate * 100)); };
  for (int hole = 1; hole <= LastHole; ++hole) {
    const Json& entry = rules.hole(hole);
    const auto stars = entry.at("star_criteria").get<std::vector<int>>();
    output << "| " << hole << " | " << entry.at("layouts").size() << " | "
           << entry.value("draw_pile_count", DefaultPile) << " | " << percent(wantedClearRate(hole));
    for (std::size_t skill = 0; skill < Skill::All.size(); ++skill) {
      output << " | " << percent(clearRate(trialOf(trials, hole, skill)));
    }
    for (std::size_t skill = 0; skill < Skill::All.size(); ++skill) {
      output << " | " << quantile(scoresOf(trialOf(trials, hole, skill)), 0.5);
    }
    for (const int score : stars) output << " | " << score;
    for (const std::size_t skill : {Skill::Fair, Skill::Good}) {
      output << " | " << percent(rateAbove(trialOf(trials, hole, skill), stars.back()));
    }
    output << " | " << entry.value("challenge", "clearTab");
    if (entry.contains("challenge_param")) output << " " << entry.at("challenge_param");
    for (std::size_t skill = 0; skill < Skill::All.size(); ++skill) {
      output << " | " << percent(rateOf(trialOf(trials, hole, skill), &HoleResult::isWon));
    }
    output << " |\n";
  }
  if (!output.flush()) throw std::runtime_error("can't write " + file);
}
