/*
 * Draws a tree of nodes on a Cairo surface, with the matrix kept in the context and the colours in
 * _colors. drawNode enters a child with its place and colours; drawComposed then draws the content
 * straight on the surface or, for filters and masks, on a Layer that is finished there and painted
 * back by paintLayer. Pictures whose colours change in more than alpha take a layer as well,
 * through drawGroup. Context state and _colors are put back after a node, because whatever comes
 * next uses the same canvas.
 */
#include "platform/display/Canvas.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/display/DisplayContainer.h"
#include "platform/display/FilterDrawing.h"
#include "platform/display/Layer.h"

namespace {

constexpr int EdgePx = 2;  // drawing may touch pixels just outside of its bounds

cairo_matrix_t cairoMatrix(const Matrix& m) {
  return {m.a, m.b, m.c, m.d, m.tx, m.ty};
}

bool drawable(const Matrix& m) {
  // One NaN or infinity among the six spoils the sum. A determinant of 0, as with a scale of 0,
  // can't be inverted: Cairo would put the context into an error state and draw nothing more on
  // it.
  return std::isfinite(m.a + m.b + m.c + m.d + m.tx + m.ty) && m.determinant() != 0;
}

bool onlyAlpha(const ColorTransform& colors) {
  ColorTransform rest = colors;
  rest.alphaMultiplier = 1;
  // An alpha offset makes this false too, since painting with an alpha can only multiply.
  return rest == ColorTransform();
}

bool invisible(const ColorTransform& colors) {
  // A positive offset can still show a node whose multiplier is 0.
  return colors.alphaMultiplier <= 0 && colors.alphaOffset <= 0;
}

bool holdsGroupMask(const DisplayContainer* container) {
  if (!container) return false;
  const auto& children = container->children();
  return std::any_of(children.begin(), children.end(),
                     [](const auto& child) { return child->masksContainer && child->visible; });
}

PixelArea clipArea(cairo_t* context) {
  cairo_save(context);
  // Cairo gives the extents in the coordinates of the current matrix, so under the identity they
  // are px of the surface.
  cairo_identity_matrix(context);
  double left, top, right, bottom;
  cairo_clip_extents(context, &left, &top, &right, &bottom);
  cairo_restore(context);
  return PixelArea::around({left, top, right - left, bottom - top});
}

// Where a node leaves pixels: its bounds with the filters of everything in it, its own left out.
Rect paintedBounds(const DisplayObject& node, const Matrix& toPx) {
  const auto* container = dynamic_cast<const DisplayContainer*>(&node);
  if (!container) {
    const Rect bounds = node.boundsUnder(toPx);
    if (bounds.empty()) return {};
    return {bounds.x - EdgePx, bounds.y - EdgePx, bounds.width + 2 * EdgePx, bounds.height + 2 * EdgePx};
  }
  Rect all;
  for (const auto& child : container->children()) {
    if (!child->visible || child->isMask()) continue;
    Rect painted = paintedBounds(*child, child->transform().then(toPx));
    if (painted.empty()) continue;
    // Reaches add up level by level: a shape with a reach of 3 in a container with a reach of 5
    // touches up to 2 + 3 + 5 = 10 px around its bounds. Empty children are skipped before this,
    // or their filters would make a rectangle out of nothing.
    const FilterReach reach = filterReach(child->filters());
    painted = {painted.x - reach.x, painted.y - reach.y, painted.width + 2 * reach.x,
               painted.height + 2 * reach.y};
    all = all.united(painted);
  }
  return all;
}

}  // namespace

Canvas::Canvas(cairo_surface_t* surface, const Matrix& matrix, Quality quality, bool smoothing)
    : _context(cairo_create(surface)), _quality(quality), _smoothing(smoothing) {
  if (drawable(matrix)) {
    const cairo_matrix_t initial = cairoMatrix(matrix);
    cairo_set_matrix(_context, &initial);
  } else {  // nothing to be seen
    // An empty clip turns all later drawing into nothing, while the context keeps a valid matrix.
    cairo_rectangle(_context, 0, 0, 0, 0);
    cairo_clip(_context);
  }
  cairo_set_antialias(_context, quality == Quality::High ? CAIRO_ANTIALIAS_GOOD : CAIRO_ANTIALIAS_FAST);
}

