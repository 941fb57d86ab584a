#include "synth/Filter.h"

#include <algorithm>
#include <cmath>

namespace synth {

// A state variable filter: it stays in tune while its cutoff moves.
Samples filtered(const Samples& in, const Samples& cutoff, double q, Pass pass) {
  constexpr std::size_t SamplesPerLook = 32;
  constexpr double HighestCutoff = 18000;
  const double damping = 1 / q;
  double a1 = 0, a2 = 0, a3 = 0;
  double first = 0, second = 0;  // what the two integrators hold
  Samples out(in.size());
  for (std::size_t i = 0; i < in.size(); ++i) {
    if (i % SamplesPerLook == 0) {
      const double g = tangent(Pi * std::min(cutoff[i], HighestCutoff) / SampleRate);
      a1 = 1 / (1 + g * (g + damping));
      a2 = g * a1;
      a3 = g * a2;
    }
    const double v3 = in[i] - second;
    const double band = a1 * first + a2 * v3;
    const double low = second + a2 * first + a3 * v3;
    first = 2 * band - first;
    second = 2 * low - second;
    switch (pass) {
      case Pass::Low:
        out[i] = low;
        break;
      case Pass::Band:
        out[i] = damping * band;
        break;
      case Pass::High:
        out[i] = in[i] - damping * band - low;
        break;
    }
  }
  return out;
}

double softClip(double x, double knee) {
  const double level = std::abs(x);
  if (level <= knee) return x;
  const double bent = 1 - (1 - knee) * (1 - knee) / (level - 2 * knee + 1);
  return x > 0 ? bent : -bent;
}

}  // namespace synth
