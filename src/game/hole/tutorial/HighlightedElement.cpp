/*
 * Draws an element a second time from this place in the drawing order and passes taps on to it,
 * each time after isLifted() has confirmed that it is still shown under the parent it had at
 * construction.
 */
#include "game/hole/tutorial/HighlightedElement.h"

#include "renderer/elements/VortElementContainer.h"

bool HighlightedElement::isLifted() const {
  if (!_element->onStage() || _element->parent() != _home) return false;
  // Drawing from here bypasses the ancestors, so a hidden one has to be looked for by hand.
  for (const VortElement* element = _element.get(); element; element = element->parent()) {
    if (!element->visible || !element->canRender()) return false;
  }
  return true;
}

Point HighlightedElement::inElement(double localX, double localY) const {
  return _element->globalToLocal(localToGlobal({localX, localY}));
}

void HighlightedElement::render(const Matrix& toClip, double parentAlpha) {
  if (!isLifted()) return;
  // Leads from the space of the element's parent to that of ours. With unscaled parents at x 100
  // and 30 it is a shift of 70.
  const Matrix homeToHere = _element->parent()->globalTransform().then(parent()->globalTransform().inverse());
  _element->render(homeToHere.then(toClip), parentAlpha);
}

VortElement* HighlightedElement::hitTest(double localX, double localY) {
  if (!isLifted() || !_element->interactive) return nullptr;
  const Point point = inElement(localX, localY);
  return _element->hitTest(point.x, point.y);
}

VortElement* HighlightedElement::handleMouseEvent(PointerEvent& event, double localX, double localY) {
  if (!isLifted() || !_element->interactive) return nullptr;
  const Point point = inElement(localX, localY);
  if (!_element->handleMouseEvent(event, point.x, point.y)) return nullptr;
  dispatchPointer(event, localX, localY);
  return this;
}
