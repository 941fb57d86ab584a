#pragma once

#include "renderer/texture/VortTextureSource.h"

// A symbol of the art library, made and drawn afresh at every upload.
class EmbeddedTextureSource : public VortTextureSource {
 public:
  EmbeddedTextureSource(std::string symbol, int width, int height, bool transparent = true,
                        double pixelDensity = 1)
      : VortTextureSource(width, height, transparent, pixelDensity), _symbol(std::move(symbol)) {}

  void getBitmapData(const PixelsCallback& callback) override;
  std::string toString() const override { return "EmbeddedTextureSource " + _symbol + " " + sizeText(); }

 private:
  std::string _symbol;
};
