#include "autoplay/PlayMany.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <exception>
#include <functional>
#include <stdexcept>
#include <thread>

#include "game/core/settings/GameSettings.h"
#include "platform/data/ValueCodec.h"

namespace {

struct Entry {
  std::size_t trial;
  int play;
  HoleResult result;
};

void work(const std::vector<Trial>& trials, int plays, const std::string& packageFolder, const Json& rules,
          int first, int step, std::FILE* output) {
  PracticeGround ground(packageFolder);
  GameSettings::parseHoleData(valueFromJson(rules["holes"]));
  for (std::size_t i = 0; i < trials.size(); ++i) {
    for (int play = first; play < plays; play += step) {
      const auto seed = static_cast<std::uint64_t>(play) + 1;
      const Entry entry{i, play, ground.play(trials[i].hole, Skill::All[trials[i].skill], seed)};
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

void playMany(std::vector<Trial>& trials, int plays, const std::string& packageFolder, const Json& rules) {
  const int workers =
      std::clamp(static_cast<int>(std::thread::hardware_concurrency()), 1, std::max(1, plays));
  std::fflush(nullptr);
  std::vector<std::pair<pid_t, std::FILE*>> children;
  for (int worker = 0; worker < workers; ++worker) {
    std::FILE* output = std::tmpfile();
    if (!output) throw std::runtime_error("no room for results");
    const pid_t process = fork();
    if (process < 0) throw std::runtime_error("can't start a process");
    if (process == 0) runChild([&] { work(trials, plays, packageFolder, rules, worker, workers, output); });
    children.emplace_back(process, output);
  }

  for (Trial& trial : trials) trial.results.resize(static_cast<std::size_t>(plays));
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
