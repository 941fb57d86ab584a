#include <chrono>
#include <cstdio>
#include <string>

#include "autoplay/PracticeGround.h"
#include "autoplay/Soak.h"
#include "platform/core/DebugOutput.h"

int main(int, char** argv) {
  captureDebugOutput([](std::string_view) {});
  if (std::string(argv[1]) == "soak") {
    Soak soak(argv[2], std::stoul(argv[3]));
    const auto begin = std::chrono::steady_clock::now();
    try {
      soak.play(std::stoi(argv[4]));
    } catch (const std::exception& fault) {
      std::printf("fault: %s\n", fault.what());
    }
    std::printf("cleared %d incidents %d s %.1f\n", soak.holesCleared(), soak.incidents(),
                std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
    return 0;
  }
  PracticeGround ground(argv[1], std::stoi(argv[2]));
  for (const int hole : {1, 5, 20, 40, 60, 90}) {
    for (const Skill& skill : Skill::All) {
      const int plays = std::stoi(argv[3]);
      const auto begin = std::chrono::steady_clock::now();
      int cleared = 0;
      double score = 0, seconds = 0, drawn = 0;
      for (int i = 0; i < plays; ++i) {
        const auto r = ground.play(hole, skill, 1000 + i);
        cleared += r.isCleared;
        score += r.isCleared ? r.score : 0;
        seconds += r.seconds;
        drawn += r.cardsDrawn;
      }
      const double ms =
          std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
      std::printf("%d %s cleared %.2f score %.0f seconds %.0f drawn %.1f  ms %.1f\n", hole, skill.name.data(),
                  1.0 * cleared / plays, score / std::max(1, cleared), seconds / plays, drawn / plays,
                  ms / plays);
      std::fflush(stdout);
    }
  }
}
