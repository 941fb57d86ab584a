/*
 * Keeps the pictures of the display tree's pieces as textures and works out where each lies on the
 * screen. `quadsOf` tells pieces that stayed from those that came, then has `quadOf` reuse, redraw
 * or put off each picture; `draw` makes it here or on another thread, and `upload` turns it into a
 * texture. `endFrame` must follow, since it makes this frame's `_showing` the next one's `_shown`
 * and renews the allowance to sharpen one piece.
 */
#include "platform/window/PiecePictures.h"

#include <cmath>
#include <unordered_set>
#include <utility>

#include "platform/display/Canvas.h"
#include "platform/display/DisplayContainer.h"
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

// Adds the piece to its node and to each parent up to the root. A small picture adds 0, but that
// still makes the entry by which `_shown.contains` knows the node.
void PiecePictures::countIn(LargePictures& counts, const DisplayObject* node) const {
  const auto kept = _kept.find(node);
  const GpuTexture* const texture = kept == _kept.end() ? nullptr : kept->second.texture.get();
  const bool isLarge = texture && OwnDrawing::isLarge(texture->width() * texture->height());
  for (; node; node = node->parent()) counts[node] += isLarge ? 1 : 0;
}

std::vector<PiecePictures::Quad> PiecePictures::quadsOf(const std::vector<TreePiece>& pieces,
                                                        Quality quality) {
  // Counted before `quadOf` changes any texture, so the numbers compare with those of the last
  // frame.
  LargePictures staying;
  for (const TreePiece& piece : pieces) {
    if (_shown.contains(piece.node)) countIn(staying, piece.node);
  }

  std::vector<Quad> quads;
  std::vector<const DisplayObject*> newcomers;  // that the pieces came with; none: they were there before
  std::unordered_set<const DisplayObject*> waiting;
  for (const TreePiece& piece : pieces) {
    // Ends as the topmost ancestor that the last frame did not show. The pieces of a newly added
    // panel thus share one newcomer and wait together.
    const DisplayObject* newcomer = nullptr;
    for (const DisplayObject* node = piece.node; node->parent() && !_shown.contains(node);
         node = node->parent())
      newcomer = node;
    // If the parent showed 3 large pictures and only 2 stay, something large has gone and the
    // newcomer takes its place, so it may not wait. With 3 and 3 it is an addition and may.
    const bool mayWait = newcomer && staying[newcomer->parent()] == _shown[newcomer->parent()];
    quads.push_back(quadOf(piece, quality, mayWait));
    newcomers.push_back(newcomer);
    if (_kept[piece.node].drawing) waiting.insert(newcomer);
  }

  // A second pass, because a later piece can make earlier ones of the same newcomer wait. Those
  // that wait are not counted in, and so are still newcomers in the next frame.
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    if (waiting.contains(newcomers[i])) {
      quads[i].texture.reset();
      _isSharp = false;
    } else {
      countIn(_showing, pieces[i].node);
      _kept[pieces[i].node].hasWaited = false;
    }
  }
  return quads;
}

PiecePictures::Quad PiecePictures::quadOf(const TreePiece& piece, Quality quality, bool mayWait) {
  // References into an unordered_map survive the insertion of other entries, so `draw` can let its
  // callback hold this one.
  Kept& kept = _kept[piece.node];
  if (std::exchange(kept.lastAt, piece.place) != piece.place) kept.lastMoved = _frame;
  kept.lastShown = _frame;
  // The piece may no longer wait, so the picture begun aside is taken now.
  if (kept.drawing && !mayWait) upload(kept, std::exchange(kept.drawing, nullptr)->picture().get());
  if (kept.drawing) return {};
  if (needsDrawing(kept, piece)) draw(kept, piece, quality, mayWait);

  // Stretches 0..1 over the area: with 200 by 100 px at (30, 40), the texture's middle lands on
  // (130, 90).
  const Matrix asDrawn{kept.area.width, 0, 0, kept.area.height, kept.area.x, kept.area.y};
  if (kept.drawnAt == piece.place) return {kept.texture, asDrawn};
  _isSharp = false;
  // From the old px back to the node's own coordinates, and from there to the new place.
  return {kept.texture, asDrawn.then(kept.drawnAt.inverse()).then(piece.place)};
}

