#pragma once

#include <memory>

class GameBoard;
class HoleDescriptor;

// How a hole has ended, and the ways on from there.
struct HoleOutcome {
  explicit HoleOutcome(const GameBoard& board);

  std::shared_ptr<HoleDescriptor> hole;
  int score;  // as it is reported: cards left in the pile count only for a cleared hole
  int stars;
  bool hasMetChallenge, hasClearedAll;
  bool hasUnlockedHole, hasUnlockedCourse;

  bool isSuccess() const { return hasMetChallenge && hasClearedAll; }
  bool isWon() const { return isSuccess() && stars > 0; }
  bool givesLifeBack() const { return hasClearedAll && stars > 0; }

  // Without a life the player is offered more first, and goes to the map if none comes of it.
  void replay() const;
  // wantsNext: the cart drives on to the next hole, if this one was won.
  void leaveForMap(bool wantsNext) const;

 private:
  void announceWin() const;
  void backToMap(bool advances) const;
};
