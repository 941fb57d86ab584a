/*
 * Draws many images of one sheet with a single style, from a cached list of quads. render()
 * rebuilds the list when a change was reported, then sends it with the collection's own transform,
 * tints and mask. The children's render() is not called here, so a moved child shows only after
 * updateNeeded().
 */
#include "renderer/elements/VortImageCollection.h"

#include <stdexcept>

#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

VortImageCollection::VortImageCollection(std::shared_ptr<VortTextureAtlas> atlas, bool smoothing,
                                         int initialCapacity)
    : _atlas(std::move(atlas)), _smoothing(smoothing) {
  _quads.reserve(static_cast<std::size_t>(initialCapacity));
}

VortImageCollection::~VortImageCollection() = default;

// collectQuads() casts children without a check and relies on this one. An image without a texture
// is refused too, as its usesAtlas() is false.
void VortImageCollection::checkChild(const VortElement& child) const {
  if (dynamic_cast<const VortImageCollection*>(&child)) return;
  const auto image = dynamic_cast<const VortImage*>(&child);
  if (!image) throw std::invalid_argument("child must be VortImage");
  if (!image->usesAtlas(*_atlas)) throw std::invalid_argument("child must have same Texture Atlas");
}

void VortImageCollection::attach() {
  _binding = _atlas->bind(*stage());
}

bool VortImageCollection::usesAtlas(const VortTextureAtlas& atlas) const {
  return _atlas.get() == &atlas;
}

// Nested collections give their images only; their own place and look play no part.
void VortImageCollection::collectQuads(const VortImageCollection& collection) {
  // Goes depth first in the order of the children, so later ones lie on top.
  for (const auto& child : *collection.children()) {
    if (const auto nested = dynamic_cast<const VortImageCollection*>(child.get())) {
      collectQuads(*nested);
      continue;
    }
    const VortTexture& texture = *static_cast<const VortImage&>(*child).texture();
    const Matrix place = child->localTransform();
    const double left = texture.OffsetX, top = texture.OffsetY;
    const double right = left + texture.TextureWidth, bottom = top + texture.TextureHeight;
    // Corners run round from the top left, matching the box. A scale of -1 on one axis makes the
    // determinant negative; on both axes it is positive again, a mere half turn.
    _quads.push_back({{place.apply({left, top}), place.apply({right, top}), place.apply({right, bottom}),
                       place.apply({left, bottom})},
                      {texture.MinU, texture.MinV, texture.MaxU, texture.MaxV},
                      place.determinant() < 0});
  }
}

void VortImageCollection::render(const Matrix& toClip, double parentAlpha) {
  if (numChildren() == 0 || !_binding || !_binding->uploaded()) return;
  // Comes after the upload test, so changes made while the sheet loads end in one rebuild.
  if (std::exchange(_updateNeeded, false)) {
    _quads.clear();
    collectQuads(*this);
  }
  std::optional<MaskPlacement> mask;
  if (_mask) {
    mask = _mask->placementAsMask();
    if (!mask) return;
  }

  const double a = parentAlpha * alpha();
  const Tints tints = fadedTints(a);
  const bool blends = _atlas->textureSource()->transparent() || a != 1 || mask;
  QuadBatcher& quads = stage()->quads();
  quads.setStyle({_binding->texture(), _smoothing, BlendFactor::One,
                  blends ? BlendFactor::OneMinusSourceAlpha : BlendFactor::Zero, mask ? &*mask : nullptr});
  const Matrix place = localTransform().then(toClip);
  // Clip space has its y axis turned round.
  const bool mirrored = place.determinant() > 0;
  for (const Quad& quad : _quads) {
    if (quad.mirrored == mirrored) quads.add(quad.corners, place, quad.box, tints);
  }
}
