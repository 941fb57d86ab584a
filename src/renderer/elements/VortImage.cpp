/*
 * Draws one sub-texture through the stage's quad batcher, whole or as the pieces of a NineSlice,
 * with an optional mask and drop shadow. attach() binds the texture's sheet to the stage, and
 * nothing is drawn until that binding is uploaded. render() settles the mask, draws the shadow
 * beneath and hands over to draw(), which picks blend factors and adds the quads. Slices, shadow
 * and mask live in one block made on first need, and the setters keep the shadow in step with the
 * image.
 */
#include "renderer/elements/VortImage.h"

#include <algorithm>
#include <utility>

#include "renderer/elements/NineSlice.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

VortImage::VortImage(std::shared_ptr<VortTexture> texture, bool smoothing) : _smoothing(smoothing) {
  setTexture(std::move(texture));
}

VortImage::~VortImage() = default;

// Makes the block when it is missing, so it belongs where something is to be stored. Reading goes
// through slices(), dropShadow() and mask(), which give null without making it.
VortImage::Additions& VortImage::additions() {
  if (!_additions) _additions = std::make_unique<Additions>();
  return *_additions;
}

void VortImage::setTexture(std::shared_ptr<VortTexture> texture) {
  const auto before = std::exchange(_texture, std::move(texture));  // its sheet may go with it
  const bool sliced = _texture && _texture->Atlas.isSliced(*_texture);
  // Runs also when the old texture was sliced and the new one isn't, to drop the old slices. A
  // plain picture that follows a plain one makes no block.
  if (sliced || slices()) additions().slices = sliced ? std::make_unique<NineSlice>(*_texture) : nullptr;
  if (dropShadow()) dropShadow()->setTexture(_texture);
  if (stage()) attach();
}

void VortImage::attach() {
  // A new picture leaves no gap, and one that changes faster than it is drawn is seen all the same.
  const bool mayWait =
      !_binding || !(_binding->uploaded() || _binding->isBeingDrawn(stage()->frameNumber() - 1));
  // Has to come after mayWait, which asks the old binding. If the old picture was uploaded or
  // drawn in the last frame, the new one is finished at once.
  _binding = _texture ? _texture->Atlas.bind(*stage()) : nullptr;
  if (!mayWait && _binding) _binding->finishDrawing();
  if (!_additions) return;
  // The image draws the shadow itself, so it also passes the stage on; detach() takes it away
  // again.
  if (dropShadow()) dropShadow()->setStage(stage());
  if (mask() && mask()->_texture) mask()->_texture->Atlas.bind(*stage());
}

// A mask is mostly invisible: no drawing of its own would bring its sheet back.
void VortImage::bindAgainIfDisposed() {
  if (!stage() || !_texture || (_binding && _binding->uploaded())) return;
  // Finishing at once lets placementAsMask(), which render() calls right after this, find the
  // sheet in the same frame.
  _binding = _texture->Atlas.bind(*stage());
  if (_binding) _binding->finishDrawing();
}

void VortImage::detach() {
  _binding.reset();
  if (dropShadow()) dropShadow()->setStage(nullptr);
}

// A mask that is still being drawn holds up the masked image too, since render() shows nothing
// without it.
bool VortImage::isBeingDrawn(int sinceFrame) const {
  return (_binding && _binding->isBeingDrawn(sinceFrame)) || (mask() && mask()->isBeingDrawn(sinceFrame));
}

void VortImage::finishDrawing() {
  if (_binding) _binding->finishDrawing();
  if (mask()) mask()->finishDrawing();
}

bool VortImage::usesAtlas(const VortTextureAtlas& atlas) const {
  return _texture && &_texture->Atlas == &atlas;
}

void VortImage::center() {
  if (!_texture) return;
  // A picture 64 wide gets the offset 32. The setter moves the shadow's offset by the same
  // difference.
  setOffsetX(_texture->Width() / 2);
  setOffsetY(_texture->Height() / 2);
}

Rect VortImage::area() const {
  if (!_texture) return {};
  // Only the stretch taken up by the slices counts here; the element's own scale is part of its
  // transform. A picture 100 wide whose slices stand at 2 is 200 wide.
  const double stretchX = slices() ? slices()->scaleX() : 1, stretchY = slices() ? slices()->scaleY() : 1;
  return {_texture->OffsetX, _texture->OffsetY, _texture->Width() * stretchX, _texture->Height() * stretchY};
}

VortElement* VortImage::hitTest(double localX, double localY) {
  // An authored image that nobody listens to lets the tap through to what lies behind it.
  if (!_texture || (isAuthored && !isHeardOnTap())) return nullptr;
  return area().contains(localX, localY) ? this : nullptr;
}

// Drawing.

void VortImage::render(const Matrix& toClip, double parentAlpha) {
  if (!_binding || !_binding->uploaded()) return;
  const double a = parentAlpha * alpha();
  if (!_additions) return draw(toClip, a, nullptr);

  std::optional<MaskPlacement> mask;
  if (_additions->mask) {
    _additions->mask->bindAgainIfDisposed();
    mask = _additions->mask->placementAsMask();
    if (!mask) return;
  }
  // Drawn first to lie underneath, and with the image's alpha already in: an image at 0.5 with a
  // shadow at 0.5 gives 0.25. Only the position is copied here, as the setters pass on the rest.
  if (VortImage* const shadow = dropShadow()) {
    shadow->setX(x());
    shadow->setY(y());
    shadow->render(toClip, a);
  }
  draw(toClip, a, mask ? &*mask : nullptr);
}

