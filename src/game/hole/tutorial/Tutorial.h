#pragma once

#include <memory>
#include <vector>

#include "platform/core/Callback.h"

class GameBoard;
class VortElement;

// The lessons within a hole: which one is due, from the hole, the tableau, the settings and what the player
// has seen. The board asks at three points of a tableau's start. A lesson never holds the hole back: play
// begins under its message (TutorialDialog).
class Tutorial {
 public:
  Tutorial() = delete;

  // The first tableau: before the piles slide in; when they stand (it goes on at once where there is no
  // introduction); when the cards are made, but not dealt.
  static void hideDrawPile(GameBoard& board);
  static void startIntro(GameBoard& board, const Callback<>& onContinue);
  static void setupTutorial(GameBoard& board);
  // Every tableau, when its cards lie. True: a lesson is shown. onContinue follows some frames later.
  static bool startTutorial(GameBoard& board, const Callback<>& onContinue);
  // The hole ends: what is still shown goes.
  static void stop();

  // Over the free slot: the first card has landed in it, or has bounced off.
  using Highlights = std::vector<std::shared_ptr<VortElement>>;
  static void showFreePowerupTutorial(const Highlights& highlightedThings);
  static void showFreePowerupOverflowTutorial(const Highlights& highlightedThings);
};
