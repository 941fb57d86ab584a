#pragma once

#include "renderer/texture/VortTextureSource.h"

// A bitmap kept in memory. Its owner may draw into it and have the sheet refreshed.
class BitmapTextureSource : public VortTextureSource {
 public:
  // A density of 0 or less stands for the display's.
  explicit BitmapTextureSource(std::shared_ptr<Bitmap> bitmap, double pixelDensity = 0);

  const std::shared_ptr<Bitmap>& bitmap() const { return _bitmap; }
  void dispose() { _bitmap.reset(); }  // it has no pixels to give from then on

  void getBitmapData(const PixelsCallback& callback) override;
  std::string toString() const override { return "BitmapTextureSource " + sizeText(); }

 private:
  std::shared_ptr<Bitmap> _bitmap;
};
