#pragma once

#include <string>

#include "platform/core/Geometry.h"

// The area that the elements of an SVG document cover, lines and their ends included. (librsvg's own measure
// grows with every turn, and counts what clip paths hide.) Opacity does not matter, masks and filters are
// left out.
Rect svgBounds(const std::string& content);

// Does the point lie on a filled area or a line of the elements? Holes are left out.
bool svgCovers(const std::string& content, Point point);
