#pragma once

#include "game/hole/powerups/premium/BoardWidePowerup.h"

// Removes every hazard from the tableau; the cards stay.
class AntiHazard : public BoardWidePowerup {
 public:
  explicit AntiHazard(PlayBoard& board);

 private:
  bool isTarget(const GameCard& card) const override;
  std::shared_ptr<PrevisAnimationBase> makePreview() override;
  void onItemArrived() override;
  void work() override;
  void finish();
  void markSlot();
};
