/*
 * Spreads the plays of many trials over several processes and gathers the results in the trials. A
 * worker writes its entries to a temporary file that was opened before the fork, and the parent
 * reads them back when all workers have ended. Seeds depend on the hole and the number of the play
 * but not on the worker, so the number of processes doesn't change a result.
 */
#include "autoplay/PlayMany.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <stdexcept>

#include "autoplay/Processes.h"
#include "game/core/settings/GameSettings.h"
#include "platform/data/ValueCodec.h"

namespace {

// Written and read as raw bytes by the same program, so it must stay free of pointers, strings and
// containers.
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
    // Hole 2 with firstSeed 1 starts at 2000007, and its play 5 gets 2000012. Holes keep apart
    // while firstSeed plus the plays stays below SeedsOfAHole.
    const std::uint64_t firstSeed = trials[i].hole * SeedsOfAHole + practice.firstSeed;
    // Of 3 workers, number 1 takes the plays 1, 4, 7 and so on.
    for (int play = first; play < practice.plays; play += step) {
      const std::uint64_t seed = firstSeed + play;
      const Skill& skill = Skill::All[trials[i].skill];
      const Entry entry{i, play, ground.play(trials[i].hole, skill, seed, trials[i].pursuesChallenge)};
      if (std::fwrite(&entry, sizeof entry, 1, output) != 1) throw std::runtime_error("can't write results");
    }
  }
}

}  // namespace

Practice Practice::forFitting() const {
  constexpr int FirstDeal = 500000;
  Practice fitting = *this;
  fitting.firstSeed = FirstDeal;
  return fitting;
}

Practice Practice::withNewDeals(double part) {
  // Moves this practice on as well, so that the next call starts further along. With 100 plays
  // from seed 1, a part of 0.25 gives 25 plays from 101, and the next round starts at 201.
  firstSeed += plays;
  Practice round = *this;
  round.plays = static_cast<int>(std::ceil(part * plays));
  return round;
}

void playMany(std::vector<Trial>& trials, const Practice& practice, const Json& rules) {
  // No more workers than plays, as the rest would have nothing to do; the inner max keeps the
  // upper bound from falling below 1.
  const int workers = std::clamp(practice.processes, 1, std::max(1, practice.plays));
  std::vector<std::FILE*> outputs;
  for (int worker = 0; worker < workers; ++worker) {
    outputs.push_back(std::tmpfile());
    if (!outputs.back()) throw std::runtime_error("no room for results");
  }
  const auto failed = runInProcesses(workers, workers, [&](int worker) {
    work(trials, practice, rules, worker, workers, outputs[static_cast<std::size_t>(worker)]);
  });

  for (Trial& trial : trials) trial.results.resize(static_cast<std::size_t>(practice.plays));
  for (std::FILE* const output : outputs) {
    // The children share the file position with the parent, so it stands at the end of what they
    // wrote.
    std::rewind(output);
    for (Entry entry; std::fread(&entry, sizeof entry, 1, output) == 1;) {
      trials[entry.trial].results[static_cast<std::size_t>(entry.play)] = entry.result;
    }
    std::fclose(output);
  }
  if (!failed.empty()) throw std::runtime_error("a player's process has failed");
}
