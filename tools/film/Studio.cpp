/*
 * Draws single frames of an animated scene, described in JSON, into one bitmap with Cairo. shoot
 * sets up the camera and goes through the layers from back to front; drawLayer works out a layer's
 * place at that moment, and drawPicture paints its picture from a cache of rendered SVG files. The
 * frame is shared by all shots, so the reference that shoot returns shows the next picture after
 * the next call.
 */
#include "film/Studio.h"

#include <algorithm>
#include <cmath>

#include "film/Track.h"
#include "platform/data/Json.h"

namespace {

// A property of a layer or the camera, with its swing.
double valueOf(const Json& thing, const char* property, double seconds, double usual) {
  // A property that the scene leaves out takes the usual value, and can still swing around it.
  const double value = thing.contains(property) ? Track(thing[property]).at(seconds) : usual;
  if (!thing.contains("swing") || !thing["swing"].contains(property)) return value;
  // A swing is a reach and a period in seconds: [10, 2] adds 10 at 0.5 seconds, nothing at 1, and
  // takes away 10 at 1.5.
  const double reach = thing["swing"][property].at(0), period = thing["swing"][property].at(1);
  return value + reach * std::sin(2 * M_PI * seconds / period);
}

Point pointOf(const Json& thing, const char* property) {
  return thing.contains(property) ? Point{thing[property].at(0), thing[property].at(1)} : Point();
}

}  // namespace

Studio::Studio(std::string pictureFolder, int width, int height)
    : _folder(std::move(pictureFolder)),
      _frame(width, height),
      _surface(surfaceOf(_frame)),
      _cairo(cairo_create(_surface.get()), &cairo_destroy) {}

// Cairo draws straight into the bitmap's memory without a copy, so the bitmap must outlive the
// surface.
Studio::Surface Studio::surfaceOf(Bitmap& bitmap) {
  return {cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(bitmap.data()),
                                              CAIRO_FORMAT_ARGB32, bitmap.width(), bitmap.height(),
                                              bitmap.strideBytes()),
          &cairo_surface_destroy};
}

const Bitmap& Studio::shoot(const Json& scene, double seconds) {
  cairo_t* const cairo = _cairo.get();
  const Json camera = scene.value("camera", Json::object());
  const Point middle{_frame.width() / 2.0, _frame.height() / 2.0};
  const double zoom = valueOf(camera, "zoom", seconds, 1);
  cairo_save(cairo);
  cairo_translate(cairo, middle.x, middle.y);
  cairo_scale(cairo, zoom, zoom);
  // The camera's x and y are the scene's point that lands in the middle of the frame. In a frame
  // 640 wide, with zoom 2 and x 100, the scene's 110 lands at 320 + 2 * 10 = 340. By default the
  // middle stays where it is.
  cairo_translate(cairo, -valueOf(camera, "x", seconds, middle.x), -valueOf(camera, "y", seconds, middle.y));
  for (const Json& layer : scene.at("layers")) {
    // Each copy is the layer with some of its properties replaced; a layer without copies is drawn
    // once, unchanged. A replaced property is replaced whole, so a copy's "swing" must repeat the
    // swings it wants to keep.
    for (const Json& changes : layer.value("copies", Json::array({Json::object()}))) {
      Json copy = layer;
      copy.update(changes);
      drawLayer(copy, seconds);
    }
  }
  cairo_restore(cairo);

  // Painted after the camera is undone, and over all the layers.
  if (const double darkness = valueOf(camera, "darkness", seconds, 0); darkness > 0) {
    cairo_set_source_rgba(cairo, 0, 0, 0, darkness);
    cairo_paint(cairo);
  }
  // Cairo requires this before the pixels are read other than through Cairo.
  cairo_surface_flush(_surface.get());
  return _frame;
}

