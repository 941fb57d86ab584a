#pragma once

#include "renderer/texture/VortTextureSource.h"

// A picture file at an address, loaded and decoded in the background at every upload. Compressed files hold a
// texture in a form of the GPU: they are uploaded as they are, into a texture of powers of two, and their
// pixels can't be read back.
class FileTextureSource : public VortTextureSource {
 public:
  // A size of 0 is taken from the picture; the sheet's description must tell it before the sheet is uploaded.
  explicit FileTextureSource(std::string url, int width = 0, int height = 0, bool transparent = true,
                             double pixelDensity = 1, bool compressed = false);

  const std::string& url() const { return _url; }
  bool compressed() const override { return _compressed; }

  void upload(const std::shared_ptr<VortTextureBinding>& binding) override;
  void getBitmapData(const PixelsCallback& callback) override;
  // Keeps the texture's bitmap in the BitmapDataCache.
  void cache(const PixelsCallback& callback = nullptr);
  std::string toString() const override;

 private:
  std::shared_ptr<Bitmap> fromPicture(const std::shared_ptr<Bitmap>& picture);

  std::string _url;
  bool _compressed;
};
