#pragma once

#include <memory>

#include "game/hole/powerups/mega/MegaPowerupBase.h"
#include "game/hole/powerups/mega/ZapperHum.h"

class DarezoFigure;
class GameCard;
class GenericEaser;

// The mega power-up of the store: a darezo rises at the lower right and zaps free cards onto the discard
// pile, one after the other, whatever their values. He idles in the preview and while the board does not run,
// so his count may reach into the next tableau.
class DarezoRampage : public MegaPowerupBase {
 public:
  using MegaPowerupBase::MegaPowerupBase;

  void start(double powerLevel, bool inPreview) override;
  void endPreview() override;
  void setPaused(bool paused) override { _hum.setPaused(paused); }
  void stop() override;
  void cleanup() override;

 private:
  enum class State { Made, Rising, Standing, Leaving, Gone };

  void addFigure();
  void onRisen();
  bool mayZap() const;
  void cycle();
  void idle();
  void onAimed();
  void zap(const std::shared_ptr<GameCard>& card);
  void leave();
  void onLeft();

  State _state = State::Made;
  bool _previewing = false;
  bool _idling = false;
  int _cardsToZap = 0;
  std::shared_ptr<DarezoFigure> _figure;
  std::weak_ptr<GenericEaser> _rise, _lean;
  std::shared_ptr<GameCard> _target;
  ZapperHum _hum;
};
