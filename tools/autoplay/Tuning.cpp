#include "autoplay/Tuning.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <stdexcept>

namespace {

constexpr int SmallestPile = 12, LargestPile = 50;  // a larger one brings no points for cards that are left
constexpr int HolesPerCourse = 18;

// They teach something, and are to be cleared while one learns.
constexpr int Lessons[] = {1, 2, 6, 8, 10, 14, 18, 22, 40, 41, 42, 44, 62};

std::vector<int> scoresOf(const Trial& trial, bool clearedOnly) {
  std::vector<int> scores;
  for (const HoleResult& result : trial.results) {
    if (result.isCleared) scores.push_back(result.score);
    if (!result.isCleared && !clearedOnly) scores.push_back(0);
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

double clearRate(const Trial& trial) {
  const auto cleared = std::count_if(trial.results.begin(), trial.results.end(),
                                     [](const HoleResult& result) { return result.isCleared; });
  return static_cast<double>(cleared) / static_cast<double>(trial.results.size());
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

}  // namespace

double wantedClearRate(int hole) {
  constexpr int LastEasyHole = 10;
  constexpr double Easy = 0.92, Hard = 0.4, Breather = 0.12;
  const double way = std::max(0.0, static_cast<double>(hole - LastEasyHole) / (LastHole - LastEasyHole));
  const bool isLesson = std::find(std::begin(Lessons), std::end(Lessons), hole) != std::end(Lessons);
  const bool isFirstOrMiddle = hole % (HolesPerCourse / 2) == 1;
  return std::min(Easy, Easy - way * (Easy - Hard) + (isLesson || isFirstOrMiddle ? Breather : 0));
}

// How many cards a player has to draw hardly depends on how many there are. So each hole is played with more
// than enough, and the draws tell what would have sufficed.
void fitDrawPiles(HoleRules& rules, const std::string& packageFolder, int plays) {
  constexpr int MoreThanEnough = 90;
  HoleRules generous = rules;
  std::vector<Trial> trials;
  for (int hole = 1; hole <= LastHole; ++hole) {
    generous.hole(hole)["draw_pile_count"] = MoreThanEnough;
    trials.push_back({.hole = hole, .skill = Skill::Beginner});
  }
  playMany(trials, plays, packageFolder, generous.document());

  for (const Trial& trial : trials) {
    std::vector<int> draws;
    for (const HoleResult& result : trial.results) {
      draws.push_back(result.isCleared ? result.cardsDrawn : MoreThanEnough);
    }
    std::sort(draws.begin(), draws.end());
    const int needed = quantile(draws, wantedClearRate(trial.hole));
    if (needed < SmallestPile || needed > LargestPile) {
      std::printf("hole %d should have other layouts: they want %d cards to draw\n", trial.hole, needed);
    }
    rules.hole(trial.hole)["draw_pile_count"] = std::clamp(needed, SmallestPile, LargestPile);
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
  constexpr double OneInEight = 1.0 / 8;
  constexpr int Step = 500, FirstStep = 100;
  for (int hole = 1; hole <= LastHole; ++hole) {
    const Trial& good = trialOf(trials, hole, Skill::Good);
    const int first = good.results.front().leastScore / FirstStep * FirstStep;
    const int third =
        std::max(first + 2 * Step, rounded(quantile(scoresOf(good, false), 1 - OneInEight), Step));
    const int typical = rounded(quantile(scoresOf(trialOf(trials, hole, Skill::Fair), true), 0.5), Step);
    const int second = std::clamp(typical, first + Step, third - Step);
    rules.hole(hole)["star_criteria"] = {first, second, third};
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
            "hole.\n\n"
            "| Hole | Tableaus | Draw pile | Wanted | Cleared by beginner | fair | good | Score of beginner "
            "| fair | good "
            "| Stars at | | | Three stars: fair | good |\n"
            "|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|\n";
  const auto percent = [](double rate) { return std::to_string(std::lround(rate * 100)); };
  for (int hole = 1; hole <= LastHole; ++hole) {
    constexpr int DefaultPile = 30;
    const Json& entry = rules.hole(hole);
    const auto stars = entry.at("star_criteria").get<std::vector<int>>();
    output << "| " << hole << " | " << entry.at("layouts").size() << " | "
           << entry.value("draw_pile_count", DefaultPile) << " | " << percent(wantedClearRate(hole));
    for (std::size_t skill = 0; skill < Skill::All.size(); ++skill) {
      output << " | " << percent(clearRate(trialOf(trials, hole, skill)));
    }
    for (std::size_t skill = 0; skill < Skill::All.size(); ++skill) {
      output << " | " << quantile(scoresOf(trialOf(trials, hole, skill), true), 0.5);
    }
    for (const int score : stars) output << " | " << score;
    for (const std::size_t skill : {Skill::Fair, Skill::Good}) {
      output << " | " << percent(rateAbove(trialOf(trials, hole, skill), stars.back()));
    }
    output << " |\n";
  }
  if (!output.flush()) throw std::runtime_error("can't write " + file);
}
