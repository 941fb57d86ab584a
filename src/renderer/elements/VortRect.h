#pragma once

#include "renderer/elements/VortElement.h"

// A rectangle of one colour, 0xRRGGBB, that catches taps. Only alpha fades it; tints don't act on it.
class VortRect : public VortElement {
 public:
  VortRect(int width, int height, std::uint32_t color) : Width(width), Height(height) { setColor(color); }

  int Width;
  int Height;

  void setColor(std::uint32_t color);

  void render(const Matrix& toClip, double parentAlpha) override;
  VortElement* hitTest(double localX, double localY) override;

 protected:
  float ColorRed = 0, ColorGreen = 0, ColorBlue = 0;
};
