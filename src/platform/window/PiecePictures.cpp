#include "platform/window/PiecePictures.h"

#include <cmath>
#include <utility>

#include "platform/display/Canvas.h"
#include "platform/display/DisplayObject.h"
#include "platform/display/Layer.h"

namespace {

constexpr int FramesUntilAtRest = 4;      // clips move only every other frame
constexpr int FramesKeptUnseen = 120;     // and their pictures come round again
constexpr double LargestSwelling = 1.25;  // beyond it a picture would look blurred

Rect rectOf(const PixelArea& px) {
  return {static_cast<double>(px.x), static_cast<double>(px.y), static_cast<double>(px.width),
          static_cast<double>(px.height)};
}

}  // namespace

PiecePictures::Quad PiecePictures::quadOf(const TreePiece& piece, Quality quality) {
  Kept& kept = _kept[piece.node];
  if (std::exchange(kept.lastAt, piece.place) != piece.place) kept.lastMoved = _frame;
  kept.lastShown = _frame;
  if (needsDrawing(kept, piece)) draw(kept, piece, quality);

  const Matrix asDrawn{kept.area.width, 0, 0, kept.area.height, kept.area.x, kept.area.y};
  if (kept.drawnAt == piece.place) return {kept.texture, asDrawn};
  _isSharp = false;
  return {kept.texture, asDrawn.then(kept.drawnAt.inverse()).then(piece.place)};
}

bool PiecePictures::needsDrawing(const Kept& kept, const TreePiece& piece) {
  if (kept.node.expired() || kept.look != piece.look) return true;
  if (kept.drawnAt == piece.place) return false;
  const double swelling = std::sqrt(std::abs(piece.place.determinant() / kept.drawnAt.determinant()));
  if (!kept.isWhole || swelling > LargestSwelling || swelling < 1 / (2 * LargestSwelling)) return true;
  return _frame - kept.lastMoved >= FramesUntilAtRest && std::exchange(_maySharpen, false);
}

void PiecePictures::draw(Kept& kept, const TreePiece& piece, Quality quality) {
  const Rect whole = rectOf(Canvas::paintedArea(*piece.node, piece.place));
  kept.node = piece.node->weak_from_this();
  kept.look = piece.look;
  kept.drawnAt = piece.place;
  const bool isSmall = whole.width * whole.height < _screen.width * _screen.height / 4 &&
                       whole.width <= _screen.width && whole.height <= _screen.height;
  kept.area = isSmall ? whole : whole.intersection(_screen);  // what is small may be on its way in
  kept.isWhole = kept.area == whole;
  if (kept.area.empty()) return kept.texture.reset();

  // One pixel serves for a dimmer.
  const bool isPlain = isPlainOver(*piece.node, piece.place, kept.area);
  Bitmap bitmap(isPlain ? 1 : static_cast<int>(kept.area.width),
                isPlain ? 1 : static_cast<int>(kept.area.height));
  cairo_surface_t* const surface = cairo_image_surface_create_for_data(
      reinterpret_cast<unsigned char*>(bitmap.data()), CAIRO_FORMAT_ARGB32, bitmap.width(), bitmap.height(),
      bitmap.strideBytes());
  Canvas(surface, piece.place.then(Matrix::translation(-kept.area.x, -kept.area.y)), quality)
      .drawUnplaced(*piece.node, piece.colors);
  cairo_surface_finish(surface);
  cairo_surface_destroy(surface);

  // Always a new texture: the GPU may still be drawing the last frame from the old one.
  kept.texture = _context->createTexture(bitmap.width(), bitmap.height());
  kept.texture->upload(bitmap);
}

void PiecePictures::endFrame() {
  std::erase_if(_kept, [&](const auto& entry) {
    return entry.second.node.expired() || _frame - entry.second.lastShown > FramesKeptUnseen;
  });
  ++_frame;
  _maySharpen = true;
  _wasSharp = std::exchange(_isSharp, true);
}
