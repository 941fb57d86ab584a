/*
 * Creates the symbol anew for the upload and passes its bitmap straight on.
 */
#include "renderer/texture/EmbeddedTextureSource.h"

#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"

void EmbeddedTextureSource::getBitmapData(const PixelsCallback& callback) {
  callback(displayObjectToTextureBitmap(*Platform::the().symbols->create(_symbol)));
}
