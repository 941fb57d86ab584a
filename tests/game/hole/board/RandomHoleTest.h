#pragma once

#include <cstdlib>
#include <random>

#include "BoardTest.h"

// Holes that chance makes and plays, each the same whenever its number comes. Set BOARD_HOLES for a long run,
// BOARD_FIRST to begin with a later one.
class RandomHoleTest : public BoardTest {
 protected:
  explicit RandomHoleTest(int usualHoles) : holes(setting("BOARD_HOLES", usualHoles)) {}

  void startChance(int hole) {
    random.seed(static_cast<unsigned>(hole));
    Platform::the().random = std::make_shared<SeededRandom>(hole);
  }
  int upTo(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
  bool chance(int percent) { return upTo(100) < percent; }

  std::mt19937 random;
  const int holes, firstHole = setting("BOARD_FIRST", 0);

 private:
  static int setting(const char* name, int fallback) {
    const char* const text = std::getenv(name);
    return text ? std::atoi(text) : fallback;
  }
};
