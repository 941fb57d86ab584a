#pragma once

#include "game/hole/challenges/HoleChallenge.h"

// Clearing every tableau, which holes without another objective ask for. The end of the hole is its fanfare.
class ClearTableauChallenge : public HoleChallenge {
 public:
  using HoleChallenge::HoleChallenge;

  void setUp() override;  // reads the board's hole

  void roundComplete(int roundNum) override;
  Progress progress() const override { return _tableaus; }
  std::string getMaxProgress() const override { return _tableaus.text(); }

 private:
  std::shared_ptr<ChallengeUI> buildUI(const std::string& description) override;

  Progress _tableaus;
};
