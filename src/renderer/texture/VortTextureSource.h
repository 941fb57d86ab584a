#pragma once

#include <memory>
#include <string>

#include "platform/core/Callback.h"
#include "platform/display/AsideDrawing.h"
#include "platform/display/Bitmap.h"

class DisplayObject;
class VortTextureBinding;

// Where a sheet's pixels come from, and how many of them make a layout unit. A source gives its pixels as
// often as it is asked: after a lost context the sheet is uploaded again. Sizes are source pixels; the
// texture is scaled down to the display's density, never up.
class VortTextureSource : public Object {
 public:
  using PixelsCallback = Callback<std::shared_ptr<Bitmap>>;

  VortTextureSource(int width, int height, bool transparent, double pixelDensity);

  int width() const { return _width; }  // 0: not known yet
  int height() const { return _height; }
  bool transparent() const { return _transparent; }
  double pixelDensity() const { return _pixelDensity; }  // source pixels per unit

  // Compressed pixels are uploaded as they are, into a texture of powers of two.
  virtual bool compressed() const { return false; }

  // Texture pixels per source pixel, at most 1.
  double bitmapScaleFactor() const;
  int textureWidth() const;
  int textureHeight() const;
  void resize(int width, int height);

  // Fills the sheet's texture, at once or later.
  virtual void upload(const std::shared_ptr<VortTextureBinding>& binding);
  // Calls back, at once or later, with a bitmap of the texture's size, or with none.
  virtual void getBitmapData(const PixelsCallback& callback) = 0;

  // The authored art that one of the sheet's pictures shows, for tools that read the screen; or none.
  virtual std::shared_ptr<DisplayObject> artOf(const std::string& /*picture*/) const { return nullptr; }

  virtual std::string toString() const = 0;

 protected:
  // The picture as it is now, to be drawn on any thread. None: `getBitmapData` alone gives the pixels.
  virtual AsideDrawing::Draw takeDrawing() { return nullptr; }

  std::string sizeText() const;  // "640x480"

  // The texture's bitmap from a node of the display tree as it is now, from its top left corner. The node's
  // own scale counts, its place and turn don't.
  std::shared_ptr<Bitmap> displayObjectToTextureBitmap(DisplayObject& object) const;
  AsideDrawing::Draw takeDrawingOf(const DisplayObject& object) const;
  // The bitmap itself when it has the texture's size.
  std::shared_ptr<Bitmap> bitmapToTextureBitmap(const std::shared_ptr<Bitmap>& bitmap) const;

 private:
  Matrix toTexture(const DisplayObject& object) const;
  int textureSide(int side) const;

  int _width, _height;
  bool _transparent;
  double _pixelDensity;
};
