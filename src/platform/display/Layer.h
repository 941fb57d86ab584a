#pragma once

#include <cairo.h>

#include <cstdint>

#include "platform/core/Geometry.h"
#include "platform/display/PixelMemory.h"

// Whole pixels of a surface.
struct PixelArea {
  int x = 0;
  int y = 0;
  int width = 0;
  int height = 0;

  // All pixels that the rectangle touches.
  static PixelArea around(const Rect& rect);

  bool empty() const { return width <= 0 || height <= 0; }
  PixelArea grown(int horizontally, int vertically) const {
    return {x - horizontally, y - vertically, width + 2 * horizontally, height + 2 * vertically};
  }
  PixelArea intersection(const PixelArea& other) const;
};

// An offscreen picture that lies over part of another surface: a group of the drawing, composed before it is
// painted there.
class Layer {
 public:
  explicit Layer(const PixelArea& area);
  ~Layer();
  Layer(const Layer&) = delete;
  Layer& operator=(const Layer&) = delete;

  const PixelArea& area() const { return _area; }
  cairo_surface_t* surface() const { return _surface; }
  // A transform into px of the other surface, led into the layer's own.
  Matrix inside(const Matrix& matrix) const { return matrix.then(Matrix::translation(-_area.x, -_area.y)); }

  // Pixels multiplied by alpha. Call `changed` after writing.
  std::uint32_t* row(int y) {
    return _memory.as<std::uint32_t>() + static_cast<std::ptrdiff_t>(y) * _area.width;
  }
  void changed() { cairo_surface_mark_dirty(_surface); }

  // Fully transparent pixels stay so.
  void transformColors(const ColorTransform& colors);
  // Multiplies by the alpha of another layer; nothing remains outside of it.
  void multiplyByAlphaOf(const Layer& mask);
  void paintOn(cairo_t* context, double alpha) const;

 private:
  PixelArea _area;
  PixelMemory _memory;
  cairo_surface_t* _surface;
};
