// One layer, sounded once: source, filters, level and drive, in this order.
#pragma once

#include "synth/Layer.h"

namespace synth {

Samples take(const Layer& layer, Random& random);

// So many samples that go round without a seam.
Samples endlessTake(const Layer& layer, Random& random, std::size_t count);

}  // namespace synth
