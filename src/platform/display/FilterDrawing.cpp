#include "platform/display/FilterDrawing.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "platform/display/AlphaPlane.h"
#include "platform/display/Layer.h"

namespace {

// A blurred copy of the object's alpha, ready to be coloured.
struct Blur {
  double x, y;
  double strength;
  int passes;
  double shiftX = 0, shiftY = 0;
};

struct Shade {
  Blur blur;
  std::uint32_t color;
  double alpha;
  bool inner;
  bool cutOut;      // nothing under the object
  bool hideObject;  // only the shade remains
};

struct Offset {
  double x, y;
  Offset(double distance, double degrees)
      : x(distance * std::cos(degrees * M_PI / 180)), y(distance * std::sin(degrees * M_PI / 180)) {}
};

Shade shadeOf(const GlowFilter& glow) {
  return {{glow.blurX, glow.blurY, glow.strength, glow.quality},
          glow.color,
          glow.alpha,
          glow.inner,
          true,
          glow.knockout};
}

Shade shadeOf(const DropShadowFilter& shadow) {
  const Offset offset(shadow.distance, shadow.angle);
  return {{shadow.blurX, shadow.blurY, shadow.strength, shadow.quality, offset.x, offset.y},
          shadow.color,
          shadow.alpha,
          shadow.inner,
          !shadow.hideObject || shadow.knockout,
          shadow.hideObject || shadow.knockout};
}

// A strong blur is an outline, and a box makes a poor one: wider on slanted edges, and of few pixels, so that
// steps show. The outline keeps the width of the box blur, but is found with an ellipse, which reaches
// equally far in all directions, and its edge is never harder than SharpestPx.
struct Outline {
  static constexpr double LeastStrength = 4;
  static constexpr double SharpestPx = 1.3;
  static constexpr double HalfWay =
      0.63;  // share of the edge's width where a circle comes to half of its alpha

  double edgePx;
  double radiusX, radiusY;
  double gain;

  explicit Outline(const Blur& blur)
      : edgePx(std::max(SharpestPx, (blur.x + blur.y) / 2 / blur.strength)),
        radiusX(radius(blur.x, blur.strength)),
        radiusY(radius(blur.y, blur.strength)) {
    // Share of a circle that a straight edge covers when it reaches edgePx into it.
    const double r = (radiusX + radiusY) / 2, h = std::min(edgePx, 2 * r);
    gain = M_PI * r * r / (r * r * std::acos((r - h) / r) - (r - h) * std::sqrt(2 * r * h - h * h));
  }
  static bool fits(const Blur& blur) {
    return blur.passes <= 1 && std::min(blur.x, blur.y) > 1 && blur.strength >= LeastStrength;
  }

