#pragma once

#include "game/hole/challenges/HoleChallenge.h"

// A score above the target, seen when a card gives its points. It never fails.
class ScoreChallenge : public HoleChallenge {
 public:
  ScoreChallenge(PlayBoard& board, int target) : HoleChallenge(board), _target(target) {}

  void cardHit(const Card& card) override;
  void cardMulligan(const Card& /*card*/) override { readScore(); }

  Progress progress() const override { return {_lastScore, _target}; }
  std::string getMaxProgress() const override { return progress().text(); }

 private:
  void showProgress() override;
  void readScore();

  const int _target;
  int _lastScore = 0;
};
