/*
 * Rebuilds a display tree as elements: `convert` goes down the tree, makes containers where
 * selected pieces lie below, and drops branches without a picture. `makeImage` finds a node's
 * picture by name in the one atlas made at construction. The packer has drawn the scales into the
 * pictures, so what is left for an image is its mirroring and the enlargement of coarser pictures.
 */
#include "renderer/ArtConverter.h"

#include <cmath>

#include "platform/display/DisplayContainer.h"
#include "renderer/elements/VortElementContainer.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

struct Scales {
  double x = 1, y = 1;
};

// Of everything around a node.
Scales scalesAround(const DisplayObject& node) {
  Scales scales;
  for (const DisplayObject* above = node.parent(); above; above = above->parent()) {
    scales.x *= above->scaleX();
    scales.y *= above->scaleY();
  }
  return scales;
}

}  // namespace

// Selection and packer are kept as references and must outlive the converter.
ArtConverter::ArtConverter(const ArtSelection& selection, const ArtPacker& packer)
    : _selection(selection), _packer(packer), _atlas(packer.makeAtlas()) {}

std::shared_ptr<VortElement> ArtConverter::convert(const DisplayObject& node) const {
  if (!node.visible) return nullptr;
  if (!_selection.containsAnyBelow(node)) {
    const auto image = makeImage(node);
    if (!image) return nullptr;
    const Scales around = scalesAround(node);
    image->name = node.name;
    // The elements around the image have no scale, so its place must include it: x = 10 inside a
    // parent scaled by 2 becomes 20.
    image->setX(node.x() * around.x);
    image->setY(node.y() * around.y);
    image->setRotation(node.rotation());
    image->setColorTransform(node.colorTransform());
    return image;
  }

  const auto container = make<VortElementContainer>();
  container->isAuthored = true;
  container->name = node.name;
  container->setX(node.x());
  container->setY(node.y());
  // The node's own picture is added first, so it lies beneath the children.
  if (const auto own = makeImage(node)) container->addChild(own);
  // The cast holds because `containsAnyBelow` is true for nothing but a `DisplayContainer`.
  for (const auto& child : static_cast<const DisplayContainer&>(node).children()) {
    if (const auto element = convert(*child)) container->addChild(element);
  }
  return container;
}

// Pictures are drawn upright; a mirrored piece mirrors its image.
std::shared_ptr<VortElement> ArtConverter::makeImage(const DisplayObject& node) const {
  const auto texture = _selection.contains(node) ? _atlas->getTexture(node.name) : nullptr;
  if (!texture) return nullptr;
  const auto image = make<VortImage>(texture);
  image->isAuthored = true;
  const Scales around = scalesAround(node);
  const double enlargement = _packer.enlargement(node.name);
  // Just the sign of the scales is used: -2 inside a parent of 1 gives a mirrored image, and two
  // mirrorings cancel out.
  image->setScaleX(std::copysign(enlargement, node.scaleX() * around.x));
  image->setScaleY(std::copysign(enlargement, node.scaleY() * around.y));
  return image;
}
