#pragma once

#include <memory>
#include <string>
#include <utility>

#include "platform/core/Callback.h"
#include "platform/core/Geometry.h"
#include "platform/display/Bitmap.h"

class VortTextureAtlas;

// Texture coordinates of a quad's top left and bottom right corners.
struct TextureBox {
  float minU = 0, minV = 0, maxU = 0, maxV = 0;
};

// A named rectangle of a sheet (sub-texture). Made by its sheet; whoever holds one holds the whole sheet.
//
// Three lengths: source pixels as authored; texture pixels as uploaded, scaled down to the display; points,
// the layout units of the scene.
class VortTexture {
 public:
  VortTexture(VortTextureAtlas& atlas, std::string name) : Atlas(atlas), Name(std::move(name)) {}

  VortTextureAtlas& Atlas;
  const std::string Name;

  int SourceX = 0, SourceY = 0, SourceWidth = 0, SourceHeight = 0;  // source pixels
  double PixelX = 0, PixelY = 0, PixelWidth = 0, PixelHeight = 0;   // texture pixels
  double TextureWidth = 0, TextureHeight = 0;                       // points
  double OffsetX = 0, OffsetY = 0;  // points: the picture's top left corner from the element's origin
  float MinU = 0, MinV = 0, MaxU = 1, MaxV = 1;

  // The rectangle holds the left half of a symmetric picture: it is drawn again, mirrored, to its right.
  bool Reflect = false;
  // Drawn mirrored in its place (right pieces of a mirrored picture that is cut in nine).
  bool FlipU = false;
  // The sheet is clear for a texture pixel around the rectangle. Half of it is drawn with the picture: edges
  // are smooth then when it is turned or lies between pixels.
  bool ClearAround = false;

  double Width() const { return Reflect ? 2 * TextureWidth : TextureWidth; }  // points
  double Height() const { return TextureHeight; }

  // All in source pixels. A width or height of 0 covers the whole texture and draws nothing.
  void setTextureDimensions(int x, int y, int width, int height, int offsetX, int offsetY);
  void updateTextureBox();  // after the sheet's size has changed
  // What to draw, in points from the element's origin, and what the reflection adds to it.
  struct Picture {
    Rect area;
    TextureBox box;
  };
  Picture picture() const;
  Picture reflected() const;

  // A new bitmap of the texture pixels, filled when the sheet's pixels have come: at once, or later for
  // files. It stays blank when they can't be had.
  std::shared_ptr<Bitmap> getBitmapData(const Callback<std::shared_ptr<Bitmap>>& onComplete = nullptr);

 private:
  Picture _withRim;   // as far as the sheet goes
  float _pixelU = 0;  // width of a texture pixel
};
