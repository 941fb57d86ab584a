#include "renderer/texture/EmbeddedTextureSource.h"

#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"

void EmbeddedTextureSource::getBitmapData(const PixelsCallback& callback) {
  const auto symbol = Platform::the().symbols->create(_symbol);
  callback(symbol ? displayObjectToTextureBitmap(*symbol) : nullptr);
}
