/*
 * Fills, copies, measures and draws on pixels that are stored multiplied by alpha. Fill and copy
 * write them directly, with coordinates rounded to whole pixels and cut to the bitmap; the draw
 * methods wrap the same memory in a Cairo surface for the length of the call and leave the work to
 * Canvas. A bitmap that is its own source is duplicated first.
 */
#include "platform/display/Bitmap.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <stdexcept>
#include <string>

#include "platform/display/Canvas.h"
#include "platform/display/DisplayObject.h"

namespace {

std::uint32_t multipliedByAlpha(std::uint32_t color) {
  const std::uint32_t alpha = color >> 24;
  // Adding 127 before the division rounds to the nearest value: at alpha 128 a channel of 255
  // becomes 32767 / 255 = 128, and a channel of 1 becomes 255 / 255 = 1 instead of 0.
  const auto channel = [&](int shift) { return ((color >> shift & 0xFF) * alpha + 127) / 255 << shift; };
  return alpha << 24 | channel(16) | channel(8) | channel(0);
}

// Source over target, both multiplied by alpha.
std::uint32_t blended(std::uint32_t source, std::uint32_t target) {
  const std::uint32_t uncovered = 255 - (source >> 24);
  const auto channel = [&](int shift) {
    const std::uint32_t sum = (source >> shift & 0xFF) + ((target >> shift & 0xFF) * uncovered + 127) / 255;
    // The limit matters for a channel that is larger than its alpha: a sum above 255 would spill
    // into the bits of the next channel.
    return std::min(sum, 255u) << shift;
  };
  return channel(24) | channel(16) | channel(8) | channel(0);
}

std::size_t bytesFor(int width, int height) {
  // Runs in the constructors' initialiser lists, so a bad size throws before any pixel memory is
  // asked for.
  if (width <= 0 || height <= 0 || width > Bitmap::MaxSize || height > Bitmap::MaxSize) {
    throw std::invalid_argument("no bitmap of " + std::to_string(width) + " x " + std::to_string(height));
  }
  return static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * sizeof(std::uint32_t);
}

int rounded(double value) {
  // Clamped first because lround's result must fit an int; a million either way is still far
  // outside of any bitmap. Halves go away from zero: 2.5 gives 3, -0.5 gives -1.
  return static_cast<int>(std::lround(std::clamp(value, -1e6, 1e6)));
}

// A bitmap's pixels for as long as the drawing takes.
class Surface {
 public:
  // Takes the pixels through the non-const data(), so each drawing raises changes(), even one that
  // leaves no mark.
  explicit Surface(Bitmap& bitmap)
      : _surface(cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(bitmap.data()),
                                                     CAIRO_FORMAT_ARGB32, bitmap.width(), bitmap.height(),
                                                     bitmap.strideBytes())) {}
  ~Surface() {
    // Finishing cuts the tie to the pixels even if something else still holds a reference to the
    // surface.
    cairo_surface_finish(_surface);
    cairo_surface_destroy(_surface);
  }
  Surface(const Surface&) = delete;
  Surface& operator=(const Surface&) = delete;
  operator cairo_surface_t*() const { return _surface; }

 private:
  cairo_surface_t* _surface;
};

}  // namespace

Bitmap::Bitmap(int width, int height, bool transparent, std::uint32_t color)
    : _width(width),
      _height(height),
      _transparent(transparent),
      _pixels(bytesFor(width, height), PixelMemory::Content::Clear) {
  // An opaque bitmap gets full alpha whatever the colour says, so the default colour 0 makes it
  // black.
  const std::uint32_t value = multipliedByAlpha(transparent ? color : color | 0xFF000000);
  if (value != 0) std::fill_n(data(), count(), value);
}

Bitmap::Bitmap(const Bitmap& other)
    : _width(other._width),
      _height(other._height),
      _transparent(other._transparent),
      _pixels(bytesFor(_width, _height)),
      _changes(other._changes) {
  // Written through _pixels and not data(), which would raise the change count just taken over
  // from the other bitmap.
  std::copy_n(other.data(), count(), _pixels.as<std::uint32_t>());
}

