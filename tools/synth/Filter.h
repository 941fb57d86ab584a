// Filters whose cutoff may move, and the soft bend that keeps loud things from breaking.
#pragma once

#include "synth/Maths.h"

namespace synth {

enum class Pass { High, Band, Low };

// A state variable filter: it stays in tune while its cutoff moves.
class Filter {
 public:
  explicit Filter(Pass pass) : _pass(pass) {}

  void tune(double hertz, double q);
  double next(double x) {
    const double v3 = x - _second;
    const double band = _a1 * _first + _a2 * v3;
    const double low = _second + _a2 * _first + _a3 * v3;
    _first = 2 * band - _first;
    _second = 2 * low - _second;
    return _pass == Pass::Low ? low : _pass == Pass::Band ? _damping * band : x - _damping * band - low;
  }

 private:
  const Pass _pass;
  double _damping = 0, _a1 = 0, _a2 = 0, _a3 = 0;
  double _first = 0, _second = 0;  // what the two integrators hold
};

// `cutoff` in Hz, one value per sample (looked at every 32 samples).
Samples filtered(const Samples& in, const Samples& cutoff, double q, Pass pass);

// Straight up to the knee, then bends towards 1.
double softClip(double x, double knee = 0.5);

}  // namespace synth
