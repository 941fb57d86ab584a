#pragma once

#include <cstdint>
#include <string>

#include "autoplay/Skill.h"
#include "drive/Session.h"

struct HoleResult {
  bool isCleared = false;
  bool isMet = false;   // the challenge
  bool isWon = false;   // both
  int score = 0;        // in all, with the points for cards that were left
  int playedScore = 0;  // without them, as a score challenge counts
  int leastScore = 0;   // that clearing the hole can bring
  int cardsDrawn = 0;
  int giftsSpent = 0;  // free power-ups
  double seconds = 0;  // of play
  // How often each mode was entered.
  int fires = 0, flawlessRuns = 0, tarvos = 0;
  double partWhenMet = 1;  // of the hole's cards that were gone when the challenge was met
};

// Plays holes on the game's own board, without a picture, as fast as it goes:
//
//   PracticeGround ground("build/release/package");
//   const HoleResult result = ground.play(30, Skill::All[Skill::Fair], seed);
//
// A hole begins as the player's next one, and ends with the last card or when nothing more can be done.
class PracticeGround {
 public:
  // Few frames a second are faster; moves count at once, so that they hardly change a result.
  explicit PracticeGround(const std::string& packageFolder, int framesPerSecond = 10);

  HoleResult play(int hole, const Skill& skill, std::uint64_t seed, bool pursuesChallenge = true);

 private:
  void start(int hole, std::uint64_t seed);
  void step();

  Session _session;
  const int _framesPerSecond;
};
