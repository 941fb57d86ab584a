#pragma once

#include <memory>

#include "game/hole/modes/TopBarMessageQueue.h"
#include "platform/core/Callback.h"

class BackgroundTint;
class FlameWall;
class FlawlessVignette;
class PlayBoard;
class GameBoardEffectModePlacard;

// What the scoring modes of a hole look and sound like: flames, vignette, tinted scenery, placards and the
// lights of the top bar. When a mode starts or ends is the board's matter. It also keeps the hole's queue of
// messages for everybody else.
class GameBoardEffects : public Object {
 public:
  explicit GameBoardEffects(PlayBoard& board) : _board(board) {}  // owns this
  void setUp() override;

  // A mode's light comes on when it has flown from its placard to the top bar.
  void startFireMode();
  void endFireMode();
  void startFlawlessMode();
  void endFlawlessMode();
  void startTarvoMode();
  void endTarvoMode();
  void updateHUDLight();  // by the modes that hold now

  // On the way to a mode.
  void startFireEmitter();
  void showFlawlessVignette(double alpha);

  void startSuperStreak(int streak, bool bonus);  // bonus: the meter has filled; else the streak is over
  void triggerChallengeComplete();                // with its reward: some cards become critter cards

  // The messages at the top of the board: see TopBarMessageQueue. After `stop` every message is refused.
  int addToQueue(const Callback<>& startFunction, const Callback<>& stopFunction = nullptr,
                 int priority = TopBarMessageQueue::LOW_PRIORITY);
  void removeFromQueue(int id);
  bool isQueueObjectShowing(int id) const;
  void clearQueue();

  void pause();
  void unpause();
  void stop();  // at the end of the hole

  bool areFlamesBurning() const;

 private:
  void onFlamesOut();
  void giveChallengeReward();

  PlayBoard& _board;
  std::shared_ptr<BackgroundTint> _tint;
  std::shared_ptr<FlawlessVignette> _vignette;
  std::shared_ptr<FlameWall> _flames;
  std::shared_ptr<GameBoardEffectModePlacard> _firePlacard, _flawlessPlacard, _tarvoPlacard;
  std::shared_ptr<TopBarMessageQueue> _topBarQueue;
};
