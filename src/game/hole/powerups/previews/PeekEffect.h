#pragma once

#include <memory>

#include "game/kit/effects/EffectBase.h"

class GameCard;

// A card's loop of two moves: one shows what a power-up would make of it, and after a short look the other
// takes that back. `stop` ends it as soon as the card is itself again.
class PeekEffect : public EffectBase {
 public:
  static constexpr double FLIP_TIME = 0.25;  // seconds of a move
  static constexpr double FLIP_BACK_PAUSE = 0.4, TIME_BETWEEN_FLIP = 1.5;
  static constexpr double CYCLE_TIME = 2 * FLIP_TIME + FLIP_BACK_PAUSE + TIME_BETWEEN_FLIP;

  void stop() override { _stopping = true; }

 protected:
  PeekEffect(const std::shared_ptr<GameCard>& card, std::initializer_list<std::string_view> properties,
             Callback<> onComplete);

  // fraction: of the move, up to 1.
  virtual void showMove(GameCard& card, double fraction, bool isMoveBack) = 0;
  virtual void pauseEnded(bool /*isMoveBack*/) {}
  virtual bool snapsBack() const { return false; }  // when it was stopped during its first move
  std::shared_ptr<GameCard> card() const;           // none when it has gone

 private:
  void animate(SceneNode& object, double seconds) override;

  double _secondsIntoMove = 0;
  double _pauseLeftSeconds = 0;  // below 0: the next move is already that old
  bool _isMoveBack = false;      // the move that runs, or that comes after the pause
  bool _stopping = false;
};
