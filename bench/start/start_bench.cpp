// How long a player waits for the game: from the start of the program until the loading screen goes, in a
// window of 1920 x 1080 without a display. The splash, which stands for its 3.5 s whatever the game does, is
// left out. To reach: 2 s. On a busy machine only the processor time of the game's thread says anything.

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "bench/Measure.h"
#include "game/app/KestrinTarvoMobile.h"
#include "platform/core/DebugOutput.h"
#include "platform/window/GameWindow.h"

namespace {

using SteadyClock = std::chrono::steady_clock;

constexpr double GoalSeconds = 2;

class StartingGame : public KestrinTarvoMobile {
 public:
  SteadyClock::time_point isLoadedAt;

 protected:
  void start() override { init(); }
  void enterGame() override {
    isLoadedAt = SteadyClock::now();
    exit();
  }
};

}  // namespace

int main() {
  const auto begin = SteadyClock::now();
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  setenv("ALSOFT_DRIVERS", "null", 1);
  captureDebugOutput([](std::string_view) {});
  GameWindow window({.title = "bench_start",
                     .width = 1920,
                     .height = 1080,
                     .userFolder = std::filesystem::temp_directory_path() / "bench_start",
                     .packageFolder = PACKAGE_FOLDER});
  const auto game = make<StartingGame>();
  window.run();
  const double threadSeconds = processorMs(Threads::ThisOne) / 1000;
  game->leave();
  std::printf("start  %.2f s (goal %.0f)\n", std::chrono::duration<double>(game->isLoadedAt - begin).count(),
              GoalSeconds);
  std::printf("       %.2f s of processor time on the game's thread\n", threadSeconds);
}
