/*
 * Turns images of many kinds, and authored display objects, into textures, atlases and elements. A
 * visitor picks the texture source for the kind of image, an atlas is made around that source, and
 * the single-texture methods then register one named region on it. Authored sprites go through
 * ArtPacker and ArtConverter instead. Sizes are worked out in pixels from a density, which is by
 * default the screen's density times the stage's scale.
 */
#include "renderer/VortUtils.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "framework/Console.h"
#include "platform/display/DisplayContainer.h"
#include "renderer/ArtConverter.h"
#include "renderer/ArtPacker.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/DisplayObjectTextureSource.h"
#include "renderer/texture/EmbeddedTextureSource.h"
#include "renderer/texture/FileTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

double VortUtils::ScreenPixelDensity = 1;
Quality VortUtils::RenderQuality = Quality::Medium;

// Pixels to draw for one unit: a screen density of 2 with a content scale of 1.5 gives 3.
double VortUtils::drawingDensity() {
  return ScreenPixelDensity * VortStage::ContentScaleFactor;
}

// A power of two is returned as it is: 64 gives 64, 65 gives 128, and 0 gives 1. `number` must not
// exceed 2^31, the largest power that fits the type.
std::uint32_t VortUtils::getNextPowerOfTwo(std::uint32_t number) {
  std::uint32_t power = 1;
  while (power < number) power *= 2;
  return power;
}

// Textures of anything.

namespace {

// Downloaded pictures may exceed the largest texture: they are scaled down and keep their size in the scene.
std::shared_ptr<VortTextureSource> fitting(const std::shared_ptr<Bitmap>& bitmap) {
  // The smaller ratio wins, which keeps the proportions, and 1.0 prevents enlarging. With a limit
  // of 4096 both ways, a picture of 8192 x 1000 gets 0.5 and becomes 4096 x 500.
  const double scale =
      std::min({1.0, static_cast<double>(VortTextureAtlas::MaxTextureWidth) / bitmap->width(),
                static_cast<double>(VortTextureAtlas::MaxTextureHeight) / bitmap->height()});
  if (scale == 1) return make<BitmapTextureSource>(bitmap);
  // A very thin picture would otherwise be cut to no pixels: 1 * 0.5 truncates to 0.
  const auto side = [scale](int px) { return std::max(1, static_cast<int>(px * scale)); };
  const auto scaled =
      std::make_shared<Bitmap>(side(bitmap->width()), side(bitmap->height()), bitmap->transparent());
  scaled->draw(*bitmap, Matrix::scaling(scale, scale));
  // The density falls with the pixels, so the quotient stays: 8192 pixels at density 1 and 4096 at
  // 0.5 are both 8192 units.
  return make<BitmapTextureSource>(scaled, VortUtils::ScreenPixelDensity * scale);
}

// Makes the texture source that suits the kind of image.
struct SourceMaker {
  // A visitor for AnyImage with one overload for each kind; a new kind needs its own here. An
  // empty pointer or builder gives no source, which the caller turns into an exception. Finished
  // sources and bitmaps bring their own size and density, so these settings don't reach them.
  int width, height;
  bool transparent;
  double pixelDensity;
  bool compressed;

  std::shared_ptr<VortTextureSource> operator()(const std::shared_ptr<VortTextureSource>& source) const {
    return source;
  }
  std::shared_ptr<VortTextureSource> operator()(const std::shared_ptr<Bitmap>& bitmap) const {
    return bitmap ? fitting(bitmap) : nullptr;
  }
  std::shared_ptr<VortTextureSource> operator()(const std::shared_ptr<DisplayObject>& object) const {
    if (!object) return nullptr;
    return make<DisplayObjectTextureSource>(object, width, height, transparent, pixelDensity);
  }
  std::shared_ptr<VortTextureSource> operator()(const std::string& url) const {
    return make<FileTextureSource>(url, width, height, transparent, pixelDensity, compressed);
  }
  std::shared_ptr<VortTextureSource> operator()(const EmbeddedArt& art) const {
    return make<EmbeddedTextureSource>(art.symbol, width, height, transparent, pixelDensity);
  }
  std::shared_ptr<VortTextureSource> operator()(const CustomTextureSource::Builder& builder) const {
    if (!builder) return nullptr;
    return make<CustomTextureSource>(builder, width, height, transparent, pixelDensity);
  }
};

// A display object may reach left of or above its origin, so its frame can start at a negative
// position. Other kinds start at 0, 0 with the size asked for.
Rect frameOf(const AnyImage& image, double width, double height) {
  if (const auto object = std::get_if<std::shared_ptr<DisplayObject>>(&image); object && *object) {
    return (*object)->localBounds();
  }
  return {0, 0, width, height};
}

int roundedUp(double length) {
  return static_cast<int>(std::ceil(length));
}

}  // namespace

