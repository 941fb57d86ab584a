#pragma once

#include "game/hole/powerups/previews/PeekEffect.h"

// Flips a card to the suit that Flipside would give it, and back.
class FlipSuitChange : public PeekEffect {
 public:
  static std::shared_ptr<FlipSuitChange> flipSuitChange(const std::shared_ptr<GameCard>& card,
                                                        const Callback<>& onComplete = nullptr);

  FlipSuitChange(const std::shared_ptr<GameCard>& card, Callback<> onComplete);

 private:
  void showMove(GameCard& card, double fraction, bool isMoveBack) override;
  void ended() override;
  void showSuit(GameCard& card, bool flipped);

  int _startSuit;
  bool _isFlipped = false;
};
