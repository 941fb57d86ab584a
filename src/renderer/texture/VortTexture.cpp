/*
 * Keeps one rectangle of a sheet in the units that drawing needs. setTextureDimensions() derives
 * texture pixels and points from source pixels, and updateTextureBox() turns the texture pixels
 * into fractions of the sheet, which have to be computed again when the sheet's size changes.
 * picture() and reflected() choose among these prepared values by the flags, while getBitmapData()
 * cuts the same rectangle out of the source's pixels.
 */
#include "renderer/texture/VortTexture.h"

#include <algorithm>

#include "platform/core/DebugOutput.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {
constexpr double RimPx = 0.5;  // texture pixels: where a smooth edge has faded out
}

void VortTexture::setTextureDimensions(int x, int y, int width, int height, int offsetX, int offsetY) {
  const VortTextureSource& source = *Atlas.textureSource();
  const double factor = source.bitmapScaleFactor();
  const double density = source.pixelDensity();
  SourceX = x;
  SourceY = y;
  SourceWidth = width;
  SourceHeight = height;
  // With a factor of 0.5 and a density of 2, a width of 100 at x 20 becomes 50 texture pixels at
  // 10, and 50 points.
  PixelX = x * factor;
  PixelY = y * factor;
  PixelWidth = width ? width * factor : source.textureWidth();
  PixelHeight = height ? height * factor : source.textureHeight();
  TextureWidth = width / density;
  TextureHeight = height / density;
  OffsetX = offsetX / density;
  OffsetY = offsetY / density;
  updateTextureBox();
}

void VortTexture::updateTextureBox() {
  const double width = Atlas.textureSource()->textureWidth();
  const double height = Atlas.textureSource()->textureHeight();
  // Dividing by 0 would spoil the box. VortTextureAtlas::updateSource() calls again once the
  // source has its size.
  if (width == 0 || height == 0) return;  // not known yet
  const auto box = [=](double left, double top, double right, double bottom) {
    return TextureBox{static_cast<float>(left / width), static_cast<float>(top / height),
                      static_cast<float>(right / width), static_cast<float>(bottom / height)};
  };
  const double right = PixelX + PixelWidth, bottom = PixelY + PixelHeight;
  const auto [minU, minV, maxU, maxV] = box(PixelX, PixelY, right, bottom);
  MinU = minU, MinV = minV, MaxU = maxU, MaxV = maxV;
  _pixelU = static_cast<float>(1 / width);

  // The rim stops at the sheet's border: a left edge at 10 moves to 9.5, one at 0 stays.
  const double rimLeft = std::max(PixelX - RimPx, 0.0), rimRight = std::min(right + RimPx, width);
  const double rimTop = std::max(PixelY - RimPx, 0.0), rimBottom = std::min(bottom + RimPx, height);
  const double pointsPerPixelX = TextureWidth / PixelWidth, pointsPerPixelY = TextureHeight / PixelHeight;
  // The area grows by as much as the box, so the picture itself keeps its place and scale.
  _withRim = {{OffsetX - (PixelX - rimLeft) * pointsPerPixelX, OffsetY - (PixelY - rimTop) * pointsPerPixelY,
               (rimRight - rimLeft) * pointsPerPixelX, (rimBottom - rimTop) * pointsPerPixelY},
              box(rimLeft, rimTop, rimRight, rimBottom)};
}

VortTexture::Picture VortTexture::picture() const {
  Picture picture{{OffsetX, OffsetY, TextureWidth, TextureHeight}, {MinU, MinV, MaxU, MaxV}};
  if (ClearAround) picture = _withRim;
  if (Reflect) {  // up to the seam, one pixel short of the rectangle
    // This cuts the right rim off again: from -0.5 to a seam at 50 the width is 50.5.
    picture.area.width = OffsetX + TextureWidth - picture.area.x;
    picture.box.maxU = MaxU - _pixelU;
  }
  if (FlipU) std::swap(picture.box.minU, picture.box.maxU);
  return picture;
}

VortTexture::Picture VortTexture::reflected() const {
  auto [area, box] = picture();
  // Starts at the seam with the box swapped, so both halves meet at the same texture column.
  area.x = OffsetX + TextureWidth;
  std::swap(box.minU, box.maxU);
  return {area, box};
}

std::shared_ptr<Bitmap> VortTexture::getBitmapData(const Callback<std::shared_ptr<Bitmap>>& onComplete) {
  const auto sheet = std::static_pointer_cast<VortTextureAtlas>(Atlas.shared_from_this());
  const auto picture = std::make_shared<Bitmap>(static_cast<int>(PixelWidth), static_cast<int>(PixelHeight),
                                                sheet->textureSource()->transparent());
  const Rect area{PixelX, PixelY, PixelWidth, PixelHeight};
  // The captured sheet keeps the source and this texture alive until the pixels come.
  sheet->textureSource()->getBitmapData([sheet, picture, area, onComplete](std::shared_ptr<Bitmap> pixels) {
    if (pixels) {
      picture->copy(*pixels, area, {0, 0});
    } else {
      debugOutput("failed to get bitmap data " + sheet->toString());
    }
    onComplete(picture);
  });
  return picture;
}