bool PiecePictures::needsDrawing(const Kept& kept, const TreePiece& piece) {
  if (kept.node.expired() || kept.look != piece.look) return true;
  if (kept.drawnAt == piece.place) return false;
  // The determinants' ratio is one of areas, the root makes it one of lengths: twice as wide and
  // high gives 4, so 2. From 0.4 to 1.25 the old picture serves.
  const double swelling = std::sqrt(std::abs(piece.place.determinant() / kept.drawnAt.determinant()));
  if (!kept.isWhole || swelling > LargestSwelling || swelling < 1 / (2 * LargestSwelling)) return true;
  // The allowance is asked for last, so that only a piece at rest uses it up.
  return _frame - kept.lastMoved >= FramesUntilAtRest && std::exchange(_maySharpen, false);
}

void PiecePictures::draw(Kept& kept, const TreePiece& piece, Quality quality, bool mayWait) {
  const Rect whole = rectOf(Canvas::paintedArea(*piece.node, piece.place));
  kept.node = piece.node->weak_from_this();
  kept.look = piece.look;
  kept.drawnAt = piece.place;
  // On a screen of 1000 by 800 px the limit is 200000: 400 by 400 is drawn whole even past the
  // edge, 600 by 400 is cut off there.
  const bool isSmall = whole.width * whole.height < _screen.width * _screen.height / 4 &&
                       whole.width <= _screen.width && whole.height <= _screen.height;
  kept.area = isSmall ? whole : whole.intersection(_screen);  // what is small may be on its way in
  kept.isWhole = kept.area == whole;
  if (kept.area.empty()) return kept.texture.reset();

  // One pixel serves for a dimmer.
  const bool isPlain = isPlainOver(*piece.node, piece.place, kept.area);
  const int width = isPlain ? 1 : static_cast<int>(kept.area.width);
  const int height = isPlain ? 1 : static_cast<int>(kept.area.height);
  const auto drawn =
      [width, height, quality, colors = piece.colors,
       place = piece.place.then(Matrix::translation(-kept.area.x, -kept.area.y))](DisplayObject& node) {
        auto picture = std::make_shared<Bitmap>(width, height);
        picture->draw(node, place, colors, quality);
        return picture;
      };
  // `hasWaited` lasts until the piece is shown. If its look has changed by the time the picture
  // arrives, it is drawn at once here, or it might never appear. A start that gives no drawing
  // also ends up here.
  if (mayWait && !kept.hasWaited && !_newcomers.takes(width * height)) {
    kept.drawing = AsideDrawing::start(
        [drawn, node = piece.node->still()] { return drawn(*node); },
        [this, &kept] { upload(kept, std::exchange(kept.drawing, nullptr)->picture().get()); });
    kept.hasWaited = kept.drawing != nullptr;
  }
  if (!kept.drawing) upload(kept, drawn(*piece.node).get());
}

// Always a new texture: the GPU may still be drawing the last frame from the old one.
void PiecePictures::upload(Kept& kept, const Bitmap* picture) {
  if (!picture) return kept.texture.reset();
  kept.texture = _context->createTexture(picture->width(), picture->height());
  kept.texture->upload(*picture);
}

void PiecePictures::endFrame() {
  std::erase_if(_kept, [&](const auto& entry) {
    return entry.second.node.expired() || _frame - entry.second.lastShown > FramesKeptUnseen;
  });
  _shown = std::exchange(_showing, {});
  _newcomers.endFrame();
  ++_frame;
  _maySharpen = true;
  // Each frame counts as sharp until one of its pieces shows otherwise.
  _wasSharp = std::exchange(_isSharp, true);
}
