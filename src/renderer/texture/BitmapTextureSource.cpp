/*
 * Offers a shared bitmap as a texture source, reading it anew at each request.
 */
#include "renderer/texture/BitmapTextureSource.h"

#include "renderer/VortUtils.h"

// The base is initialized first, so the size is read before the pointer is moved.
BitmapTextureSource::BitmapTextureSource(std::shared_ptr<Bitmap> bitmap, double pixelDensity)
    : VortTextureSource(bitmap->width(), bitmap->height(), bitmap->transparent(),
                        pixelDensity > 0 ? pixelDensity : VortUtils::ScreenPixelDensity),
      _bitmap(std::move(bitmap)) {}

void BitmapTextureSource::getBitmapData(const PixelsCallback& callback) {
  callback(bitmapToTextureBitmap(_bitmap));
}
