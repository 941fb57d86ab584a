#pragma once

#include "framework/easing/GenericEaser.h"

// A sequence of tweens of the same properties: one value and one time a step, each step from where the
// property stands.
class GenericEaserStepProp : public GenericEaser {
 public:
  GenericEaserStepProp(Target target, std::string_view prop, std::vector<double> stepVals,
                       std::vector<double> stepTimes, Easer easer = nullptr, Callback<> onComplete = nullptr,
                       bool remove = false, bool runsInPause = false);
  void setUp() override;

  // Another property in step with the first. With `reset` all start over from step 0.
  std::shared_ptr<GenericEaserStepProp> addStepProp(std::string_view name, std::vector<double> stepVals,
                                                    bool reset = true);
  // Alternates between the two values, ending on `end`.
  Ptr addProp(std::string_view name, double start, double end) override;

 private:
  struct StepProp {
    std::string name;
    std::vector<double> values;
  };
  void advance();

  std::size_t _step = 0;
  std::vector<StepProp> _stepProps;
  std::vector<double> _stepTimes;
  bool _removeAfterLastStep;
  Callback<> _onComplete;
};