 private:
  double radius(double side, double strength) const {
    return side / 2 * (1 - 1 / strength) + HalfWay * edgePx;
  }
};

// Blurs the plane and answers the factor that brings its values to 0..1 and beyond (to be cut at 1).
float blurPlane(AlphaPlane& plane, const Blur& blur) {
  if (Outline::fits(blur)) {
    const Outline outline(blur);
    plane.meanOfEllipse(outline.radiusX, outline.radiusY, blur.shiftX, blur.shiftY);
    return static_cast<float>(outline.gain / 255);
  }
  plane.blur(blur.x, blur.y, blur.passes, blur.shiftX, blur.shiftY);
  return static_cast<float>(blur.strength / 255);
}

struct FloatColor {
  float red, green, blue;
  explicit FloatColor(std::uint32_t rgb)
      : red(static_cast<float>(rgb >> 16 & 0xFF)),
        green(static_cast<float>(rgb >> 8 & 0xFF)),
        blue(static_cast<float>(rgb & 0xFF)) {}
};

// pixel * kept + color * added, all multiplied by alpha.
std::uint32_t mixed(std::uint32_t pixel, float kept, const FloatColor& color, float added) {
  const auto channel = [&](int shift, float full) {
    const float old = static_cast<float>(static_cast<int>(pixel >> shift & 0xFF));
    return static_cast<std::uint32_t>(static_cast<int>(old * kept + full * added + 0.5f)) << shift;
  };
  return channel(24, 255) | channel(16, color.red) | channel(8, color.green) | channel(0, color.blue);
}

// Every strength of one colour, multiplied by alpha.
std::array<std::uint32_t, 256> strengthsOf(const FloatColor& color) {
  std::array<std::uint32_t, 256> strengths;
  for (std::size_t i = 0; i < strengths.size(); ++i) {
    strengths[i] = mixed(0, 0, color, static_cast<float>(i) / 255);
  }
  return strengths;
}

// Under the object, or in its place. What the shade adds to a pixel is never more than the pixel leaves free,
// so whole pixels can be added.
void applyOutside(Layer& layer, const AlphaPlane& plane, float gain, const Shade& shade) {
  const auto strengths = strengthsOf(FloatColor(shade.color));
  const float most = static_cast<float>(std::clamp(shade.alpha, 0.0, 1.0));
  const std::uint32_t kept = shade.hideObject ? 0 : 0xFFFFFFFF;
  const int cutOut = shade.cutOut ? 0xFF : 0;
  const int width = layer.area().width;
  std::vector<int> row(static_cast<std::size_t>(width));
  int* const added = row.data();
  for (int y = 0; y < layer.area().height; ++y) {
    std::uint32_t* const pixels = layer.row(y);
    const float* const blurred = plane.row(y);
    // Two simple loops: the first one works on many pixels at once.
    for (int x = 0; x < width; ++x) {
      const float free = static_cast<float>(255 - (static_cast<int>(pixels[x] >> 24) & cutOut));
      const float wanted = gain * blurred[x];
      added[x] = static_cast<int>((wanted < 1 ? wanted : 1) * most * free + 0.5f);
    }
    for (int x = 0; x < width; ++x) {
      pixels[x] = (pixels[x] & kept) + strengths[static_cast<std::size_t>(added[x])];
    }
  }
}

// On the object, coming from where it is not.
void applyInside(Layer& layer, const AlphaPlane& plane, float gain, const Shade& shade) {
  const FloatColor color(shade.color);
  const float alpha = static_cast<float>(std::clamp(shade.alpha, 0.0, 1.0));
  for (int y = 0; y < layer.area().height; ++y) {
    std::uint32_t* const pixels = layer.row(y);
    const float* const blurred = plane.row(y);
    for (int x = 0; x < layer.area().width; ++x) {
      if (pixels[x] >> 24 == 0) continue;
      const float strength = std::clamp(gain * (255 - blurred[x]), 0.0f, 1.0f) * alpha;
      const float covered = static_cast<float>(static_cast<int>(pixels[x] >> 24)) / 255;
      pixels[x] = mixed(pixels[x], shade.hideObject ? 0 : 1 - strength, color, strength * covered);
    }
  }
}

void apply(Layer& layer, const Shade& shade) {
  AlphaPlane plane(layer);
  const float gain = blurPlane(plane, shade.blur);
  if (shade.inner) {
    applyInside(layer, plane, gain, shade);
  } else {
    applyOutside(layer, plane, gain, shade);
  }
}

// Light from one side: where the object ends towards it, the edge is lit; where it ends on the far side,
// dark.
void apply(Layer& layer, const BevelFilter& bevel) {
  const Offset offset(bevel.distance, bevel.angle);
  Blur blur{bevel.blurX, bevel.blurY, bevel.strength, bevel.quality, offset.x, offset.y};
  AlphaPlane towardsLight(layer), away(layer);
  towardsLight.blur(blur.x, blur.y, blur.passes, offset.x, offset.y);
  away.blur(blur.x, blur.y, blur.passes, -offset.x, -offset.y);

  const float gain = static_cast<float>(bevel.strength / 255);
  const FloatColor highlight(bevel.highlightColor), shadow(bevel.shadowColor);
  const float highlightAlpha = static_cast<float>(std::clamp(bevel.highlightAlpha, 0.0, 1.0));
  const float shadowAlpha = static_cast<float>(std::clamp(bevel.shadowAlpha, 0.0, 1.0));
  for (int y = 0; y < layer.area().height; ++y) {
    std::uint32_t* const pixels = layer.row(y);
    const float* const near = towardsLight.row(y);
    const float* const far = away.row(y);
    for (int x = 0; x < layer.area().width; ++x) {
      if (pixels[x] >> 24 == 0) continue;
      const float light = std::clamp((far[x] - near[x]) * gain, -1.0f, 1.0f);
      const float strength = light > 0 ? light * highlightAlpha : -light * shadowAlpha;
      const float covered = static_cast<float>(static_cast<int>(pixels[x] >> 24)) / 255;
      pixels[x] = mixed(pixels[x], 1 - strength, light > 0 ? highlight : shadow, strength * covered);
    }
  }
}

void apply(Layer& layer, const GlowFilter& glow) {
  apply(layer, shadeOf(glow));
}
void apply(Layer& layer, const DropShadowFilter& shadow) {
  apply(layer, shadeOf(shadow));
}

int reachOf(double blur, int passes, double offset) {
  constexpr int SoftEdgePx = 1;
  return static_cast<int>(std::ceil(std::max(0.0, blur) / 2 * std::max(1, passes) + std::abs(offset))) +
         SoftEdgePx;
}

}  // namespace

FilterReach filterReach(const Filters& filters) {
  FilterReach all;
  for (const Filter& filter : filters) {
    std::visit(
        [&](const auto& f) {
          Offset offset(0, 0);
          if constexpr (requires { f.distance; }) offset = Offset(f.distance, f.angle);
          all.x += reachOf(f.blurX, f.quality, offset.x);
          all.y += reachOf(f.blurY, f.quality, offset.y);
        },
        filter);
  }
  return all;
}

void applyFilters(Layer& layer, const Filters& filters) {
  if (filters.empty()) return;
  cairo_surface_flush(layer.surface());
  for (const Filter& filter : filters) std::visit([&](const auto& f) { apply(layer, f); }, filter);
  layer.changed();
}
