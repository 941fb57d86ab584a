#pragma once

#include <vector>

#include "game/hole/challenges/ChallengeUI.h"

// For rising and falling runs: a window on a ring of the thirteen values, the discard's first and those to
// play after it. The ring only ever turns one way. "containerX", its position, can be tweened.
class ChallengeUIAsc : public ChallengeUI {
 public:
  ChallengeUIAsc(PlayBoard& board, std::string_view type, std::string description);

  void showDiscard(const GameCard& card) override;

  std::optional<double> property(std::string_view name) const override;
  bool setProperty(std::string_view name, double value) override;

 private:
  static constexpr int Values = 13;
  static constexpr double Spacing = 40, Circumference = Values * Spacing;

  void buildProgressBar() override;
  int indexOf(int value) const { return _isAscending ? value - 1 : Values - value; }
  void turnTo(double x);

  const bool _isAscending;
  std::vector<std::shared_ptr<VortText>> _values;  // in the order of the run
  double _containerX = 0;                          // of the first of them
  Tween _ringTween;
};
