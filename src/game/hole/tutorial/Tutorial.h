#pragma once

#include <memory>
#include <vector>

#include "framework/TimeMan.h"

class GameBoard;
class VortElement;

// The lessons within a hole. There are none yet.
class Tutorial {
 public:
  Tutorial() = delete;
  // Before the first deal; it goes on at once where there is nothing to show.
  static void startIntro(GameBoard& /*board*/, const Callback<>& onContinue) { onContinue(); }
  static void setupTutorial(GameBoard& /*board*/) {}
  // True: a lesson is shown. Play goes on all the same.
  static bool startTutorial(GameBoard& /*board*/, const Callback<>& onContinue) {
    TimeMan::callAfterNextFrame(onContinue);
    return false;
  }

  // Over the free slot: the first card has landed in it, or has bounced off.
  using Highlights = std::vector<std::shared_ptr<VortElement>>;
  static void showFreePowerupTutorial(const Highlights& /*highlightedThings*/) {}
  static void showFreePowerupOverflowTutorial(const Highlights& /*highlightedThings*/) {}
};