void Bitmap::fill(const Rect& area, std::uint32_t color) {
  const int left = std::max(0, rounded(area.x)), right = std::min(_width, rounded(area.right()));
  const int top = std::max(0, rounded(area.y)), bottom = std::min(_height, rounded(area.bottom()));
  // With left beyond right std::fill would run out of the row. An area without height needs no
  // check: the loop doesn't start.
  if (left >= right) return;
  const std::uint32_t value = multipliedByAlpha(_transparent ? color : color | 0xFF000000);
  for (int y = top; y < bottom; ++y) std::fill(row(y) + left, row(y) + right, value);
}

void Bitmap::copy(const Bitmap& source, const Rect& sourceArea, Point target) {
  if (&source == this) return copy(Bitmap(source), sourceArea, target);
  const int shiftX = rounded(target.x) - rounded(sourceArea.x);
  const int shiftY = rounded(target.y) - rounded(sourceArea.y);
  // The limits are in source pixels; adding the shift gives the target pixel. With a source area
  // from x = 10 and a target x of -4 the shift is -14 and left is 14, so the first column read
  // lands on target column 0.
  const int left = std::max({0, rounded(sourceArea.x), -shiftX});
  const int top = std::max({0, rounded(sourceArea.y), -shiftY});
  const int right = std::min({source._width, rounded(sourceArea.right()), _width - shiftX});
  const int bottom = std::min({source._height, rounded(sourceArea.bottom()), _height - shiftY});
  for (int y = top; y < bottom; ++y) {
    const std::uint32_t* const from = source.row(y);
    std::uint32_t* const to = row(y + shiftY);
    for (int x = left; x < right; ++x) to[x + shiftX] = blended(from[x], to[x + shiftX]);
  }
}

Rect Bitmap::visibleBounds() const {
  int left = _width, right = 0, top = _height, bottom = 0;
  for (int y = 0; y < _height; ++y) {
    const std::uint32_t* const pixels = row(y);
    const auto visible = [](std::uint32_t pixel) { return pixel >> 24 != 0; };
    const auto* const first = std::find_if(pixels, pixels + _width, visible);
    if (first == pixels + _width) continue;
    // The row holds a visible pixel, so the search from its end stops there at the latest.
    int last = _width - 1;
    while (!visible(pixels[last])) --last;
    left = std::min(left, static_cast<int>(first - pixels));
    right = std::max(right, last + 1);
    top = std::min(top, y);
    bottom = y + 1;
  }
  if (right == 0) return {};
  return {static_cast<double>(left), static_cast<double>(top), static_cast<double>(right - left),
          static_cast<double>(bottom - top)};
}

void Bitmap::draw(DisplayObject& node, const Matrix& matrix, bool smoothing, Quality quality) {
  const Surface surface(*this);
  Canvas(surface, matrix, quality, smoothing).drawUnplaced(node);
}

void Bitmap::draw(DisplayObject& node, const Matrix& matrix, const Rect& area, Quality quality) {
  const Surface surface(*this);
  Canvas canvas(surface, Matrix(), quality);
  // The clip is set while the matrix is still the identity, so the area counts in pixels. Cairo
  // keeps it in place when the node's matrix is set afterwards.
  cairo_rectangle(canvas.context(), area.x, area.y, area.width, area.height);
  cairo_clip(canvas.context());
  const cairo_matrix_t place{matrix.a, matrix.b, matrix.c, matrix.d, matrix.tx, matrix.ty};
  cairo_set_matrix(canvas.context(), &place);
  canvas.drawUnplaced(node);
}

void Bitmap::draw(DisplayObject& node, const Matrix& matrix, const ColorTransform& colors, Quality quality) {
  const Surface surface(*this);
  Canvas(surface, matrix, quality).drawUnplaced(node, colors);
}

void Bitmap::draw(const Bitmap& source, const Matrix& matrix, bool smoothing) {
  if (&source == this) return draw(Bitmap(source), matrix, smoothing);
  const Surface surface(*this);
  Canvas(surface, matrix).drawBitmap(source, smoothing);
}
