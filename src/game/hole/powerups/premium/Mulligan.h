#pragma once

#include "game/hole/powerups/premium/BoardWidePowerup.h"

class GameBoard;

// Takes back the last move. Its preview lifts the open discards and shows the cards that will be open then.
class Mulligan : public BoardWidePowerup {
 public:
  explicit Mulligan(GameBoard& board);
  void setUp() override;

  bool available() const override;
  bool canPlayCard(const Card& card = nullptr) const override;
  void cleanup() override;

 private:
  bool isTarget(const GameCard& /*card*/) const override { return false; }
  void addPile(bool leftDiscard);
  void showBeneath(const Card& top, const Card& previous);
  std::shared_ptr<PrevisAnimationBase> makePreview() override;
  void onItemArrived() override;
  void work() override;

  GameBoard& _game;
  std::vector<Card> _shownBeneath;
};
