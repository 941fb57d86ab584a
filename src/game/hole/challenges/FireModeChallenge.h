#pragma once

#include "game/hole/challenges/PolledChallenge.h"

// Playing fast enough for Fire mode. Its progress is the nearness in percent; it never fails.
class FireModeChallenge : public PolledChallenge {
 public:
  using PolledChallenge::PolledChallenge;

  Progress progress() const override { return {_percent, Whole}; }
  std::string getMaxProgress() const override { return std::to_string(_bestPercent) + "%"; }

 private:
  static constexpr int Whole = 100;

  void check() override;

  int _percent = 0, _bestPercent = 0;
};
