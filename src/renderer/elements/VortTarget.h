#pragma once

#include "renderer/elements/VortElement.h"

// An invisible rectangle that catches taps.
class VortTarget : public VortElement {
 public:
  VortTarget(double width, double height) : Width(width), Height(height) {}

  double Width;
  double Height;

  VortElement* hitTest(double localX, double localY) override;
};
