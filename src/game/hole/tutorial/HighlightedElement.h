#pragma once

#include <memory>

#include "renderer/elements/VortElement.h"

// Lifts an element of the scene above what lies over it: the element is drawn once more at this place of the
// drawing order, and gets the taps that meet it here. It never leaves its parent, so the rules find it where
// it belongs and nothing has to be put back. Once the game moves it elsewhere, it is no longer lifted.
//
// Listeners of this element hear a tap after those of the lifted one.
class HighlightedElement : public VortElement {
 public:
  explicit HighlightedElement(std::shared_ptr<VortElement> element)
      : _element(std::move(element)), _home(_element->parent()) {}

  void render(const Matrix& toClip, double parentAlpha) override;
  VortElement* hitTest(double localX, double localY) override;
  VortElement* handleMouseEvent(PointerEvent& event, double localX, double localY) override;

 private:
  bool isLifted() const;
  Point inElement(double localX, double localY) const;

  std::shared_ptr<VortElement> _element;
  const VortElementContainer* _home;  // only compared
};
