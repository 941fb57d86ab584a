#pragma once

#include "autoplay/Player.h"

class GameBoard;
class Session;

// Makes a good player's moves in the hole in play with real taps. Does what a lesson asks, and spends the
// power-up in the store's pocket when no card plays. A tap that cannot reach its aim is left out.
//
//   while (!board->GameOver) session.passSeconds(hands.playToWin(*board));
class HoleByTaps {
 public:
  explicit HoleByTaps(Session& session) : _session(session), _player(Skill::All[Skill::Good], 1) {}

  // One tap at most. Both answer the seconds until the next.
  double playToWin(GameBoard& board);
  double playToLose(GameBoard& board);  // draws, and plays no card

 private:
  bool attend(GameBoard& board);
  void followLesson();
  void aimPowerup(GameBoard& board);
  bool takeGift(GameBoard& board);
  void draw(GameBoard& board);

  Session& _session;
  Player _player;
  bool _hasTakenGift = false;  // since the last draw: it may have found no use
};
