#pragma once

#include <functional>

#include "renderer/texture/VortTextureSource.h"

// Pixels from a function that builds a bitmap of the texture's size afresh at every upload, or gives none.
class CustomTextureSource : public VortTextureSource {
 public:
  using Builder = std::function<std::shared_ptr<Bitmap>()>;

  CustomTextureSource(Builder builder, int width, int height, bool transparent, double pixelDensity)
      : VortTextureSource(width, height, transparent, pixelDensity), _builder(std::move(builder)) {}

  void getBitmapData(const PixelsCallback& callback) override { callback(_builder()); }
  std::string toString() const override { return "CustomTextureSource " + sizeText(); }

 private:
  Builder _builder;
};
