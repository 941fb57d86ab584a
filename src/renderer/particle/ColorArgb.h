#pragma once

#include <cstdint>

// A colour whose channels go from 0 to 1, or beyond on their way through a calculation.
struct ColorArgb {
  double red = 0, green = 0, blue = 0, alpha = 0;

  std::uint32_t toRgb() const { return byte(red) << 16 | byte(green) << 8 | byte(blue); }
  std::uint32_t toArgb() const { return byte(alpha) << 24 | toRgb(); }

 private:
  static std::uint32_t byte(double channel) { return static_cast<std::uint32_t>(channel * 255); }
};
