// Filters whose cutoff may move, and the soft bend that keeps loud things from breaking.
#pragma once

#include "synth/Maths.h"

namespace synth {

enum class Pass { High, Band, Low };

// `cutoff` in Hz, one value per sample (looked at every 32 samples).
Samples filtered(const Samples& in, const Samples& cutoff, double q, Pass pass);

// Straight up to the knee, then bends towards 1.
double softClip(double x, double knee = 0.5);

}  // namespace synth
