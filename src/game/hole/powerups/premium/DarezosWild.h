#pragma once

#include "game/hole/powerups/premium/TargetedPowerup.h"

class GameBoard;
class GenericEaser;

// Joker's Wild: lays a joker on the discard pile, on which any card plays. Unused, the joker goes again.
class DarezosWild : public TargetedPowerup {
 public:
  explicit DarezosWild(GameBoard& board);

  bool canPlayCard(const Card& card = nullptr) const override;

 private:
  bool isTarget(const GameCard& card) const override;
  void arm() override;
  void onItemArrived() override;
  void actOnCard() override;
  void hide() override;

  bool isJokerInDiscard() const;
  void addJokerCard();
  void onJokerLanded();
  void landJoker();
  void removeJokerCard();

  GameBoard& _game;
  Card _jokerCard;
  std::weak_ptr<GenericEaser> _arrival;
  bool _hasLanded = false;
};
