#pragma once

#include "game/hole/powerups/premium/BoardWidePowerup.h"

// Throws all cards of the tableau into the air; they fall back into their places with each other's faces. All
// else stays with the place: hazards, locks, and which side is up.
class Shuffle : public BoardWidePowerup {
 public:
  explicit Shuffle(PlayBoard& board);

  bool available() const override { return true; }
  bool canPlayCard(const Card& card = nullptr) const override;

 private:
  bool isTarget(const GameCard& /*card*/) const override { return true; }
  std::shared_ptr<PrevisAnimationBase> makePreview() override;
  bool waitsForCritters() const override { return true; }
  void work() override;
  void onCardAtTop();
  void dealFaces();
  void fall(const Card& card);
  void onCardLanded();

  PreviewCards::List _cards;
  std::size_t _cardsInTheAir = 0;
};
