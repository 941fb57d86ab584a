/*
 * Reads a file into a string and turns SVG text into PNG bytes, all in memory. librsvg does the
 * drawing and cairo the encoding.
 */
#include "standin/Content.h"

#include <librsvg/rsvg.h>

#include <fstream>
#include <memory>
#include <sstream>
#include <stdexcept>

namespace standin {

std::string contentOf(const std::string& file) {
  std::ostringstream content;
  // For a file that can't be opened nothing is inserted; the stream is marked as failed, but its
  // string is still empty and usable.
  content << std::ifstream(file, std::ios::binary).rdbuf();
  return content.str();
}

std::string pngOf(const std::string& svg) {
  const std::unique_ptr<RsvgHandle, void (*)(void*)> drawing(
      rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), nullptr),
      &g_object_unref);
  gboolean hasViewBox = false;
  RsvgRectangle box{};
  if (drawing)
    rsvg_handle_get_intrinsic_dimensions(drawing.get(), nullptr, nullptr, nullptr, nullptr, &hasViewBox,
                                         &box);
  // A drawing that couldn't be read leaves the flag false, so this one check covers both cases.
  if (!hasViewBox) throw std::runtime_error("a drawing is missing, or no SVG with a view box");

  // Fractions are cut off: a box 100.6 wide gives 100 pixels, while the drawing keeps its scale
  // and loses the edge.
  cairo_surface_t* picture = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, static_cast<int>(box.width),
                                                        static_cast<int>(box.height));
  cairo_t* canvas = cairo_create(picture);
  const RsvgRectangle area = {0, 0, box.width, box.height};
  rsvg_handle_render_document(drawing.get(), canvas, &area, nullptr);
  std::string png;
  const auto append = [](void* target, const unsigned char* bytes, unsigned count) {
    static_cast<std::string*>(target)->append(reinterpret_cast<const char*>(bytes), count);
    return CAIRO_STATUS_SUCCESS;
  };
  // cairo hands over the file in pieces, which append joins.
  cairo_surface_write_to_png_stream(picture, append, &png);
  cairo_destroy(canvas);
  cairo_surface_destroy(picture);
  return png;
}

}  // namespace standin
