#pragma once

#include "game/hole/challenges/ChallengeUI.h"

// Two half bars: the flawless run above, the nearness of Fire mode below.
class ChallengeUITarvo : public ChallengeUI {
 public:
  using ChallengeUI::ChallengeUI;

  void setFlawlessProgress(double fraction) { setProgress(fraction, ""); }
  void setFireProgress(double fraction) { moveFill(_fireTween, _fireFill, fraction); }

 private:
  void buildProgressBar() override;

  std::shared_ptr<VortImage> _fireFill;
  Tween _fireTween;
};
