// The half of VortUtils that works on whole trees of elements.

#include <cmath>

#include "renderer/VortUtils.h"
#include "renderer/elements/VortElementContainer.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortMovie.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"

namespace {

template <class Visit>
void forEachChild(const VortElementContainer& container, Visit visit) {
  for (int i = 0; i < container.numChildren(); ++i) visit(*container.getChildAt(i));
}

// Size of one leaf before its transform. A movie answers with the room that holds all its frames,
// whichever one is showing: 30 by 10 and 20 by 40 make 30 by 40. What is neither a movie nor an
// image with a texture counts as empty.
Rect contentOf(VortElement& element) {
  if (const auto movie = dynamic_cast<const VortMovie*>(&element)) {
    Rect largest;
    for (const auto& frame : movie->movieDef()->Frames) {
      if (frame) largest = largest.united({0, 0, frame->Width(), frame->Height()});
    }
    return largest;
  }
  const auto image = dynamic_cast<VortImage*>(&element);
  if (!image) return {};
  // Has to come before the texture is looked at, or a text not drawn yet could pass for empty.
  if (const auto text = dynamic_cast<VortTextRendered*>(image)) text->textWidth();  // draws it
  if (!image->texture()) return {};
  return {0, 0, image->texture()->Width(), image->texture()->Height()};
}

// Carries the combined matrix down and boxes only the leaves. Boxing at each level would make a
// turned piece in a turned container too large. Visibility is not asked, so hidden elements count.
Rect boundsUnder(VortElement& element, const Matrix& around) {
  const Matrix matrix = element.localTransform().then(around);
  const auto container = dynamic_cast<const VortElementContainer*>(&element);
  if (!container) {
    const Rect content = contentOf(element);
    return content.empty() ? Rect() : matrix.bounds(content);
  }
  Rect all;
  forEachChild(*container, [&](VortElement& child) { all = all.united(boundsUnder(child, matrix)); });
  return all;
}

}  // namespace

void VortUtils::setObjectColor(VortElement* element, double redMultiplier, double greenMultiplier,
                               double blueMultiplier, double redOffset, double greenOffset,
                               double blueOffset) {
  if (!element) return;
  // A container only hands the colours on; its own tints and alpha stay as they are.
  if (const auto container = dynamic_cast<const VortElementContainer*>(element)) {
    forEachChild(*container, [&](VortElement& child) {
      setObjectColor(&child, redMultiplier, greenMultiplier, blueMultiplier, redOffset, greenOffset,
                     blueOffset);
    });
    return;
  }
  element->setColorTransform({redMultiplier, greenMultiplier, blueMultiplier, element->alpha(), redOffset,
                              greenOffset, blueOffset, 0});
}

void VortUtils::applyMask(VortElement* element, const std::shared_ptr<VortImage>& mask) {
  // The mask may be part of the tree itself. With no mask the second test cannot match, since the
  // element is not null here, so every image is reached.
  if (!element || element == mask.get()) return;
  if (const auto image = dynamic_cast<VortImage*>(element)) return image->setMask(mask);
  if (const auto container = dynamic_cast<const VortElementContainer*>(element)) {
    forEachChild(*container, [&](VortElement& child) { applyMask(&child, mask); });
  }
}

Rect VortUtils::getAssetDimensions(VortElement& asset) {
  // Starting from the identity, the asset's own scale and rotation count, but not those of its
  // parents.
  const Rect bounds = boundsUnder(asset, Matrix());
  return {0, 0, bounds.width, bounds.height};
}

double VortUtils::getCleanScaleFactor(double scale) {
  constexpr double Smallest = 1.0 / 64;
  if (scale > 0.5) return std::ceil(scale);
  // Takes the nearest step that is not below the scale: 0.3 is above 0.25 and gives 0.5, while
  // exactly 0.25 fails that test and gives 0.25.
  for (double step = 0.5; step > 1.0 / 32; step /= 2) {
    if (scale > step / 2) return step;
  }
  return Smallest;
}
