#pragma once

#include <memory>

#include "renderer/elements/VortElementContainer.h"

class VortTextRendered;

// The red disc that says how many of an item the player has. It counts one by one, each step with a pulse. It
// starts with alpha 0; its owner fades it in and out.
class CountBadge : public VortElementContainer {
 public:
  static constexpr double CornerInset = 5;  // of its middle from a card's top left corner

  using StepHandler = Callback<int, int>;  // the count before, and now; held weakly
  explicit CountBadge(const StepHandler& onStep = nullptr) : _onStep(onStep.weak()) {}
  void setUp() override;

  void setCount(int count);  // at once
  void countTo(int count);   // steps under way go on to the new count
  int shownCount() const { return _shown; }

 private:
  void step();
  void show(int count);

  StepHandler _onStep;
  std::shared_ptr<VortElementContainer> _disc;
  std::shared_ptr<VortTextRendered> _number;
  int _shown = 0, _target = 0;
  bool _isStepping = false;
};
