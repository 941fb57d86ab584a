/*
 * Plays several tweens in a row on a single GenericEaser. The base class reports the end of each
 * run to advance(), which loads the time and values of the next step and restarts. When the steps
 * are used up, advance() calls the caller's completion and, if asked, removes the target.
 */
#include "framework/easing/GenericEaserStepProp.h"

#include <algorithm>

GenericEaserStepProp::GenericEaserStepProp(Target target, std::string_view prop, std::vector<double> stepVals,
                                           std::vector<double> stepTimes, Easer easer, Callback<> onComplete,
                                           bool remove, bool runsInPause)
    : GenericEaser(std::move(target), stepTimes.empty() ? 0 : stepTimes.front(), std::move(easer), nullptr,
                   false, runsInPause),
      _stepProps{{std::string(prop), std::move(stepVals)}},
      _stepTimes(std::move(stepTimes)),
      _removeAfterLastStep(remove),
      _onComplete(std::move(onComplete)) {}

void GenericEaserStepProp::setUp() {
  // Weak because the callback is bound to this very object, which would otherwise hold itself.
  _onDone = Callback<>(bind(&GenericEaserStepProp::advance)).weak();
  // Replaces the base setUp: the restart within starts the listening. Without any step times the
  // completion runs right here.
  advance();
}

std::shared_ptr<GenericEaserStepProp> GenericEaserStepProp::addStepProp(std::string_view name,
                                                                        std::vector<double> stepVals,
                                                                        bool reset) {
  if (name.empty() || stepVals.empty()) return self(this);
  std::erase_if(_stepProps, [&](const StepProp& prop) { return prop.name == name; });
  _stepProps.push_back({std::string(name), std::move(stepVals)});
  if (reset) {
    // Without a reset the new values join at the next step, at that step's index.
    _step = 0;
    advance();
  }
  return self(this);
}

GenericEaser::Ptr GenericEaserStepProp::addProp(std::string_view name, double start, double end) {
  std::vector<double> values;
  // Counts down so that the last value is `end`: three steps give end, start, end, and four give
  // start, end, start, end.
  for (std::size_t left = _stepTimes.size(); left > 0; --left) values.push_back(left % 2 ? end : start);
  return addStepProp(name, std::move(values));
}

void GenericEaserStepProp::advance() {
  if (_step < _stepTimes.size()) {
    Time = _stepTimes[_step];
    for (const StepProp& prop : _stepProps) {
      if (_step < prop.values.size()) setProp(prop.name, current(prop.name), prop.values[_step]);
    }
    ++_step;
    return restart();
  }
  _onComplete();
  if (_removeAfterLastStep) object()->removeFromParent();
}
