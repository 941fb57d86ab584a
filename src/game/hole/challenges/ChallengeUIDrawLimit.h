#pragma once

#include "game/hole/challenges/ChallengeUI.h"

// A bar that one doesn't want to fill: it turns from green to red on its way. "progress" can be tweened.
class ChallengeUIDrawLimit : public ChallengeUI {
 public:
  using ChallengeUI::ChallengeUI;

  void setProgress(double fraction, const std::string& text) override;
  static std::uint32_t colorAt(double fraction);

  std::optional<double> property(std::string_view name) const override;
  bool setProperty(std::string_view name, double value) override;

 private:
  double _progress = 0;
  Tween _progressTween;
};
