// What every stop of the tour costs at 1920 x 1080, on the game's own thread and with a graphics driver that
// draws nothing: the slowest frame on the way there, with the tap before it (to reach: 16.7 ms, one frame),
// and a frame while the screen stands (4 ms). Each figure is the best of some rounds.
//
//   bench_tour [SCRIPT...]    with names, every stop of these scripts is listed

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <future>
#include <iostream>
#include <map>

#include "bench/Measure.h"
#include "drive/Aloud.h"
#include "drive/Line.h"
#include "drive/Script.h"
#include "drive/StandIn.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/loading/LoadingScreen.h"
#include "platform/core/BackgroundWork.h"

namespace {

constexpr int Rounds = 3, StandingFrames = 5, Listed = 5;
constexpr double OpeningGoalMs = 16.7, FrameGoalMs = 4;

struct Cost {
  double openingMs, frameMs;
  int line;  // of the script, in which the slowest frame came
};
using Costs = std::map<std::string, Cost>;

class FrameTimer {
 public:
  void attachTo(Session::Options& options) {
    options.beforeDevice.push_back([this](HostOptions& device) { device.services.work = _work; });
    options.timer = std::bind_front(&FrameTimer::time, this);
  }
  std::vector<double> takeFrames() { return std::exchange(_framesMs, {}); }

 private:
  // Game time runs far ahead of the real one here, so the other thread is waited for.
  void waitForWork() {
    std::promise<void> done;
    _work->post([&done] { done.set_value(); });
    done.get_future().wait();
  }

  void time(const std::function<void()>& work, bool isFrame) {
    waitForWork();
    if (LoadingScreen::isShown() || !KestrinTarvo::GameStage) return work();  // the start is bench/start's
    const double before = standIn().workMs;
    _pendingMs += measureMs(Threads::ThisOne, work);
    _pendingMs -= standIn().workMs - before;  // the server is none of the game
    if (isFrame) _framesMs.push_back(std::exchange(_pendingMs, 0));
  }

  std::shared_ptr<BackgroundWork> _work = std::make_shared<BackgroundWork>(1);
  std::vector<double> _framesMs;
  double _pendingMs = 0;
};

void walk(const std::string& scriptFile, std::FILE* results) {
  FrameTimer timer;
  Session::Options options{.width = 1920, .height = 1080, .packageFolder = PACKAGE};
  timer.attachTo(options);
  addSpeakers(options);  // the silent sound device reads its files on the game's thread
  addStandIn(options);
  Script script(options, std::cerr);
  std::ifstream lines(scriptFile);
  Cost cost{};
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    const bool isStop = line.starts_with("view ");
    isStop ? script.session().passFrames(StandingFrames) : script.execute(line);
    const std::vector<double> frames = timer.takeFrames();
    for (const double ms : frames) {
      if (ms > cost.openingMs) cost = {.openingMs = ms, .line = number};
    }
    if (!isStop) continue;
    std::fprintf(results, "%s %f %f %d\n", Line(line).word(1).c_str(), cost.openingMs,
                 frames.empty() ? 0 : median(frames), cost.line);
    cost = {};
  }
}

// The game's state is static: every script has a process of its own. False: it did not come to its end.
bool measure(const std::string& scriptFile, Costs& best) {
  std::FILE* const results = std::tmpfile();
  int status = 0;
  if (fork() == 0) {
    try {
      walk(scriptFile, results);
    } catch (const std::exception& error) {
      std::fprintf(stderr, "bench: %s: %s\n", scriptFile.c_str(), error.what());
      status = 1;
    }
    std::fflush(results);
    _exit(status);
  }
  wait(&status);
  std::rewind(results);
  char name[100];
  for (Cost cost{};
       std::fscanf(results, "%99s %lf %lf %d", name, &cost.openingMs, &cost.frameMs, &cost.line) == 4;) {
    Cost& known = best.emplace(scriptFile + " " + name, cost).first->second;
    if (cost.openingMs < known.openingMs) known = {cost.openingMs, known.frameMs, cost.line};
    known.frameMs = std::min(known.frameMs, cost.frameMs);
  }
  std::fclose(results);
  return status == 0;
}

void printSlowest(const char* title, const Costs& costs, double Cost::*figure, double goalMs,
                  std::size_t count) {
  std::vector<std::pair<std::string, Cost>> stops(costs.begin(), costs.end());
  std::ranges::sort(stops, std::greater(), [&](const auto& stop) { return stop.second.*figure; });
  const auto over =
      std::ranges::count_if(stops, [&](const auto& stop) { return stop.second.*figure > goalMs; });
  std::printf("%s: %td of %zu stops over %.1f ms\n", title, over, stops.size(), goalMs);
  stops.resize(std::min(stops.size(), std::max<std::size_t>(count, over)));
  for (const auto& [name, cost] : stops) {
    std::printf("  %6.1f ms  %s", cost.*figure, name.c_str());
    figure == &Cost::openingMs ? std::printf(" (line %d)\n", cost.line) : std::printf("\n");
  }
}

}  // namespace

int main(int argc, char** argv) {
  setenv("GALLIUM_NOOP", "1", 1);
  std::filesystem::current_path(TOUR);
  std::vector<std::string> scripts;
  for (int i = 1; i < argc; ++i) scripts.push_back(std::string(argv[i]) + ".drive");
  for (const auto& entry : std::filesystem::directory_iterator(".")) {
    if (argc == 1 && entry.path().extension() == ".drive") scripts.push_back(entry.path().filename());
  }
  Costs costs;
  bool isWhole = true;
  for (int round = 0; round < Rounds; ++round) {
    for (const std::string& script : scripts) isWhole &= measure(script, costs);
  }
  const std::size_t count = argc > 1 ? costs.size() : Listed;
  printSlowest("Opening", costs, &Cost::openingMs, OpeningGoalMs, count);
  printSlowest("Standing", costs, &Cost::frameMs, FrameGoalMs, count);
  return isWhole ? 0 : 1;
}
