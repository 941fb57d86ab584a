#pragma once

#include <algorithm>

#include "game/hole/challenges/HoleChallenge.h"

// No more than so many draws in a row. It is met from the start; one draw too many loses it for good, and
// without a word.
class DrawLimitChallenge : public HoleChallenge {
 public:
  DrawLimitChallenge(PlayBoard& board, int target) : HoleChallenge(board), _target(target) {}

  void cardPlayed(const Card& /*card*/) override { count(0); }
  void cardDrawn(bool /*error*/, const Card& /*card*/) override { count(_draws + 1); }
  void cardMulligan(const Card& card) override;

  bool isMet() const override { return _draws <= _target || HoleChallenge::isMet(); }
  bool hasFailed() const override { return !isMet(); }
  Progress progress() const override { return {std::max(0, _draws), _target}; }

 private:
  std::shared_ptr<ChallengeUI> buildUI(const std::string& description) override;
  void count(int draws);

  const int _target;
  int _draws = -1;  // before the hole's first play, one draw is free
};
