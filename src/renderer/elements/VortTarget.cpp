/*
 * Answers hits inside a rectangle whose right and bottom edges lie outside it.
 */
#include "renderer/elements/VortTarget.h"

VortElement* VortTarget::hitTest(double localX, double localY) {
  return localX >= 0 && localY >= 0 && localX < Width && localY < Height ? this : nullptr;
}
