#pragma once

#include <memory>
#include <optional>

#include "platform/gpu/Gpu.h"
#include "renderer/QuadBatcher.h"
#include "renderer/elements/VortElement.h"

class NineSlice;
class VortTexture;
class VortTextureBinding;

// Shows one sub-texture. A texture that its sheet has cut into nine pieces stretches without its edges:
// scales count whole pictures, the edges keep their size.
class VortImage : public VortElement {
 public:
  explicit VortImage(std::shared_ptr<VortTexture> texture, bool smoothing = true);
  ~VortImage() override;

  const std::shared_ptr<VortTexture>& texture() const { return _texture; }
  void setTexture(std::shared_ptr<VortTexture> texture);

  // In place of the usual factors; One and One draw light.
  std::optional<BlendFactor> SourceBlend, DestinationBlend;

  // Multiplies this image, alpha included, by what the mask shows at the same place of the display; outside
  // the mask's picture nothing shows. The mask stands in the scene itself, mostly invisible. While it is on
  // no stage, or still loading, nothing is drawn.
  std::shared_ptr<VortImage> mask() const { return _additions ? _additions->mask : nullptr; }
  void setMask(std::shared_ptr<VortImage> mask) {
    if (mask || _additions) additions().mask = std::move(mask);
  }
  // How this image lies over what it masks, or none while it can't.
  std::optional<MaskPlacement> placementAsMask() const;

  // A copy under the image that darkens what lies below it, or colours it (0xRRGGBB). It follows the image.
  std::shared_ptr<VortImage> addDropShadow(std::uint32_t color = 0, double alpha = 0.5, double distX = 5,
                                           double distY = 5, double scale = 1);

  // Puts the pivot in the middle of the picture.
  virtual void center();

  double scaleX() const override;
  double scaleY() const override;
  void setScaleX(double scale) override;
  void setScaleY(double scale) override;
  void setRotation(double degrees) override;
  void setOffsetX(double offset) override;
  void setOffsetY(double offset) override;

  Rect area() const;  // of the picture as it is stretched, in the image's coordinates
  void render(const Matrix& toClip, double parentAlpha) override;
  VortElement* hitTest(double localX, double localY) override;
  bool isBeingDrawn(int sinceFrame) const override;
  void finishDrawing() override;
  bool usesAtlas(const VortTextureAtlas& atlas) const override;

 protected:
  void attach() override;
  void detach() override;

 private:
  // What few pictures have.
  struct Additions {
    std::unique_ptr<NineSlice> slices;  // of a texture cut in nine
    std::shared_ptr<VortImage> dropShadow;
    std::shared_ptr<VortImage> mask;
  };
  Additions& additions();
  NineSlice* slices() const { return _additions ? _additions->slices.get() : nullptr; }
  VortImage* dropShadow() const { return _additions ? _additions->dropShadow.get() : nullptr; }
  void bindAgainIfDisposed();
  void draw(const Matrix& toClip, double combinedAlpha, const MaskPlacement* mask);

  bool _smoothing;
  std::shared_ptr<VortTexture> _texture;
  std::shared_ptr<VortTextureBinding> _binding;
  std::unique_ptr<Additions> _additions;
  // As of the last drawing: a mask acts with the tints it was last drawn with, mostly never.
  Tints _drawnTints;
};
