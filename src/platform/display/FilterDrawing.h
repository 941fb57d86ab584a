#pragma once

#include "platform/display/Filter.h"

class Layer;

// How far filters carry a drawing beyond itself, in px to each side.
struct FilterReach {
  int x = 0;
  int y = 0;
};
FilterReach filterReach(const Filters& filters);

// Applies the filters in order, each to the result of the one before. The layer must have room for their
// reach.
void applyFilters(Layer& layer, const Filters& filters);
