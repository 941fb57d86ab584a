/*
 * Settles how large a source becomes as a texture and how its pixels get there. The size follows
 * from the authored size, the pixel density and the display, and the conversions here aim at a
 * bitmap of that size. upload() picks between a drawing made aside and getBitmapData(), which the
 * derived classes supply.
 */
#include "renderer/texture/VortTextureSource.h"

#include <algorithm>
#include <cmath>

#include "platform/core/DebugOutput.h"
#include "platform/display/Picture.h"
#include "renderer/VortUtils.h"
#include "renderer/texture/VortTextureAtlas.h"

VortTextureSource::VortTextureSource(int width, int height, bool transparent, double pixelDensity)
    : _width(width), _height(height), _transparent(transparent), _pixelDensity(pixelDensity) {}

double VortTextureSource::bitmapScaleFactor() const {
  // Pictures are scaled down, not up: a pixel density of 2 gives 0.5 at a drawing density of 1,
  // and 1 at a drawing density of 3.
  return compressed() ? 1 : std::min(1.0, VortUtils::drawingDensity() / _pixelDensity);
}

int VortTextureSource::textureSide(int side) const {
  // Rounds up so that no part of a pixel is lost: 101 at 0.5 gives 51, or 64 when a power of two
  // is needed.
  const double scaled = std::ceil(side * bitmapScaleFactor());
  if (!compressed() && !VortTextureAtlas::PowerOfTwoRequired) return static_cast<int>(scaled);
  return static_cast<int>(VortUtils::getNextPowerOfTwo(static_cast<std::uint32_t>(scaled)));
}

int VortTextureSource::textureWidth() const {
  return textureSide(_width);
}

int VortTextureSource::textureHeight() const {
  return textureSide(_height);
}

void VortTextureSource::resize(int width, int height) {
  _width = width;
  _height = height;
}

void VortTextureSource::upload(const std::shared_ptr<VortTextureBinding>& binding) {
  const bool mayWait = !binding->drawsHere(textureWidth() * textureHeight());
  // Without a drawing, or without a thread to make it, the pixels come from getBitmapData() below.
  if (auto draw = mayWait ? takeDrawing() : nullptr; draw && binding->drawAside(std::move(draw))) return;
  getBitmapData([binding](std::shared_ptr<Bitmap> pixels) { binding->uploadTexture(pixels.get()); });
}

std::string VortTextureSource::sizeText() const {
  return std::to_string(_width) + "x" + std::to_string(_height);
}

std::shared_ptr<Bitmap> VortTextureSource::displayObjectToTextureBitmap(DisplayObject& object) const {
  if (const auto picture = dynamic_cast<const Picture*>(&object))
    return bitmapToTextureBitmap(picture->bitmap);

  const auto drawn = std::make_shared<Bitmap>(textureWidth(), textureHeight(), _transparent);
  drawn->draw(object, toTexture(object), true, VortUtils::RenderQuality);
  return drawn;
}

AsideDrawing::Draw VortTextureSource::takeDrawingOf(const DisplayObject& object) const {
  // Size, place and quality are fixed now and captured by value; the drawing doesn't need this
  // source when it runs.
  return [object = object.still(), place = toTexture(object), width = textureWidth(),
          height = textureHeight(), transparent = _transparent, quality = VortUtils::RenderQuality] {
    auto drawn = std::make_shared<Bitmap>(width, height, transparent);
    drawn->draw(*object, place, true, quality);
    return drawn;
  };
}

Matrix VortTextureSource::toTexture(const DisplayObject& object) const {
  const double scaleX = object.scaleX() * bitmapScaleFactor();
  const double scaleY = object.scaleY() * bitmapScaleFactor();
  const Rect bounds = object.localBounds();
  // Moves the object's top left corner to 0, 0: with bounds.x at -20 and a scale of 2 * 0.5, the
  // shift is 20.
  return {scaleX, 0, 0, scaleY, -bounds.x * scaleX, -bounds.y * scaleY};
}

std::shared_ptr<Bitmap> VortTextureSource::bitmapToTextureBitmap(
    const std::shared_ptr<Bitmap>& bitmap) const {
  const int width = textureWidth(), height = textureHeight();
  if (width == 0 || height == 0) debugOutput("invalid texture size");
  if (!bitmap || (bitmap->width() == width && bitmap->height() == height)) return bitmap;

  const auto scaled = std::make_shared<Bitmap>(width, height, _transparent);
  const double factor = bitmapScaleFactor();
  if (factor == 1) {
    // Sizes differ at a factor of 1 when, for example, 100 x 60 is padded to 128 x 64: the picture
    // stays unscaled in the top left corner.
    scaled->copy(*bitmap, {0, 0, static_cast<double>(bitmap->width()), static_cast<double>(bitmap->height())},
                 {0, 0});
  } else {
    // Scaled by the factor rather than to fill the bitmap, to match VortTexture's PixelX, which is
    // x * factor.
    scaled->draw(*bitmap, Matrix::scaling(factor, factor), true);
  }
  return scaled;
}