void Studio::drawLayer(const Json& layer, double sceneSeconds) {
  constexpr double Far = 4000, Tiny = 0.01;
  // A layer's own time starts at its "from". With from 2 and for 3 it shows from second 2 up to,
  // but not including, second 5, and its tracks run from 0.
  const double seconds = sceneSeconds - layer.value("from", 0.0);
  const double scale = valueOf(layer, "scale", seconds, 1);
  // A scale of zero would give Cairo a matrix it can't invert, and that error would stick to the
  // context for all later drawing.
  if (seconds < 0 || seconds >= layer.value("for", Far) || scale < Tiny) return;
  const Point shift = pointOf(layer, "shift"), pivot = pointOf(layer, "pivot");
  const double x = shift.x + valueOf(layer, "x", seconds, 0), y = shift.y + valueOf(layer, "y", seconds, 0);

  cairo_t* const cairo = _cairo.get();
  // The shadow follows the layer's x and scale but not its y, so it stays on the ground while the
  // layer jumps. It doesn't turn or fade either.
  if (layer.contains("shadow")) {
    cairo_save(cairo);
    cairo_translate(cairo, x, shift.y + layer["shadow"].get<double>());
    cairo_scale(cairo, scale, scale);
    drawPicture("shadow", 1);
    cairo_restore(cairo);
  }
  cairo_save(cairo);
  if (layer.contains("floor")) {
    // The rectangle's lower edge comes out at shift.y + floor, so only what is above that line is
    // drawn. It is clipped before the layer's own transformations, so the line stays level when
    // the layer turns.
    cairo_rectangle(cairo, -Far, -Far, 2 * Far, Far + shift.y + layer["floor"].get<double>());
    cairo_clip(cairo);
  }
  cairo_translate(cairo, x, y);
  cairo_rotate(cairo, valueOf(layer, "turn", seconds, 0) * M_PI / 180);
  cairo_scale(cairo, scale * valueOf(layer, "width", seconds, 1), scale);
  // Transformations apply to the picture in reverse order: the pivot moves to the origin, then
  // comes scaling, turning, and the move to x and y. The layer thus turns and grows about its
  // pivot.
  cairo_translate(cairo, -pivot.x, -pivot.y);
  drawPicture(layer.at("picture"), valueOf(layer, "alpha", seconds, 1));
  cairo_restore(cairo);
}

// Leaves the transformation changed, so callers must save and restore around it.
void Studio::drawPicture(const std::string& name, double alpha) {
  cairo_t* const cairo = _cairo.get();
  // The length of one vertical unit in pixels includes the camera's zoom and the layer's scale,
  // and turning doesn't alter it. The vertical is measured because "width" stretches only the
  // horizontal.
  Point down{0, 1};
  cairo_user_to_device_distance(cairo, &down.x, &down.y);
  const CutOut& picture = cutOut(name, std::hypot(down.x, down.y));
  cairo_translate(cairo, picture.area.x, picture.area.y);
  cairo_scale(cairo, 1 / picture.pixelsPerUnit, 1 / picture.pixelsPerUnit);
  cairo_set_source_surface(cairo, picture.surface.get(), 0, 0);
  cairo_pattern_set_filter(cairo_get_source(cairo), CAIRO_FILTER_BILINEAR);
  cairo_paint_with_alpha(cairo, alpha);
}

// A picture is drawn from its outlines once for each half of an octave of sizes, and only scaled down from
// there.
const Studio::CutOut& Studio::cutOut(const std::string& name, double scale) {
  constexpr int SmallestSize = -4;
  constexpr double Rounding = 1e-6;
  // Sizes count in half octaves, rounded up: a scale of 1.5 gives 1.17, so size 2, drawn at 2
  // pixels a unit and shrunk to 0.75. Rounding keeps a tiny error above an exact step from
  // choosing the next size. Below size -4, a quarter pixel a unit, all scales share one picture.
  const int size = std::max(SmallestSize, static_cast<int>(std::ceil(2 * std::log2(scale) - Rounding)));
  if (const auto known = _cutOuts.find({name, size}); known != _cutOuts.end()) return known->second;
  const SheetPicture picture = readPicture(_folder + "/" + name + ".svg");
  const double pixelsPerUnit = std::exp2(size / 2.0);
  const auto bitmap = picture.draw(pixelsPerUnit);
  // The bitmap is stored beside its surface because the surface only points to its pixels.
  CutOut made{bitmap, surfaceOf(*bitmap), picture.area, pixelsPerUnit};
  return _cutOuts.emplace(std::pair(name, size), std::move(made)).first->second;
}
