#pragma once

#include "game/hole/modes/GameBoardEffectPlacard.h"

class BezierTranslate;
class MultiplierLight;

// The placard of a scoring mode: its name, what cards are worth now, and the mode's light, which then flies
// to the top bar. It is used again whenever the mode starts.
class GameBoardEffectModePlacard : public GameBoardEffectPlacard {
 public:
  enum class Mode { Fire, Flawless, Tarvo };

  GameBoardEffectModePlacard(PlayBoard& board, Mode mode);
  void setUp() override;

  void hide(bool forceHide = false) override;

 private:
  void show() override;
  bool isWanted() const override;
  void placeParts();
  void sendMultiplier();
  void flyLightToScore();
  void onLightArrived();
  bool isModeOn() const;

  const Mode _mode;
  std::shared_ptr<VortImage> _cardsWorth;
  std::shared_ptr<MultiplierLight> _light;
  std::weak_ptr<BezierTranslate> _flight;
  std::weak_ptr<GenericEaser> _pulse, _subtextFade, _centring;
  bool _multiplierSent = false;
};
