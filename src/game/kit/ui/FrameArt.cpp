/*
 * Redraws an authored frame at another size as nine pieces: four corners, four edges and a middle.
 * Each direction is cut into three by a Cuts, and every pair of a column and a row gives one
 * scaled drawing of the whole frame, clipped to its piece. The finished bitmap then stands in the
 * parent instead of the frame, so a caller must go on with the answered object.
 */
#include "game/kit/ui/FrameArt.h"

#include <array>
#include <cmath>

#include "platform/display/DisplayContainer.h"
#include "platform/display/Picture.h"
#include "renderer/VortUtils.h"

namespace {

constexpr double Edge = 50;  // units at each side that don't stretch

// One direction of the frame, cut at its edges: places in the authored art and the pixels that they go to.
struct Cuts {
  // For art from -150 to 150, wanted 200 and density 2, the units are -150, -100, 100, 150 and the
  // pixels 0, 100, 300, 400: the edges keep scale 2, the middle gets 1. The art must be longer
  // than both edges together, or the middle has no length to divide by.
  Cuts(double begin, double length, double wanted, double density) {
    // Below 100 units the edges share the wanted size and shrink: 60 gives each 30, and a middle
    // of no pixels.
    const double edge = std::min(Edge, wanted / 2);
    units = {begin, begin + Edge, begin + length - Edge, begin + length};
    pixels = {0, std::round(edge * density), std::round((wanted - edge) * density),
              std::ceil(wanted * density)};
  }
  double scale(std::size_t piece) const {
    return (pixels[piece + 1] - pixels[piece]) / (units[piece + 1] - units[piece]);
  }
  // Makes unit * scale + offset land on the piece's first pixel. In the example above the middle's
  // offset is 200, which takes -100 to 100 and 100 to 300.
  double offset(std::size_t piece) const { return pixels[piece] - units[piece] * scale(piece); }

  std::array<double, 4> units, pixels;
};

}  // namespace

std::shared_ptr<DisplayObject> resizeFrame(DisplayContainer& parent,
                                           const std::shared_ptr<DisplayObject>& frame, double width,
                                           double height) {
  const double density = VortUtils::drawingDensity();
  // The art is measured in the frame's own units for cutting, its place in the parent's units for
  // positioning; both are needed before the frame is replaced.
  const Rect art = frame->localBounds(), place = frame->boundsIn(&parent);
  const Cuts columns(art.x, art.width, width, density), rows(art.y, art.height, height, density);
  const auto bitmap =
      std::make_shared<Bitmap>(static_cast<int>(columns.pixels[3]), static_cast<int>(rows.pixels[3]));
  for (std::size_t row = 0; row < 3; ++row) {
    for (std::size_t column = 0; column < 3; ++column) {
      const Rect area = {columns.pixels[column], rows.pixels[row],
                         columns.pixels[column + 1] - columns.pixels[column],
                         rows.pixels[row + 1] - rows.pixels[row]};
      // A size at or under both edges leaves the middle column or row without pixels.
      if (area.empty()) continue;
      bitmap->draw(*frame,
                   {columns.scale(column), 0, 0, rows.scale(row), columns.offset(column), rows.offset(row)},
                   area, VortUtils::RenderQuality);
    }
  }

  const auto picture = make<Picture>(bitmap);
  // The bitmap counts pixels, so this brings it back to the parent's units.
  picture->setScaleX(1 / density);
  picture->setScaleY(1 / density);
  // Half of the difference goes to each side: a frame at -200, 400 wide, resized to 300, starts at
  // -150.
  picture->setX(place.x + (place.width - width) / 2);
  picture->setY(place.y);
  parent.replaceChild(frame.get(), picture);
  return picture;
}
