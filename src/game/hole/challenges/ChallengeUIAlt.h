#pragma once

#include "game/hole/challenges/ChallengeUI.h"

// For alternating colours: a window on a strip of red and black, with the discard's colour on the left and
// the one to play next on the right.
class ChallengeUIAlt : public ChallengeUI {
 public:
  using ChallengeUI::ChallengeUI;

  void showDiscard(const GameCard& card) override;

 private:
  static constexpr double SPACING = 45;

  void buildProgressBar() override;

  std::shared_ptr<VortElementContainer> _strip;
  Tween _stripTween;
};
