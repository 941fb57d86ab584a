// What makes the sound of a layer, before any filter or envelope.
#pragma once

#include "synth/Layer.h"

namespace synth {

Samples sourceOf(const Layer& layer, std::size_t count, Random& random);

// An animal's mutter (Voice.cpp).
Samples voice(const Layer& layer, std::size_t count, Random& random);

// One cycle of the first `count` harmonics: nothing above the limit, so nothing folds back.
Samples cycleOf(const std::vector<double>& harmonics, std::size_t count);

// Reads a cycle at a phase from 0 to 1, between its steps.
inline double readCycle(const Samples& cycle, double phase) {
  const double place = phase * CycleSteps;
  const int step = static_cast<int>(place);
  return cycle[step] + (cycle[step + 1] - cycle[step]) * (place - step);
}

}  // namespace synth
