/*
 * Holds a group of the drawing in its own pixel memory, changes its colours or masks it, and
 * paints it back at its place. Cairo and the direct pixel loops work on the same memory, so the
 * surface is flushed before pixels are touched and marked as changed afterwards. Areas are in px
 * of the surface painted on, and two layers are aligned by the difference of their origins.
 */
#include "platform/display/Layer.h"

#include <algorithm>
#include <cmath>
#include <cstring>

// Rounds outwards: x = 1.5 with width 2 ends at 3.5, which gives left 1 and width 3.
PixelArea PixelArea::around(const Rect& rect) {
  static constexpr double Farthest = 1 << 24;  // keeps whatever comes within the range of int
  const auto whole = [](double value) { return static_cast<int>(std::clamp(value, -Farthest, Farthest)); };
  const int left = whole(std::floor(rect.x)), top = whole(std::floor(rect.y));
  return {left, top, whole(std::ceil(rect.right())) - left, whole(std::ceil(rect.bottom())) - top};
}

// Areas that lie apart give a negative size, which `empty` reports: 0..10 and 20..25 give x = 20,
// width = -10.
PixelArea PixelArea::intersection(const PixelArea& other) const {
  const int left = std::max(x, other.x), top = std::max(y, other.y);
  return {left, top, std::min(x + width, other.x + other.width) - left,
          std::min(y + height, other.y + other.height) - top};
}

Layer::Layer(const PixelArea& area)
    : _area(area), _memory(static_cast<std::size_t>(area.width) * static_cast<std::size_t>(area.height) * 4) {
  auto* const bytes = _memory.as<unsigned char>();
  // No padding between rows; `row` counts on it.
  const int strideBytes = area.width * 4;
  std::memset(bytes, 0, static_cast<std::size_t>(strideBytes) * static_cast<std::size_t>(area.height));
  _surface =
      cairo_image_surface_create_for_data(bytes, CAIRO_FORMAT_ARGB32, area.width, area.height, strideBytes);
}

Layer::~Layer() {
  // Finishing makes cairo let go of the pixels even if another reference to the surface remains,
  // because `_memory` is freed right after.
  cairo_surface_finish(_surface);
  cairo_surface_destroy(_surface);
}

namespace {

struct Channel {
  double multiplier;
  double offset;
  int shift;
};

// Colours are kept multiplied by alpha, so an offset counts as far as the pixel covers.
std::uint32_t transformed(std::uint32_t pixel, const Channel (&channels)[3], double alphaMultiplier,
                          double alphaOffset) {
  // Must not be 0, since `change` divides by it; the caller skips such pixels.
  const double alpha = pixel >> 24;
  const double newAlpha = std::clamp(alpha * alphaMultiplier + alphaOffset, 0.0, 255.0);
  const double change = newAlpha / alpha;
  std::uint32_t result = static_cast<std::uint32_t>(newAlpha + 0.5) << 24;
  for (const Channel& channel : channels) {
    const double old = (pixel >> channel.shift) & 0xFF;
    // Held to the old alpha, then scaled to the new one, so no colour exceeds its alpha. Alpha 128
    // and red 64 with multipliers 2 for red and 0.5 for alpha: red becomes 128, then 64, beside
    // the new alpha 64.
    const double now = std::clamp(old * channel.multiplier + channel.offset * alpha / 255, 0.0, alpha);
    result |= static_cast<std::uint32_t>(now * change + 0.5) << channel.shift;
  }
  return result;
}

}  // namespace

void Layer::transformColors(const ColorTransform& colors) {
  const Channel channels[] = {{colors.redMultiplier, colors.redOffset, 16},
                              {colors.greenMultiplier, colors.greenOffset, 8},
                              {colors.blueMultiplier, colors.blueOffset, 0}};
  cairo_surface_flush(_surface);
  for (int y = 0; y < _area.height; ++y) {
    std::uint32_t* const pixels = row(y);
    // The starting 0 never passes for a cached result, as transparent pixels are skipped before
    // the comparison.
    std::uint32_t last = 0, lastResult = 0;  // art has long runs of one colour
    for (int x = 0; x < _area.width; ++x) {
      if (pixels[x] >> 24 == 0) continue;
      if (pixels[x] != last) {
        last = pixels[x];
        lastResult = transformed(last, channels, colors.alphaMultiplier, colors.alphaOffset);
      }
      pixels[x] = lastResult;
    }
  }
  changed();
}

void Layer::multiplyByAlphaOf(const Layer& mask) {
  cairo_t* const context = cairo_create(_surface);
  cairo_set_operator(context, CAIRO_OPERATOR_DEST_IN);
  cairo_set_source_surface(context, mask._surface, mask._area.x - _area.x, mask._area.y - _area.y);
  cairo_pattern_set_filter(cairo_get_source(context), CAIRO_FILTER_NEAREST);
  cairo_paint(context);
  cairo_destroy(context);
}

void Layer::paintOn(cairo_t* context, double alpha) const {
  cairo_save(context);
  // The layer is already in px of the target, so the context's transform must not apply again; its
  // clip still does.
  cairo_identity_matrix(context);
  cairo_set_source_surface(context, _surface, _area.x, _area.y);
  cairo_pattern_set_filter(cairo_get_source(context), CAIRO_FILTER_NEAREST);
  if (alpha >= 1) {
    cairo_paint(context);
  } else {
    cairo_paint_with_alpha(context, alpha);
  }
  cairo_restore(context);
}
