#pragma once

#include <cstddef>

#include "platform/display/PixelMemory.h"

class Layer;

// The alpha of a picture as numbers from 0 to 255, to be blurred. Outside of it everything is 0.
class AlphaPlane {
 public:
  explicit AlphaPlane(Layer& layer);

  int width() const { return _width; }
  int height() const { return _height; }
  float* row(int y) { return _values.as<float>() + static_cast<std::ptrdiff_t>(y) * _width; }
  const float* row(int y) const { return _values.as<float>() + static_cast<std::ptrdiff_t>(y) * _width; }

  // Moves the picture and gives every pixel the mean of the box around it, `passes` times. Sides and shifts
  // are in px and may have fractions; a side up to 1 doesn't blur.
  void blur(double boxWidth, double boxHeight, int passes, double shiftX, double shiftY);

  // Moves the picture and gives every pixel the share (0 to 255) of an ellipse around it that is covered: the
  // same in all directions, where a box reaches further along its diagonals.
  void meanOfEllipse(double radiusX, double radiusY, double shiftX, double shiftY);

 private:
  void blurRows(double side, double shift);
  void blurColumns(double side, double shift);

  int _width;
  int _height;
  PixelMemory _values;
};
