/*
 * Stretches a hidden square over the opening as a mask, lends it to the elements it is asked to
 * clip, and turns away hits and mouse events outside that same rectangle.
 */
#include "game/kit/ui/MaskedWindow.h"

#include "game/kit/assets/Textures.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

void MaskedWindow::setUp() {
  const auto& square = Textures::SquareMask;
  _mask = addImage(square, _opening.x, _opening.y, _opening.width / square->Width(),
                   _opening.height / square->Height());
  _mask->visible = false;
}

void MaskedWindow::mask(VortElement& element) const {
  VortUtils::applyMask(&element, _mask);
}

// A mask hides only pixels: without this test the covered parts of a row would still take taps.
VortElement* MaskedWindow::hitTest(double localX, double localY) {
  return _opening.contains(localX, localY) ? VortElementContainer::hitTest(localX, localY) : nullptr;
}

VortElement* MaskedWindow::handleMouseEvent(PointerEvent& event, double localX, double localY) {
  if (!_opening.contains(localX, localY)) return nullptr;
  return VortElementContainer::handleMouseEvent(event, localX, localY);
}
