#include "platform/display/SvgDrawing.h"

#include <librsvg/rsvg.h>

#include <array>
#include <cstdio>

#include "platform/core/DebugOutput.h"
#include "platform/display/Canvas.h"
#include "platform/display/SvgBounds.h"

const Rect& SvgDrawing::bounds() {
  if (!_measured) _bounds = svgBounds(_content);
  _measured = true;
  return _bounds;
}

bool SvgDrawing::covers(Point point) {
  return bounds().contains(point.x, point.y) && svgCovers(_content, point);
}

// The document is cut to the art's own box: librsvg composes translucent groups in layers of that size.
void SvgDrawing::read() {
  std::array<char, 256> opening{};
  std::snprintf(opening.data(), opening.size(),
                "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" "
                "overflow=\"visible\" viewBox=\"%.4f %.4f %.4f %.4f\">",
                _bounds.x, _bounds.y, _bounds.width, _bounds.height);
  const std::string document = opening.data() + _content + "</svg>";
  GError* error = nullptr;
  RsvgHandle* handle =
      rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(document.data()), document.size(), &error);
  if (error) {
    debugOutput(std::string("Drawing can't be read: ") + error->message);
    g_error_free(error);
    _bounds = {};
  }
  if (handle) _document = {handle, [](RsvgHandle* old) { g_object_unref(old); }};
}

void SvgDrawing::draw(Canvas& canvas) {
  if (bounds().empty()) return;
  if (!_document) read();
  if (!_document) return;
  canvas.drawGroup(_bounds, [this](cairo_t* context) {
    const RsvgRectangle area{_bounds.x, _bounds.y, _bounds.width, _bounds.height};
    rsvg_handle_render_document(_document.get(), context, &area, nullptr);
  });
}
