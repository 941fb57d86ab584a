#pragma once

#include <memory>

class HoleDescriptor;

// How the hole on the board stands, or how it has ended. Whether it counts as won, and what that earns, is
// answered here and nowhere else:
//
//   if (board.outcome().isWon()) openNextHole();
struct HoleOutcome {
  std::shared_ptr<HoleDescriptor> hole;
  bool hasClearedAll;    // every tableau
  bool hasMetChallenge;  // also without one
  int score;             // cards left in the draw pile count only for a cleared hole
  int starsByScore;      // whatever became of the challenge
  bool hasUnlockedHole, hasUnlockedCourse;
  bool hasCostLife;

  bool isSuccess() const { return hasClearedAll && hasMetChallenge; }
  bool isWon() const { return stars() > 0; }
  int stars() const { return isSuccess() ? starsByScore : 0; }
  bool givesLifeBack() const { return hasClearedAll && starsByScore > 0 && hasCostLife; }
};
