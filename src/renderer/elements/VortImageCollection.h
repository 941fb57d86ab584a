#pragma once

#include <memory>
#include <vector>

#include "renderer/QuadBatcher.h"
#include "renderer/elements/VortElementContainer.h"

class VortImage;
class VortTextureBinding;

// Many images of one sheet as one picture, such as the letters of a text: tinted, faded and masked as a
// whole. Of the children only texture, place and order count, as they were when the collection was last told
// of a change. A picture that is mirrored in the end is not drawn.
class VortImageCollection : public VortElementContainer {
 public:
  explicit VortImageCollection(std::shared_ptr<VortTextureAtlas> atlas, bool smoothing = true,
                               int initialCapacity = 1);
  ~VortImageCollection() override;

  const std::shared_ptr<VortTextureAtlas>& atlas() const { return _atlas; }

  // After moving, scaling or re-texturing children. Adding and removing needs no word.
  void updateNeeded() { _updateNeeded = true; }

  const std::shared_ptr<VortImage>& mask() const { return _mask; }
  void setMask(std::shared_ptr<VortImage> mask) { _mask = std::move(mask); }

  void render(const Matrix& toClip, double parentAlpha) override;
  bool usesAtlas(const VortTextureAtlas& atlas) const override;

 protected:
  // Images of the collection's sheet, and further collections.
  void checkChild(const VortElement& child) const override;
  void childrenChanged() override { _updateNeeded = true; }
  void attach() override;

 private:
  struct Quad {
    QuadBatcher::Corners corners;  // in the collection's space
    TextureBox box;
    bool mirrored;
  };
  void collectQuads(const VortImageCollection& collection);

  std::shared_ptr<VortTextureAtlas> _atlas;
  std::shared_ptr<VortTextureBinding> _binding;
  std::shared_ptr<VortImage> _mask;
  std::vector<Quad> _quads;
  bool _smoothing;
  bool _updateNeeded = true;
};
