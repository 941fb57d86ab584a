/*
 * Walks a display tree from the root down and splits it into pieces that are each drawn as one
 * picture. Place, colours and clip are passed down and combined at each step, so a piece carries
 * its final values and needs nothing from its parents. The walk enters a container if its children
 * can be drawn apart from each other; otherwise the container becomes one piece with all that is
 * below it. Each piece gets a stamp of its content and colours, which leaves out its place and,
 * where possible, its alpha.
 */
#include "platform/window/TreePieces.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "platform/display/DisplayContainer.h"
#include "platform/display/Shape.h"
#include "platform/display/Stamp.h"
#include "platform/window/TreeStamp.h"

namespace {

// Where a node lies (px), if it is an upright rectangle of one colour.
std::optional<Rect> plainRectangle(const DisplayObject& node, const Matrix& place) {
  const auto* const shape = dynamic_cast<const Shape*>(&node);
  // A quarter turn would give an upright rectangle too, but `b` and `c` are not 0 then, so it is
  // refused.
  if (!shape || !shape->isPlainRectangle() || place.b != 0 || place.c != 0) return std::nullopt;
  return shape->boundsUnder(place);
}

bool isOnePicture(const DisplayContainer& container) {
  return container.cacheScale > 0 || !container.filters().empty() ||
         std::ranges::any_of(container.children(), [](const auto& child) { return child->masksContainer; });
}

TreePiece pieceOf(DisplayObject& node, const Matrix& place, ColorTransform colors, const Rect& clip) {
  // Without an alpha offset the multiplier is taken out of `colors` before the stamp is made: a
  // fade from 1 to 0.5 changes `alpha` and leaves `look` as it was. With an offset the two can't
  // be parted, so both stay in the picture and `alpha` is 1.
  const double alpha = colors.alphaOffset == 0 ? std::exchange(colors.alphaMultiplier, 1) : 1;
  Stamp look;
  look.add(contentStamp(node), colors.redMultiplier, colors.greenMultiplier, colors.blueMultiplier,
           colors.alphaMultiplier, colors.redOffset, colors.greenOffset, colors.blueOffset,
           colors.alphaOffset);
  return {&node, look.value(), colors, std::min(alpha, 1.0), place, clip};
}

void collectPieces(DisplayObject& node, const Matrix& above, const ColorTransform& colorsAbove,
                   const Rect& clip, std::vector<TreePiece>& pieces) {
  if (!node.visible || node.isMask()) return;
  const Matrix place = node.transform().then(above);
  const ColorTransform colors = node.colorTransform().then(colorsAbove);
  // `isnormal` refuses a determinant that is zero, infinite or NaN. The sum isn't finite as soon
  // as one of its terms isn't.
  const bool isPlaced = std::isnormal(place.determinant()) && std::isfinite(place.tx + place.ty);
  if (!isPlaced || (colors.alphaMultiplier <= 0 && colors.alphaOffset <= 0)) return;

  // What moves behind a rectangular window needs no drawing: the GPU cuts it off.
  const auto window = node.mask() ? plainRectangle(*node.mask(), node.maskTransform().then(place)) : clip;
  const auto* const container = dynamic_cast<const DisplayContainer*>(&node);
  // Without a mask `window` equals `clip`, and the intersection below changes nothing. A mask of
  // another shape leaves `window` empty, which makes the container one piece; its mask then
  // belongs to the picture, so the piece gets the clip from above.
  if (!container || !window || isOnePicture(*container))
    return pieces.push_back(pieceOf(node, place, colors, clip));
  for (const auto& child : container->children())
    collectPieces(*child, place, colors, clip.intersection(*window), pieces);
}

}  // namespace

std::vector<TreePiece> treePieces(DisplayObject& root, const Rect& screen) {
  std::vector<TreePiece> pieces;
  collectPieces(root, {}, {}, screen, pieces);
  return pieces;
}

bool isPlainOver(const DisplayObject& node, const Matrix& place, const Rect& area) {
  // Filters and masks can change outline or colour, so a node that has one doesn't count.
  const auto covered = node.filters().empty() && !node.mask() ? plainRectangle(node, place) : std::nullopt;
  return covered && covered->intersection(area) == area;
}
