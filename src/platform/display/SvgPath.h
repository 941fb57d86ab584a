#pragma once

#include <cairo.h>

#include <string_view>

// Adds the data of an SVG path to the context's path. Stops at the first thing that it can't read, as SVG
// wants.
void addSvgPath(cairo_t* context, std::string_view data);
