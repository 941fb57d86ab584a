/*
 * Receives a sheet's pixels from its source, now or later, and tells those who wait. Bitmaps,
 * compressed files and drawings made aside all end in uploadEnded(), after failures too, unless
 * dispose() has come first.
 */
#include "renderer/texture/VortTextureBinding.h"

#include <exception>
#include <string>

#include "platform/core/DebugOutput.h"

namespace {

// What the GPU refuses is reported here: files arrive when nobody is left to hear of it.
template <class Upload>
void guarded(Upload upload) {
  try {
    upload();
  } catch (const std::exception& error) {
    debugOutput(std::string("error uploading texture: ") + error.what());
  }
}

}  // namespace

void VortTextureBinding::callWhenReady(const Callback<>& onReady) {
  if (_attempted) return onReady();
  _waiting.push_back(onReady);
}

void VortTextureBinding::uploadTexture(const Bitmap* bitmap) {
  if (!_context) return;
  guarded([&] {
    if (!bitmap) return;
    auto texture = std::dynamic_pointer_cast<GpuTexture>(_texture);
    // A texture of the same size is filled again instead of being replaced.
    if (!texture || texture->width() != bitmap->width() || texture->height() != bitmap->height()) {
      texture = _context->createTexture(bitmap->width(), bitmap->height());
    }
    texture->upload(*bitmap);
    // Set after upload(), so a bitmap that the GPU refuses leaves the former texture in place.
    _texture = std::move(texture);
  });
  uploadEnded();
}

void VortTextureBinding::uploadCompressedTexture(std::span<const std::uint8_t> file) {
  if (!_context) return;
  guarded([&] {
    if (!file.empty()) _texture = _context->createCompressedTexture(file);
  });
  uploadEnded();
}

bool VortTextureBinding::drawAside(AsideDrawing::Draw draw) {
  _drawing = AsideDrawing::start(std::move(draw), [this] { finishDrawing(); });
  return _drawing != nullptr;
}

void VortTextureBinding::finishDrawing() {
  // Taken out first: the drawing's end and a caller who can't wait may both come here, and the
  // second finds nothing.
  const auto drawing = std::exchange(_drawing, nullptr);
  if (!drawing) return;
  std::shared_ptr<Bitmap> picture;
  guarded([&] { picture = drawing->picture(); });
  uploadTexture(picture.get());
}

void VortTextureBinding::uploadEnded() {
  // Set before the calls, so that a callback registered by one of them runs at once.
  _attempted = true;
  for (const auto& onReady : takeWaiting()) onReady();
}

void VortTextureBinding::dispose() {
  if (_texture) _texture->dispose();
  _texture.reset();
  _drawing.reset();
  _context.reset();
  _waiting.clear();
}
