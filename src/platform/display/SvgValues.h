#pragma once

#include <string_view>
#include <vector>

#include "platform/core/Geometry.h"
#include "platform/display/Filter.h"

// Values as they stand in the attributes of authored SVG files. What can't be read counts as not there.

std::vector<double> svgNumbers(std::string_view text);
Matrix svgTransform(std::string_view text);
std::uint32_t svgColor(std::string_view text);  // #RGB or #RRGGBB; black for anything else
// "glow(colour alpha blur strength) shadow(distance angle colour alpha blur)"
Filters svgFilters(std::string_view text);
