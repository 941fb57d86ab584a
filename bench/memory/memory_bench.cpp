// What the program holds in the machine while a logged-in player goes from the map through hole after hole,
// at 1920 x 1080. To reach: 300 MB, and the same figures whenever the same hole comes round. The software
// driver leaves out the pixels; it keeps its textures in the program's own memory, so they count. So does the
// sound, which is really mixed.

#include <GLES2/gl2.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <iostream>

#include "drive/Aloud.h"
#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/StandIn.h"
#include "framework/TimeMan.h"
#include "platform/core/Memory.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/gpu/Gpu.h"

namespace {

constexpr int Holes = 200;
constexpr int Round = 20;  // holes, spread over all courses

void run(Script& script, std::initializer_list<std::string> lines) {
  for (const std::string& line : lines) script.execute(line);
}

void playHole(Script& script, int id) {
  run(script, {"link zinder://hole?id=" + std::to_string(id), "wait screen hole", "win",
               "wait dialogs contains HoleScoreScreen", "seconds 5", "tap back", "seconds 1"});
  if (describeGame()["dialogs"] == Json::array({"PushEnrollDialog"})) run(script, {"tap no"});
  run(script, {"wait screen map", "seconds 3"});
}

double heldMb() {
  return static_cast<double>(memoryInUse()) / 1e6;
}

void report(int holes, double peakMb) {
  std::printf("%5d %9.1f %9.0f %9d %10d %6d %7d\n", holes, heldMb(), peakMb,
              Platform::the().gpu->context()->counts.textures, TimeMan::frameListenerCount(),
              TimeMan::pendingCallCount(), Platform::the().timers->runningCount());
  std::fflush(stdout);
}

}  // namespace

int main() try {
  setenv("LP_NO_RAST", "1", 1);
  double peakMb = 0;
  Session::Options options{.width = 1920, .height = 1080, .packageFolder = PACKAGE, .hurries = true};
  options.timer = [&peakMb](const auto& work, bool) {
    work();
    glFinish();  // as a display would make it wait
    peakMb = std::max(peakMb, heldMb());
  };
  addStandIn(options);
  addSpeakers(options);
  Script script(options, std::cerr);
  run(script, {R"(player {"hole": 91, "seen": "all"})", "login Ann", "offers 0 -1", "play", "wait screen map",
               "seconds 3"});
  std::puts("holes   held MB   peak MB  textures  listeners  calls  timers");
  for (int holes = 1; holes <= Holes; ++holes) {
    playHole(script, 11 + 4 * (holes % Round));
    if (holes % Round == 0) report(holes, std::exchange(peakMb, 0));
  }
} catch (const std::exception& error) {
  std::fprintf(stderr, "bench: %s\n", error.what());
  return 1;
}
