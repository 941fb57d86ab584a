#pragma once

#include "game/hole/powerups/previews/PeekEffect.h"

class VortImage;

// Lifts a discard like the page of a book, over its shadow, and lays it down again.
class MulliganFlip : public PeekEffect {
 public:
  static std::shared_ptr<MulliganFlip> mulliganFlip(const std::shared_ptr<GameCard>& card,
                                                    const Callback<>& onComplete = nullptr);

  MulliganFlip(const std::shared_ptr<GameCard>& card, Callback<> onComplete);
  void setUp() override;

 private:
  void showMove(GameCard& card, double fraction, bool isMoveBack) override;
  void pauseEnded(bool isMoveBack) override;
  bool snapsBack() const override { return true; }
  void ended() override;

  std::shared_ptr<VortImage> _shadow;
};
