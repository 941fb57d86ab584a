#pragma once

#include "game/hole/challenges/HoleChallenge.h"

// A run without a mistake that is long enough for Flawless mode. It fails when too few cards are left for
// one.
class FlawlessChallenge : public HoleChallenge {
 public:
  using HoleChallenge::HoleChallenge;

  void cardPlayed(const Card& card) override;
  void mistake() override;
  void cardDrawn(bool error, const Card& card) override;
  void cardMulligan(const Card& /*card*/) override { showProgress(); }

  Progress progress() const override;
  std::string getMaxProgress() const override { return Progress{_bestRun, progress().target}.text(); }
  bool challengeCriteriaCanBeMet() const override { return hasCardsToCome(progress().missing()); }

 private:
  int _bestRun = 0;
};