void VortImage::draw(const Matrix& toClip, double combinedAlpha, const MaskPlacement* mask) {
  _drawnTints = fadedTints(combinedAlpha);
  // An opaque sheet at full alpha without a mask can overwrite what is below; anything else has to
  // mix with it. An explicit DestinationBlend goes before this choice.
  const bool blends = combinedAlpha != 1 || mask || _texture->Atlas.textureSource()->transparent();
  BlendFactor source = SourceBlend.value_or(BlendFactor::One);
  // Black is black in any light: a black shadow can share the draw of the pictures around it.
  const auto isBlack = [&] {
    return !hasTintAdd() && _drawnTints.multiply == ColorVector{0, 0, 0, static_cast<float>(combinedAlpha)};
  };
  if (source == BlendFactor::DestinationColor && isBlack()) source = BlendFactor::One;

  QuadBatcher& quads = stage()->quads();
  quads.setStyle({_binding->texture(), _smoothing, source,
                  DestinationBlend.value_or(blends ? BlendFactor::OneMinusSourceAlpha : BlendFactor::Zero),
                  mask});
  const Matrix place = localTransform().then(toClip);
  if (!slices()) return quads.add(*_texture, place, _drawnTints);
  // Each piece is first placed within the picture, then goes the way of the whole picture.
  slices()->forEach([&](const VortTexture& piece, const Matrix& inPicture) {
    quads.add(piece, inPicture.then(place), _drawnTints);
  });
}

std::optional<MaskPlacement> VortImage::placementAsMask() const {
  if (!stage() || !_binding || !_binding->uploaded()) return std::nullopt;
  const VortTexture& t = *_texture;
  if (t.TextureWidth == 0 || t.TextureHeight == 0) return std::nullopt;
  // Texture coordinates per unit of the picture. With MinU 0.25, MaxU 0.5, a width of 50 and
  // OffsetX 10 this is 0.005, and the shift below is 0.2: x = 10 lands on 0.25, x = 60 on 0.5.
  const double perUnitU = (t.MaxU - t.MinU) / t.TextureWidth, perUnitV = (t.MaxV - t.MinV) / t.TextureHeight;
  const Matrix toTexture{
      perUnitU, 0, 0, perUnitV, t.MinU - t.OffsetX * perUnitU, t.MinV - t.OffsetY * perUnitV};

  MaskPlacement placement;
  placement.identity = this;
  placement.texture = _binding->texture();
  // Leads from clip space back to the stage, into the mask's own space and on to its texture, so
  // the mask may stand anywhere in the scene.
  placement.fromClip = stage()->fromClip().then(globalTransform().inverse()).then(toTexture);
  placement.tints = _drawnTints;
  placement.box = {t.MinU, t.MinV, t.MaxU, t.MaxV};
  return placement;
}

// The shadow follows the image; its place is taken over at each drawing.

std::shared_ptr<VortImage> VortImage::addDropShadow(std::uint32_t color, double alpha, double distX,
                                                    double distY, double scale) {
  const auto shadow = make<VortImage>(_texture);
  shadow->setRotation(rotation());
  shadow->setScaleX(scaleX() * scale);
  shadow->setScaleY(scaleY() * scale);
  // Multiplying by 0 and adding the colour leaves a flat silhouette. With the source factor below,
  // colour 0 at alpha 0.5 leaves the ground half its light.
  shadow->setTintMult(0);
  shadow->setTintAdd(color);
  shadow->setAlpha(alpha);
  // The offset is the pivot, so a smaller one moves the picture the other way, by distX along its
  // own axis.
  shadow->setOffsetX(offsetX() - distX);
  shadow->setOffsetY(offsetY() - distY);
  shadow->SourceBlend = BlendFactor::DestinationColor;
  shadow->setStage(stage());
  additions().dropShadow = shadow;
  return shadow;
}

void VortImage::setRotation(double degrees) {
  VortElement::setRotation(degrees);
  if (dropShadow()) dropShadow()->setRotation(degrees);
}

void VortImage::setOffsetX(double offset) {
  // Must run before the base setter, as offsetX() still has to give the old value. From 10 to 32,
  // a shadow at 5 goes to 27.
  if (dropShadow()) dropShadow()->setOffsetX(dropShadow()->offsetX() + offset - offsetX());
  VortElement::setOffsetX(offset);
}

void VortImage::setOffsetY(double offset) {
  if (dropShadow()) dropShadow()->setOffsetY(dropShadow()->offsetY() + offset - offsetY());
  VortElement::setOffsetY(offset);
}

void VortImage::setScaleX(double scale) {
  if (dropShadow()) dropShadow()->setScaleX(scale);
  // The slices take the wanted scale and return what the element itself is to store; scaleX()
  // reads the two back.
  VortElement::setScaleX(slices() ? slices()->stretchX(scale) : scale);
}

void VortImage::setScaleY(double scale) {
  if (dropShadow()) dropShadow()->setScaleY(scale);
  VortElement::setScaleY(slices() ? slices()->stretchY(scale) : scale);
}

double VortImage::scaleX() const {
  const double stored = VortElement::scaleX();
  // A stored 1 means that the slices carry the scale, so theirs is the one to report.
  return slices() && stored == 1 ? slices()->scaleX() : stored;
}

double VortImage::scaleY() const {
  const double stored = VortElement::scaleY();
  return slices() && stored == 1 ? slices()->scaleY() : stored;
}
