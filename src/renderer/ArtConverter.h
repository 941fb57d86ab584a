#pragma once

#include <memory>

#include "renderer/ArtPacker.h"
#include "renderer/ArtSelection.h"

class VortElement;
class VortTextureAtlas;

// Rebuilds the layout of authored art from the pictures of its selected pieces.
//
// Scales are part of the pictures and go into the images' places; no element is scaled. So a piece that holds
// others should stand unscaled, unturned and opaque.
class ArtConverter {
 public:
  ArtConverter(const ArtSelection& selection, const ArtPacker& packer);

  // A container for a node that holds selected pieces, an image for one that is selected itself, none for
  // others.
  std::shared_ptr<VortElement> convert(const DisplayObject& node) const;

 private:
  std::shared_ptr<VortElement> makeImage(const DisplayObject& node) const;

  const ArtSelection& _selection;
  const ArtPacker& _packer;
  std::shared_ptr<VortTextureAtlas> _atlas;
};