Canvas::~Canvas() {
  cairo_destroy(_context);
}

Matrix Canvas::matrix() const {
  cairo_matrix_t m;
  cairo_get_matrix(_context, &m);
  return {m.xx, m.yx, m.xy, m.yy, m.x0, m.y0};
}

Canvas::Color Canvas::color(std::uint32_t rgb, double alpha) const {
  const auto channel = [](double value, double multiplier, double offset) {
    // Offsets count in steps of 1/255. A red of 128 with multiplier 0.5 and offset 51 gives 0.502
    // * 0.5 + 0.2 = 0.451.
    return std::clamp(value * multiplier + offset / 255, 0.0, 1.0);
  };
  return {channel((rgb >> 16 & 0xFF) / 255.0, _colors.redMultiplier, _colors.redOffset),
          channel((rgb >> 8 & 0xFF) / 255.0, _colors.greenMultiplier, _colors.greenOffset),
          channel((rgb & 0xFF) / 255.0, _colors.blueMultiplier, _colors.blueOffset),
          channel(alpha, _colors.alphaMultiplier, _colors.alphaOffset)};
}

void Canvas::setColor(std::uint32_t rgb, double alpha) {
  const Color c = color(rgb, alpha);
  cairo_set_source_rgba(_context, c.red, c.green, c.blue, c.alpha);
}

void Canvas::drawGroup(const Rect& bounds, const std::function<void(cairo_t*)>& draw) {
  if (_colors == ColorTransform()) {
    cairo_save(_context);
    draw(_context);
    cairo_restore(_context);
    return;
  }
  const PixelArea drawn = PixelArea::around(matrix().bounds(bounds)).grown(EdgePx, EdgePx);
  const PixelArea area = drawn.intersection(clipArea(_context));
  if (area.empty()) return;

  Layer layer(area);
  {
    // This canvas starts without a colour transform; paintLayer applies _colors once to the
    // finished picture, so overlapping parts don't show through each other.
    const Canvas canvas(layer.surface(), layer.inside(matrix()), _quality, _smoothing);
    draw(canvas.context());
  }
  paintLayer(layer, _colors);
}

void Canvas::drawBitmap(const Bitmap& bitmap, bool smoothing) {
  if (!onlyAlpha(_colors)) {
    const Rect bounds{0, 0, static_cast<double>(bitmap.width()), static_cast<double>(bitmap.height())};
    return drawGroup(bounds, [&](cairo_t* context) {
      // The inner call has to find _colors empty, or it would come back here without end, and has
      // to draw on the layer's context. Both are put back before drawGroup reads _colors to paint
      // the layer.
      const ColorTransform colors = std::exchange(_colors, {});
      cairo_t* const own = std::exchange(_context, context);
      drawBitmap(bitmap, smoothing);
      _context = own;
      _colors = colors;
    });
  }
  // Cairo wants a writable pointer but only reads a source. The const data() leaves the bitmap's
  // change count alone.
  const auto bytes = reinterpret_cast<unsigned char*>(const_cast<std::uint32_t*>(bitmap.data()));
  cairo_surface_t* const surface = cairo_image_surface_create_for_data(
      bytes, CAIRO_FORMAT_ARGB32, bitmap.width(), bitmap.height(), bitmap.strideBytes());
  cairo_save(_context);
  cairo_set_source_surface(_context, surface, 0, 0);
  cairo_pattern_t* const pattern = cairo_get_source(_context);
  const cairo_filter_t smooth = _quality == Quality::High ? CAIRO_FILTER_GOOD : CAIRO_FILTER_BILINEAR;
  cairo_pattern_set_filter(pattern, smoothing && _smoothing ? smooth : CAIRO_FILTER_NEAREST);
  cairo_pattern_set_extend(pattern, CAIRO_EXTEND_PAD);  // scaled edges stay opaque
  cairo_rectangle(_context, 0, 0, bitmap.width(), bitmap.height());
  if (_colors.alphaMultiplier >= 1) {
    cairo_fill(_context);
  } else {
    // Cairo can't fill with an extra alpha, so the rectangle becomes the clip and the paint
    // carries the alpha.
    cairo_clip(_context);
    cairo_paint_with_alpha(_context, _colors.alphaMultiplier);
  }
  cairo_restore(_context);
  cairo_surface_destroy(surface);
}

