#pragma once

#include "game/hole/modes/GameBoardEffectPlacard.h"

class VortEmitter;
class VortTextRendered;

// The placard of one super streak, its length written on a pair of card backs. For a fill of the streak meter
// it also shows the points, which then fly to the score; the meter has paid them already.
class GameBoardEffectSuperStreakPlacard : public GameBoardEffectPlacard {
 public:
  // isFill: the meter has filled; else the streak is over.
  GameBoardEffectSuperStreakPlacard(PlayBoard& board, int streak, bool isFill);
  void setUp() override;

 private:
  std::shared_ptr<VortElementContainer> addCardBacks();
  void addPointsText();
  void show() override;
  void bypassDisplay() override;
  void showPoints();
  void pointsShown();
  void flyPointsToScore();
  void pointsArrived();

  const int _streak;
  const bool _isFill;
  std::shared_ptr<VortTextRendered> _cardBonus;
  double _textScale = 1;                  // of the points
  std::shared_ptr<VortElement> _carrier;  // leads the trail
  std::weak_ptr<VortEmitter> _trail;      // it keeps the placard until its last star has gone
};
