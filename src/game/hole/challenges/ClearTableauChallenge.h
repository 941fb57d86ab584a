#pragma once

#include "game/hole/challenges/HoleChallenge.h"

// Clearing every tableau, which holes without another objective ask for.
class ClearTableauChallenge : public HoleChallenge {
 public:
  void setUp() override;  // reads the board's hole

  void roundComplete(int roundNum) override;
  bool isMet() const override { return _isMet; }
  std::string getMaxProgress() const override;

 private:
  int _tableausToClear = 0;
  int _tableausCleared = 0;
  bool _isMet = false;
};
