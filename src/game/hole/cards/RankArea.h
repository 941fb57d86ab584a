#pragma once

#include "platform/core/Geometry.h"

// Where a card shows its rank and suit, in its own units about its middle.
inline constexpr Rect RankArea{-39, -58, 40, 67};