void Canvas::drawNode(DisplayObject& node) {
  if (!node.visible || node.isMask()) return;
  // The node's own colours come first, then those handed down to it.
  const ColorTransform colors = node.colorTransform().then(_colors);
  const Matrix place = node.transform();
  if (invisible(colors) || !drawable(place)) return;

  const cairo_matrix_t matrix = cairoMatrix(place);
  cairo_save(_context);
  cairo_transform(_context, &matrix);
  if (node.masksContainer) {
    maskGroup(node, colors);
  } else {
    drawComposed(node, colors);
  }
  cairo_restore(_context);
}

void Canvas::drawUnplaced(DisplayObject& node, const ColorTransform& colors) {
  drawComposed(node, colors.then(_colors));
}

PixelArea Canvas::paintedArea(const DisplayObject& node, const Matrix& toPx) {
  const FilterReach reach = filterReach(node.filters());
  return PixelArea::around(paintedBounds(node, toPx)).grown(reach.x, reach.y);
}

void Canvas::drawContent(DisplayObject& node, const ColorTransform& colors) {
  const ColorTransform former = std::exchange(_colors, colors);
  node.drawContent(*this);
  _colors = former;
}

// Filters and masks work on the node as one picture; everything else is drawn straight on the surface.
void Canvas::drawComposed(DisplayObject& node, const ColorTransform& colors) {
  const bool composed =
      !node.filters().empty() || node.mask() || holdsGroupMask(dynamic_cast<const DisplayContainer*>(&node));
  if (!composed) {
    drawContent(node, colors);
    return;
  }

  // Of a node that reaches out of the surface only what can be seen is drawn, and what filters carry in.
  const FilterReach reach = filterReach(node.filters());
  // With a clip from 0 to 100 and a reach of 8, content from -8 to 108 is drawn, because a blur
  // may carry it over the edge into view.
  const PixelArea area = paintedArea(node, matrix()).intersection(clipArea(_context).grown(reach.x, reach.y));
  if (area.empty()) return;

  Layer layer(area);
  {
    Canvas canvas(layer.surface(), layer.inside(matrix()), _quality, _smoothing);
    // Drawn without colours: they belong to the picture after filters and mask, and are applied
    // when the layer is painted.
    node.drawContent(canvas);
  }
  applyFilters(layer, node.filters());
  if (const auto mask = node.mask()) {
    Layer cover(area);
    // The mask is applied after the filters, so it cuts a glow or shadow as well. Only its content
    // is drawn here; its place comes from maskTransform().
    Canvas canvas(cover.surface(), cover.inside(node.maskTransform().then(matrix())), _quality, _smoothing);
    mask->drawContent(canvas);
    layer.multiplyByAlphaOf(cover);
  }
  paintLayer(layer, colors);
}

// The container is being composed on a surface of its own, so all of it may be cleared.
void Canvas::maskGroup(DisplayObject& mask, const ColorTransform& colors) {
  Layer cover(clipArea(_context));
  Canvas canvas(cover.surface(), cover.inside(matrix()), _quality, _smoothing);
  // Not drawNode: the context's matrix already holds the mask's place, which would then count
  // twice.
  canvas.drawComposed(mask, colors);
  cairo_save(_context);
  // Keeps what the surface holds in proportion to the cover's alpha and clears the rest of the
  // clip, also where the mask drew nothing. What is drawn later isn't cut.
  cairo_set_operator(_context, CAIRO_OPERATOR_DEST_IN);
  cover.paintOn(_context, 1);
  cairo_restore(_context);
}

void Canvas::paintLayer(Layer& layer, const ColorTransform& colors) {
  if (onlyAlpha(colors)) return layer.paintOn(_context, colors.alphaMultiplier);
  layer.transformColors(colors);
  layer.paintOn(_context, 1);
}
