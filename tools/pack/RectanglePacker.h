#pragma once

#include <optional>
#include <vector>

struct PixelSize {
  int width = 0;
  int height = 0;
};
struct PixelPlace {
  int x = 0;
  int y = 0;
};

// Finds room for all rectangles on one sheet, unturned, `gap` px apart and from the sheet's edges. Gives the
// top left corners in the order of the sizes, the same on every machine; none when they don't fit.
std::optional<std::vector<PixelPlace>> packRectangles(const std::vector<PixelSize>& sizes, PixelSize sheet);
