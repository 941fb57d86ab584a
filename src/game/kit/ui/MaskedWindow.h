#pragma once

#include <memory>

#include "renderer/elements/VortElementContainer.h"

// A rectangle through which a scrolling row is seen and tapped. Unlike a scissor rectangle it moves with its
// parent.
//
//   const auto window = addChild(make<MaskedWindow>(Rect{50, 0, 920, 200}));
//   window->mask(*window->addChild(row));
class MaskedWindow : public VortElementContainer {
 public:
  explicit MaskedWindow(Rect opening) : _opening(opening) {}
  void setUp() override;

  // The images and texts that the element holds now show only in the opening.
  void mask(VortElement& element) const;

  VortElement* hitTest(double localX, double localY) override;
  VortElement* handleMouseEvent(PointerEvent& event, double localX, double localY) override;

 private:
  Rect _opening;
  std::shared_ptr<VortImage> _mask;
};
