#pragma once

#include "game/hole/challenges/ChallengeUI.h"

// A full bar with a caption: green while the hole is clean, red while a mistake stands. It flashes when it
// changes.
class ChallengeUINoMistake : public ChallengeUI {
 public:
  using ChallengeUI::ChallengeUI;

  void challengeFailed() override;
  void resetChallenge() override;

 private:
  void buildProgressBar() override;
  void turn(bool red);

  std::shared_ptr<VortTextRendered> _caption;
  std::shared_ptr<VortImage> _flash;
  Tween _pulse;
  bool _isRed = false;
};
