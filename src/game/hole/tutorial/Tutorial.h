#pragma once

#include "framework/TimeMan.h"

class GameBoard;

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
};
