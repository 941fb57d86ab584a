#pragma once

#include <memory>

#include "game/hole/modes/TopBarMessageQueue.h"
#include "platform/core/Callback.h"

class GameBoard;

// What the scoring modes look and sound like. For now their sounds and the lights of the top bar; flames,
// vignette and placards are still to come.
class GameBoardEffects : public Object {
 public:
  explicit GameBoardEffects(GameBoard& board) : _board(board) {}  // owns this

  void startFireMode();
  void endFireMode() { updateHUDLight(); }
  void startFlawlessMode();
  void endFlawlessMode() { updateHUDLight(); }
  void startTarvoMode() {}
  void endTarvoMode() { updateHUDLight(); }
  void updateHUDLight();

  void startVortEmitter() {}  // flames before Fire mode
  void showFlawlessVignette(double /*level*/) {}

  void startSuperStreak(int /*streak*/, bool /*bonus*/) {}
  void triggerChallengeComplete();  // the reward: some cards become critter cards

  // The messages at the top of the board: see TopBarMessageQueue. After `stop` every message is refused.
  int addToQueue(const Callback<>& startFunction, const Callback<>& stopFunction = nullptr,
                 int priority = TopBarMessageQueue::LOW_PRIORITY);
  void removeFromQueue(int id);
  bool isQueueObjectShowing(int id) const;
  void clearQueue();

  void pause() {}
  void unpause() {}
  void stop();

 private:
  GameBoard& _board;
  std::shared_ptr<TopBarMessageQueue> _topBarQueue = make<TopBarMessageQueue>();
};
