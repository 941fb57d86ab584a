/*
 * Draws SVG content through librsvg, placed so that its measured box fills the same area. The box
 * is measured once, on first need, and the rest starts from it: hit tests, the viewBox and the
 * group drawn into. draw() keeps the parsed document for the next time, while drawAside() parses
 * one for itself and leaves the kept one alone.
 */
#include "platform/display/SvgDrawing.h"

#include <librsvg/rsvg.h>

#include <array>
#include <cstdio>
#include <utility>

#include "platform/core/DebugOutput.h"
#include "platform/display/Canvas.h"
#include "platform/display/SvgBounds.h"

const Rect& SvgDrawing::bounds() const {
  std::call_once(_measured, [this] { _bounds = svgBounds(_content); });
  return _bounds;
}

bool SvgDrawing::covers(Point point) const {
  // The box is asked first, as svgCovers() parses the whole content again.
  return bounds().contains(point.x, point.y) && svgCovers(_content, point);
}

// The document is cut to the art's own box: librsvg composes translucent groups in layers of that size.
SvgDrawing::Document SvgDrawing::read(bool reportsErrors) const {
  std::array<char, 256> opening{};
  std::snprintf(opening.data(), opening.size(),
                "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" "
                "overflow=\"visible\" viewBox=\"%.4f %.4f %.4f %.4f\">",
                bounds().x, bounds().y, bounds().width, bounds().height);
  const std::string document = opening.data() + _content + "</svg>";
  GError* error = nullptr;
  RsvgHandle* const handle =
      rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(document.data()), document.size(), &error);
  if (error) {
    if (reportsErrors) debugOutput(std::string("Drawing can't be read: ") + error->message);
    g_error_free(error);
  }
  if (!handle) return nullptr;
  return {handle, [](RsvgHandle* old) { g_object_unref(old); }};
}

void SvgDrawing::draw(Canvas& canvas) {
  // _isRead is set before reading, so content that fails is not read or reported again.
  if (!std::exchange(_isRead, true) && !bounds().empty()) _document = read(true);
  draw(canvas, _document.get());
}

void SvgDrawing::drawAside(Canvas& canvas) const {
  if (!bounds().empty()) draw(canvas, read(false).get());
}

void SvgDrawing::draw(Canvas& canvas, RsvgHandle* document) const {
  if (!document) return;
  // A document exists only after read(), which has measured, so _bounds is filled.
  canvas.drawGroup(_bounds, [&](cairo_t* context) {
    const RsvgRectangle area{_bounds.x, _bounds.y, _bounds.width, _bounds.height};
    rsvg_handle_render_document(document, context, &area, nullptr);
  });
}
