#pragma once

#include <memory>

#include "game/hole/powerups/mega/MegaPowerupBase.h"

class GameCard;
class VortEmitter;

// The mega power-up under disco lights: the free cards dance, and each one that is tapped plays, whatever its
// value, until enough have gone. The board asks `isActive` and hands over the cards.
class CardsGoneWild : public MegaPowerupBase {
 public:
  using MegaPowerupBase::MegaPowerupBase;

  static bool isActive();
  static void sendCardToPinata(const std::shared_ptr<GameCard>& card);  // it has left the tableau

  void start(double powerLevel, bool inPreview) override;
  void stop() override;
  void cleanup() override;

 private:
  static std::shared_ptr<CardsGoneWild> running();
  void dance();
  void fly(const std::shared_ptr<GameCard>& card);

  bool _isActive = false;
  int _cardsCleared = 0;
  std::shared_ptr<VortEmitter> _discoLights;
};
