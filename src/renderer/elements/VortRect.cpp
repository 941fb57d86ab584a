/*
 * Draws a one-coloured rectangle as a single untextured quad in the stage's batch and answers hits
 * inside it.
 */
#include "renderer/elements/VortRect.h"

#include "renderer/elements/VortStage.h"

void VortRect::setColor(std::uint32_t color) {
  ColorRed = static_cast<float>((color >> 16) & 255) / 255;
  ColorGreen = static_cast<float>((color >> 8) & 255) / 255;
  ColorBlue = static_cast<float>(color & 255) / 255;
}

void VortRect::render(const Matrix& toClip, double parentAlpha) {
  const auto a = static_cast<float>(parentAlpha * alpha());
  const double width = Width, height = Height;
  QuadBatcher& quads = stage()->quads();
  quads.setStyle({nullptr});
  // The batch gets colours already multiplied by alpha: pure red at alpha 0.5 goes in as (0.5, 0,
  // 0, 0.5).
  quads.add({{{0, 0}, {width, 0}, {width, height}, {0, height}}}, localTransform().then(toClip), {},
            {{ColorRed * a, ColorGreen * a, ColorBlue * a, a}, {}});
}

VortElement* VortRect::hitTest(double localX, double localY) {
  return localX >= 0 && localY >= 0 && localX < Width && localY < Height ? this : nullptr;
}
