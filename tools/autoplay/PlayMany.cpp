#include "autoplay/PlayMany.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <exception>
#include <functional>
#include <stdexcept>

#include "game/core/settings/GameSettings.h"
#include "platform/data/ValueCodec.h"

namespace {

struct Entry {
  std::size_t trial;
  int play;
  HoleResult result;
};

void work(const std::vector<Trial>& trials, const Practice& practice, const Json& rules, int first, int step,
          std::FILE* output) {
  PracticeGround ground(practice.packageFolder);
  GameSettings::parseHoleData(valueFromJson(rules["holes"]));
  for (std::size_t i = 0; i < trials.size(); ++i) {
    // Holes of their own deals, or one lucky seed would flatter them all.
    constexpr std::uint64_t SeedsOfAHole = 1000003;
    const std::uint64_t firstSeed = trials[i].hole * SeedsOfAHole + practice.firstSeed;
    for (int play = first; play < practice.plays; play += step) {
      const std::uint64_t seed = firstSeed + play;
      const Skill& skill = Skill::All[trials[i].skill];
      const Entry entry{i, play, ground.play(trials[i].hole, skill, seed, trials[i].pursuesChallenge)};
      if (std::fwrite(&entry, sizeof entry, 1, output) != 1) throw std::runtime_error("can't write results");
    }
  }
}

[[noreturn]] void runChild(const std::function<void()>& job) {
  int status = 0;
  try {
    job();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "autoplay: %s\n", error.what());
    status = 1;
  }
  std::fflush(nullptr);
  _exit(status);  // nothing of the parent's is to be ended here
}

}  // namespace

Practice Practice::forFitting() const {
  constexpr int FirstDeal = 500000;
  Practice fitting = *this;
  fitting.firstSeed = FirstDeal;
  return fitting;
}

Practice Practice::withNewDeals(double part) {
  firstSeed += plays;
  Practice round = *this;
  round.plays = static_cast<int>(std::ceil(part * plays));
  return round;
}

void playMany(std::vector<Trial>& trials, const Practice& practice, const Json& rules) {
  const int workers = std::clamp(practice.processes, 1, std::max(1, practice.plays));
  std::fflush(nullptr);
  std::vector<std::pair<pid_t, std::FILE*>> children;
  for (int worker = 0; worker < workers; ++worker) {
    std::FILE* output = std::tmpfile();
    if (!output) throw std::runtime_error("no room for results");
    const pid_t process = fork();
    if (process < 0) throw std::runtime_error("can't start a process");
    if (process == 0) runChild([&] { work(trials, practice, rules, worker, workers, output); });
    children.emplace_back(process, output);
  }

  for (Trial& trial : trials) trial.results.resize(static_cast<std::size_t>(practice.plays));
  bool isWhole = true;
  for (const auto& [process, output] : children) {
    int status = 0;
    waitpid(process, &status, 0);
    isWhole = isWhole && WIFEXITED(status) && WEXITSTATUS(status) == 0;
    std::rewind(output);
    for (Entry entry; std::fread(&entry, sizeof entry, 1, output) == 1;) {
      trials[entry.trial].results[static_cast<std::size_t>(entry.play)] = entry.result;
    }
    std::fclose(output);
  }
  if (!isWhole) throw std::runtime_error("a player's process has failed");
}
