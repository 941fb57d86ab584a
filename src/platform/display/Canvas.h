#pragma once

#include <cairo.h>

#include <cstdint>
#include <functional>

#include "platform/core/Geometry.h"
#include "platform/display/Bitmap.h"

class DisplayObject;
class Layer;
struct PixelArea;

// What DisplayObject::drawContent draws on: a Cairo context whose matrix carries the node's own coordinates
// to px of the surface, and the colour transform that has come down the tree (alpha included).
//
// Whoever draws applies that transform, in one of two ways:
//   one colour at a time:     canvas.setColor(0xFF8000, 0.5); cairo_fill(canvas.context());
//   anything with colours of its own (SVG, mixed text):
//                             canvas.drawGroup(localBounds, [&](cairo_t* context) { rsvg...(context, ...);
//                             });
//
// Context state that a node changes (matrix, clip, line width ...) it restores: cairo_save, cairo_restore.
class Canvas {
 public:
  // Draws on `surface`, an ARGB32 image that outlives the canvas. `matrix` carries the coordinates of the
  // first node to px of the surface.
  Canvas(cairo_surface_t* surface, const Matrix& matrix, Quality quality = Quality::High,
         bool smoothing = true);
  ~Canvas();
  Canvas(const Canvas&) = delete;
  Canvas& operator=(const Canvas&) = delete;

  cairo_t* context() const { return _context; }
  Quality quality() const { return _quality; }

  Matrix matrix() const;  // the node's coordinates to px of the surface

  // Multipliers and offsets, composed down the tree; `alphaMultiplier` is the whole alpha of the node.
  const ColorTransform& colors() const { return _colors; }

  struct Color {
    double red, green, blue, alpha;  // 0..1, not multiplied by alpha
  };
  // A colour (0xRRGGBB) as it comes out of the colour transform.
  Color color(std::uint32_t rgb, double alpha = 1) const;
  // Makes that colour the context's source.
  void setColor(std::uint32_t rgb, double alpha = 1);

  // Calls `draw` with a context; what it draws passes through the colour transform as one picture. `bounds`
  // (node's coordinates) holds all of it. Draws directly when there is nothing to transform.
  void drawGroup(const Rect& bounds, const std::function<void(cairo_t*)>& draw);

  // A bitmap with its top left corner at the node's origin.
  void drawBitmap(const Bitmap& bitmap, bool smoothing);

  // Draws a child whole: its place, colours, filters, mask and content.
  void drawNode(DisplayObject& node);
  // Leaves out the node's own place and colours.
  void drawUnplaced(DisplayObject& node, const ColorTransform& colors = {});
  // All pixels that drawing the node so may touch.
  static PixelArea paintedArea(const DisplayObject& node, const Matrix& toPx);

 private:
  void drawContent(DisplayObject& node, const ColorTransform& colors);
  void drawComposed(DisplayObject& node, const ColorTransform& colors);
  void maskGroup(DisplayObject& mask, const ColorTransform& colors);
  void paintLayer(Layer& layer, const ColorTransform& colors);

  cairo_t* _context;
  Quality _quality;
  bool _smoothing;  // false: scaled pictures keep hard pixels
  ColorTransform _colors;
};
