#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "platform/core/Geometry.h"
#include "platform/display/PixelMemory.h"

class DisplayObject;

enum class Quality { Medium, High };

// A picture in memory: 32-bit colour, multiplied by alpha, in Cairo's ARGB order (native-endian 0xAARRGGBB).
class Bitmap {
 public:
  static constexpr int MaxSize = 4096;

  // Throws std::invalid_argument for a side of 0 or above MaxSize. `color` is 0xAARRGGBB, not multiplied.
  Bitmap(int width, int height, bool transparent = true, std::uint32_t color = 0);
  Bitmap(const Bitmap& other);
  Bitmap& operator=(const Bitmap&) = delete;

  int width() const { return _width; }
  int height() const { return _height; }
  bool transparent() const { return _transparent; }

  std::uint32_t pixel(int x, int y) const { return data()[index(x, y)]; }  // multiplied by alpha
  std::uint32_t* row(int y) { return data() + index(0, y); }
  const std::uint32_t* row(int y) const { return data() + index(0, y); }
  std::uint32_t* data() {
    ++_changes;
    return _pixels.as<std::uint32_t>();
  }
  const std::uint32_t* data() const { return _pixels.as<std::uint32_t>(); }
  int strideBytes() const { return _width * 4; }
  // Grows with every access to the pixels that may write.
  std::uint32_t changes() const { return _changes; }

  void fill(const Rect& area, std::uint32_t color);
  // Copies part of another bitmap, blended by its alpha.
  void copy(const Bitmap& source, const Rect& sourceArea, Point target);
  // The smallest rectangle around all pixels with alpha above 0.
  Rect visibleBounds() const;

  // Draws a node as it is now. Its own place, scale, turn and colours are left out; its filters and all of
  // its descendants are drawn. `matrix` carries node units to pixels.
  void draw(DisplayObject& node, const Matrix& matrix = {}, bool smoothing = true,
            Quality quality = Quality::High);
  // The same within an area of whole pixels.
  void draw(DisplayObject& node, const Matrix& matrix, const Rect& area, Quality quality);
  // The same with colours that come from around the node.
  void draw(DisplayObject& node, const Matrix& matrix, const ColorTransform& colors, Quality quality);
  void draw(const Bitmap& source, const Matrix& matrix = {}, bool smoothing = true);

 private:
  std::size_t count() const { return index(0, _height); }
  std::size_t index(int x, int y) const {
    return static_cast<std::size_t>(y) * static_cast<std::size_t>(_width) + static_cast<std::size_t>(x);
  }

  int _width;
  int _height;
  bool _transparent;
  PixelMemory _pixels;
  std::uint32_t _changes = 0;
};

// PNG or JPEG bytes to a picture; none for anything else, cut-off files included. JPEGs with a side beyond
// maxSide (0: Bitmap::MaxSize) are decoded at a half, a quarter or an eighth of their size; whatever is still
// too large, or larger than any photo, is refused before it is decoded.
std::shared_ptr<Bitmap> decodePicture(std::span<const std::uint8_t> bytes, int maxSide = 0);
std::vector<std::uint8_t> encodePng(const Bitmap& bitmap);