std::shared_ptr<VortTextureAtlas> VortUtils::anythingToTextureAtlas(const AnyImage& image, int width,
                                                                    int height, bool transparent,
                                                                    double pixelDensity, bool compressed) {
  const auto source = std::visit(SourceMaker{width, height, transparent, pixelDensity, compressed}, image);
  // Also reached by an empty bitmap, object, builder or source, as none of them yields a source.
  if (!source) throw std::invalid_argument("invalid texture image");
  return make<VortTextureAtlas>(source);
}

std::shared_ptr<VortTexture> VortUtils::anythingToTexture(const AnyImage& image, int width, int height,
                                                          bool transparent, double pixelDensity,
                                                          bool compressed) {
  // A bitmap knows its size, so the size, transparency and density arguments are ignored and the
  // texture covers the whole of it.
  if (std::holds_alternative<std::shared_ptr<Bitmap>>(image)) {
    return anythingToTextureAtlas(image)->addWhole();
  }
  // The frame is taken before zero sizes are replaced, because those are filled from it. For a
  // display object, 0 thus means its own bounds rounded up; for a file or a builder, 0 stays 0.
  const Rect frame = frameOf(image, width, height);
  if (width == 0) width = roundedUp(frame.width);
  if (height == 0) height = roundedUp(frame.height);
  const auto atlas = anythingToTextureAtlas(image, width, height, transparent, pixelDensity, compressed);
  return atlas->addTexture("default", 0, 0, static_cast<int>(frame.width), static_cast<int>(frame.height),
                           static_cast<int>(frame.x), static_cast<int>(frame.y));
}

std::shared_ptr<VortTexture> VortUtils::displayObjectToTexture(const std::shared_ptr<DisplayObject>& object,
                                                               double pixelDensity) {
  // No object gives a texture of a 2 x 2 bitmap, so callers needn't handle a missing one.
  if (!object) return anythingToTexture(std::make_shared<Bitmap>(2, 2));
  const double density = pixelDensity > 0 ? pixelDensity : drawingDensity();
  // The object's own scale counts as well, because it stays on the object inside the holder: 100
  // units at scale 0.5 and density 2 take 100 pixels.
  const Rect px =
      Matrix::scaling(object->scaleX() * density, object->scaleY() * density).bounds(object->localBounds());

  // The density goes on a holder, which leaves the object's own scale as it was set.
  const auto holder = make<DisplayContainer>();
  holder->addChild(object);
  holder->setScaleX(density);
  holder->setScaleY(density);

  const int width = roundedUp(px.width), height = roundedUp(px.height);
  const auto source = make<DisplayObjectTextureSource>(holder, width, height, true, density);
  source->filterScale = density;
  const auto atlas = make<VortTextureAtlas>(source);
  return atlas->addTexture("default", 0, 0, width, height, static_cast<int>(px.x), static_cast<int>(px.y));
}

// Authored art.

std::shared_ptr<VortTextureAtlas> VortUtils::buildTextureAtlas(const std::shared_ptr<DisplayObject>& sprite,
                                                               const std::vector<std::string>& instanceNames,
                                                               int textureWidth, int textureHeight,
                                                               int maxWidth, double pixelDensity,
                                                               int padding) {
  // Zero or a negative density asks for the current drawing density.
  const double density = pixelDensity > 0 ? pixelDensity : drawingDensity();
  if (!sprite) return anythingToTextureAtlas(std::make_shared<Bitmap>(2, 2));
  return ArtPacker({sprite, instanceNames}, {textureWidth, textureHeight, maxWidth, density, padding})
      .makeAtlas();
}

std::shared_ptr<VortElementContainer> VortUtils::spriteToVortElement(
    const std::shared_ptr<DisplayObject>& sprite, std::vector<std::string> instanceNames, int textureWidth,
    int textureHeight, int maxWidth, int padding) {
  if (!sprite) return make<VortElementContainer>();
  // Without names the sprite itself is the selection, by its own instance name.
  if (instanceNames.empty()) instanceNames.push_back(sprite->name);
  const ArtSelection selection(sprite, std::move(instanceNames));
  // Packer and converter get the same selection, so that the converter finds a packed picture for
  // what it meets in the sprite.
  const ArtPacker packer(selection, {textureWidth, textureHeight, maxWidth, drawingDensity(), padding});
  const auto element = ArtConverter(selection, packer).convert(*sprite);
  // A sprite that converts to a container is returned directly. Any other element is wrapped in
  // one, and a sprite that yields nothing is reported and gives an empty container, so the result
  // is never null.
  if (const auto container = std::dynamic_pointer_cast<VortElementContainer>(element)) return container;

  const auto container = make<VortElementContainer>();
  container->isAuthored = true;
  if (element) {
    container->addChild(element);
  } else {
    Console::error("Nothing to show of " + sprite->symbolName() + " " + sprite->name);
  }
  return container;
}
