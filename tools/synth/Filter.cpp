/*
 * Runs samples through a filter that is tuned anew every 32 samples, and bends loud values towards
 * 1.
 */
#include "synth/Filter.h"

#include <algorithm>
#include <cmath>

namespace synth {

void Filter::tune(double hertz, double q) {
  constexpr double HighestCutoff = 18000;
  // The tangent has no limit at half the sample rate, so the cutoff must stay below that.
  const double g = tangent(Pi * std::min(hertz, HighestCutoff) / SampleRate);
  _damping = 1 / q;
  _a1 = 1 / (1 + g * (g + _damping));
  _a2 = g * _a1;
  _a3 = g * _a2;
}

Samples filtered(const Samples& in, const Samples& cutoff, double q, Pass pass) {
  constexpr std::size_t SamplesPerLook = 32;
  Filter filter(pass);
  Samples out(in.size());
  for (std::size_t i = 0; i < in.size(); ++i) {
    if (i % SamplesPerLook == 0) filter.tune(cutoff[i], q);
    out[i] = filter.next(in[i]);
  }
  return out;
}

double softClip(double x, double knee) {
  const double level = std::abs(x);
  if (level <= knee) return x;
  // With a knee of 0.5, 1 becomes 0.75 and 2 becomes 0.875.
  const double bent = 1 - (1 - knee) * (1 - knee) / (level - 2 * knee + 1);
  return x > 0 ? bent : -bent;
}

}  // namespace synth
