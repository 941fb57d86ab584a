/*
 * Fetches a file through loadFile() and delivers it in one of two ways. Compressed bytes go
 * straight to the binding, while a decoded picture is brought to texture size by fromPicture() and
 * passed to a callback. cache() uses the same conversion, but goes through the BitmapDataCache.
 */
#include "renderer/texture/FileTextureSource.h"

#include <stdexcept>

#include "platform/core/BackgroundWork.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "renderer/texture/BitmapDataCache.h"
#include "renderer/texture/VortTextureBinding.h"
#include "renderer/texture/loadFile.h"

FileTextureSource::FileTextureSource(std::string url, int width, int height, bool transparent,
                                     double pixelDensity, bool compressed)
    : VortTextureSource(width, height, transparent, pixelDensity),
      _url(std::move(url)),
      _compressed(compressed) {
  debugTrace("FileTextureSource " + withoutQuery(_url));
}

void FileTextureSource::upload(const std::shared_ptr<VortTextureBinding>& binding) {
  if (!_compressed) return VortTextureSource::upload(binding);
  loadFile(_url, HttpLoader::Form::Bytes,
           [binding](HttpLoader& loader) { binding->uploadCompressedTexture(loader.bytes); });
}

std::shared_ptr<Bitmap> FileTextureSource::fromPicture(const std::shared_ptr<Bitmap>& picture) {
  // Must come first: the texture size that bitmapToTextureBitmap() works with follows from this
  // one.
  if (width() == 0 || height() == 0) resize(picture->width(), picture->height());
  return bitmapToTextureBitmap(picture);
}

void FileTextureSource::getBitmapData(const PixelsCallback& callback) {
  if (_compressed) throw std::logic_error("getBitmapData called for compressed texture");
  loadFile(_url, HttpLoader::Form::Picture, [source = self(this), callback](HttpLoader& loader) {
    const auto picture = loader.picture;
    // The binding takes null for a failed upload and still calls those who wait.
    if (!picture) return callback(nullptr);
    const bool fits =
        picture->width() == source->textureWidth() && picture->height() == source->textureHeight();
    const bool sizeIsKnown = source->width() != 0 && source->height() != 0;
    // An unknown size is handled here because fromPicture() then resizes the source, which the
    // work posted below doesn't do.
    if (fits || !sizeIsKnown) return callback(source->fromPicture(picture));
    // Scaling a large sheet takes the time of several frames.
    const auto scaled = std::make_shared<std::shared_ptr<Bitmap>>();
    // The worker fills the shared slot and the second function reads it; the captured source lives
    // until the scaling is done.
    Platform::the().work->post([source, picture, scaled] { *scaled = source->fromPicture(picture); },
                               [scaled, callback] { callback(*scaled); });
  });
}

void FileTextureSource::cache(const PixelsCallback& callback) {
  BitmapDataCache::getInstance().acquire(
      _url, true, callback,
      [source = self(this)](std::shared_ptr<Bitmap> picture) { return source->fromPicture(picture); });
}

std::string FileTextureSource::toString() const {
  return "FileTextureSource " + withoutQuery(_url) + " " + sizeText();
}
