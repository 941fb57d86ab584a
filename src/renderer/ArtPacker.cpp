/*
 * Plans where each selected piece goes on one sheet and draws that sheet on demand. The
 * constructor measures the pieces and places them, and halves the pixel density and starts again
 * as long as they don't fit. `makeAtlas` hands the finished plan to a `Source`, which shares the
 * `Sheet` with the packer and so can draw without it. Drawing has two steps: stills are taken from
 * the live tree, which is changed for a moment to show one piece by itself, and the function
 * returned then draws from those stills alone.
 */
#include "renderer/ArtPacker.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <sstream>
#include <utility>

#include "framework/Console.h"
#include "framework/Util.h"
#include "platform/core/DebugOutput.h"
#include "platform/display/DisplayContainer.h"
#include "renderer/FreeSpace.h"
#include "renderer/VortUtils.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr int UsualAttempts = 3;
constexpr int MostAttempts = 16;  // every picture is a pixel by then
constexpr int ClearRim = 1;       // px around all pictures: edges stay smooth when one is turned

template <class... Values>
void debugLine(const Values&... values) {
  std::ostringstream line;
  (line << ... << values);
  debugTrace(line.str());
}

// How far a filter carries a drawing beyond its bounds, in the same lengths as the filter's own.
Point filterRoom(const Filter& filter) {
  return std::visit(
      [](const auto& f) -> Point {
        // Decided by the filter's type: one without an `inner` member gets no room. One that is
        // set to `inner` gets none either.
        if constexpr (requires { f.inner; }) {
          if (f.inner) return {};
          double distance = 0;
          if constexpr (requires { f.distance; }) distance = f.distance;
          // Each pass reaches half the blur further, and a quality below 1 counts as one pass. A
          // blur of 8 with quality 2 and distance 4 needs 8 / 2 * 2 + 4 = 12 on each side. The
          // distance is added in both directions, whatever the angle.
          const double passes = std::max(1, f.quality);
          return {f.blurX / 2 * passes + distance, f.blurY / 2 * passes + distance};
        }
        return {};
      },
      filter);
}

// Widens `bounds` and never shrinks them. Each filter is measured from `nodeBounds` afresh, so
// with several filters the largest room counts, not their sum. A node of 10 x 10 at 0, 0 with room
// 12 needs -12, -12, 34, 34.
Rect withFilterRoom(Rect bounds, const DisplayObject& node, const Rect& nodeBounds) {
  if (!node.visible) return bounds;
  for (const Filter& filter : node.filters()) {
    const Point room = filterRoom(filter);
    if (room == Point()) continue;
    bounds = bounds.united({nodeBounds.x - room.x, nodeBounds.y - room.y, nodeBounds.width + 2 * room.x,
                            nodeBounds.height + 2 * room.y});
  }
  return bounds;
}

// With room for the filters of the piece and of its children, not deeper.
Rect boundsWithFilters(const DisplayObject& piece) {
  const Rect own = piece.localBounds();
  Rect bounds = withFilterRoom(own, piece, own);
  if (const auto container = dynamic_cast<const DisplayContainer*>(&piece)) {
    for (const auto& child : container->children()) {
      if (!child->filters().empty()) bounds = withFilterRoom(bounds, *child, child->boundsIn(&piece));
    }
  }
  return bounds;
}

// With powers of two required, 300 becomes 512; otherwise the size stays as it is.
int textureSide(int px) {
  if (!VortTextureAtlas::PowerOfTwoRequired) return px;
  return static_cast<int>(VortUtils::getNextPowerOfTwo(static_cast<std::uint32_t>(px)));
}

// Without the node's scale and filters; it serves to order the pieces, not to reserve room.
double area(const DisplayObject& node) {
  const Rect bounds = node.localBounds();
  return bounds.width * bounds.height;
}

// Whole pixels around a rectangle; rounding errors don't cost one.
Rect wholePixels(const Rect& px) {
  constexpr double Tolerance = 0.001;
  // A right edge at 10.0005 ends at 10 rather than 11, and a left edge at 2.9995 starts at 3. An
  // empty rectangle still gets one pixel each way.
  const double left = std::floor(px.x + Tolerance), top = std::floor(px.y + Tolerance);
  return {left, top, std::max(1.0, std::ceil(px.right() - Tolerance) - left),
          std::max(1.0, std::ceil(px.bottom() - Tolerance) - top)};
}

// A piece as its picture shows it: without the pieces inside that have pictures of their own, and with
// filters as large as the drawing. All is put back in the end.
class PictureLook {
 public:
  // Changes the live tree until it is destroyed. Two of these must not overlap for nested pieces:
  // the outer one hides the inner piece, which would then be missing from its own picture.
  PictureLook(DisplayObject& piece, const ArtSelection& selection, double filterScale)
      : _selection(selection), _filterScale(filterScale) {
    prepare(piece);
  }
  ~PictureLook() {
    for (DisplayObject* const node : _hidden) node->visible = true;
    for (auto& [node, filters] : _filtered) node->setFilters(std::move(filters));
  }
  PictureLook(const PictureLook&) = delete;
  PictureLook& operator=(const PictureLook&) = delete;

 private:
  void prepare(DisplayObject& node) {
    // Filter lengths are in units while the drawing is in pixels: at a scale of 2 a blur of 4 has
    // to become 8. The old filters are saved before they are replaced.
    if (!node.filters().empty() && _filterScale != 1) {
      _filtered.emplace_back(&node, node.filters());
      node.setFilters(Util::scaledFilters(node.filters(), _filterScale));
    }
    const auto container = dynamic_cast<const DisplayContainer*>(&node);
    if (!container) return;
    for (const auto& child : container->children()) {
      // A child that is hidden already is left out of `_hidden`; the destructor would otherwise
      // make it visible.
      if (!child->visible) continue;
      // `prepare` tests the children and not the node it was called with, so the piece itself
      // stays visible although it is selected.
      if (_selection.contains(*child)) {
        child->visible = false;
        _hidden.push_back(child.get());
      } else {
        prepare(*child);
      }
    }
  }

  const ArtSelection& _selection;
  double _filterScale;
  std::vector<DisplayObject*> _hidden;
  std::vector<std::pair<DisplayObject*, Filters>> _filtered;
};

}  // namespace

// Draws the sheet with all that its art shows at that moment.
class ArtPacker::Source : public VortTextureSource {
 public:
  // The base is initialised before `_sheet`, so `sheet` still holds the plan when its size is
  // read, and is moved from afterwards.
  Source(std::shared_ptr<const Sheet> sheet, double density)
      : VortTextureSource(sheet->width, sheet->height, true, density), _sheet(std::move(sheet)) {}

  // Takes the stills and draws them in the same call, so the callback gets the art as it is now.
  void getBitmapData(const PixelsCallback& callback) override { callback(takeDrawing()()); }
  std::shared_ptr<DisplayObject> artOf(const std::string& picture) const override {
    const auto found = std::find_if(_sheet->pictures.begin(), _sheet->pictures.end(),
                                    [&](const Picture& each) { return each.piece->name == picture; });
    return found == _sheet->pictures.end() ? nullptr : found->piece;
  }
  std::string toString() const override { return "ArtPacker sheet " + sizeText(); }

 protected:
  AsideDrawing::Draw takeDrawing() override { return _sheet->takeDrawing(); }

 private:
  std::shared_ptr<const Sheet> _sheet;
};

ArtPacker::ArtPacker(const ArtSelection& selection, const Options& options)
    : _options(options), _sheet(std::make_shared<Sheet>(Sheet{selection, {}})) {
  auto pieces = selection.firstOfEachName();
  // Large pieces go first, while there are large areas left; small ones fit into the remains.
  // Equal areas keep their drawing order, which makes the plan repeatable.
  std::stable_sort(pieces.begin(), pieces.end(),
                   [](const auto& first, const auto& second) { return area(*first) > area(*second); });

  // Units to pixels, rounded up: 1000 units at a density of 1.5 are 1500. The limit is lowered by
  // two rims because `place` shifts all pictures by one rim and adds another at the far side.
  const auto side = [&](int units, int largest) {
    return textureSide(
        std::clamp(static_cast<int>(std::ceil(units * options.density)), 1, largest - 2 * ClearRim));
  };
  const int width = side(options.textureWidth, VortTextureAtlas::MaxTextureWidth);
  const int height = side(options.textureHeight, VortTextureAtlas::MaxTextureHeight);
  // `width` and `height` come from `options` and stay the same for all attempts; it is
  // `_options.density` that shrinks, and the pictures with it. Wide pieces begin to shrink once
  // the density falls below 1.
  for (int attempt = 1; !place(pieces, width, height); ++attempt) {
    // Reported once, at the third failure; the attempts go on after it.
    if (attempt == UsualAttempts) {
      Console::error("The pieces of " + selection.art()->symbolName() + " " + selection.art()->name +
                     " are far too large for a sheet of " + std::to_string(options.textureWidth) + " x " +
                     std::to_string(options.textureHeight));
    }
    // Gives up after 15 halvings. The sheet then holds the pieces placed before the one that found
    // no room, and the others get no texture.
    if (attempt == MostAttempts) break;
    debugOutput("Reducing the pixel density by half to fit all textures");
    _options.density /= 2;
  }
  debugLine("Original Atlas Size: ", width, " ", height, " used Size: ", _sheet->width, " ", _sheet->height);
  // `place` has left the extent really used, which can be smaller than the space offered; this is
  // what gets rounded up.
  _sheet->width = textureSide(_sheet->width);
  _sheet->height = textureSide(_sheet->height);
}

// Starts from an empty sheet each time, as a new density changes all sizes. On failure the
// pictures placed so far remain in the sheet.
bool ArtPacker::place(const std::vector<std::shared_ptr<DisplayObject>>& pieces, int width, int height) {
  FreeSpace space(width, height, _options.padding);
  Sheet& sheet = *_sheet;
  sheet.pictures.clear();
  // Without any pieces the sheet is still one pixel large.
  sheet.width = sheet.height = 1;
  for (const auto& piece : pieces) {
    Picture picture = measure(piece);
    Rect& at = picture.area;
    const auto place = space.take(static_cast<int>(at.width), static_cast<int>(at.height));
    if (!place) {
      debugLine("no room for texture ", piece->name, " need: ", at.width, " x ", at.height);
      return false;
    }
    // `space` knows nothing of the rim, so it is added here. With a frame offset of -12 and a
    // place at 0 the picture starts at 1 and `tx` is 13: the piece's left edge, at -12 px, lands
    // on 1.
    at.x = place->x + ClearRim;
    at.y = place->y + ClearRim;
    picture.toSheet.tx = at.x - picture.frameOffset.x;
    picture.toSheet.ty = at.y - picture.frameOffset.y;
    sheet.width = std::max(sheet.width, static_cast<int>(at.right()) + ClearRim);
    sheet.height = std::max(sheet.height, static_cast<int>(at.bottom()) + ClearRim);
    sheet.pictures.push_back(std::move(picture));
  }
  return true;
}

// Finds the size of a piece's picture in whole pixels and the matrix that draws it. The area's
// position and the matrix's shift stay 0 until `place` has found room.
ArtPacker::Picture ArtPacker::measure(const std::shared_ptr<DisplayObject>& piece) const {
  const Rect bounds = boundsWithFilters(*piece);
  debugLine("addTextureToAtlas ", piece->name, " (", bounds.x, ", ", bounds.y, ", ", bounds.width, ", ",
            bounds.height, ")");

  // The piece's own scale counts here, those around it don't. At a density of 2 a wide piece is
  // drawn at 1, and `enlargement` makes up for it.
  const bool wide = bounds.width * std::abs(piece->scaleX()) > _options.maxWidth;
  const double density = wide ? std::min(1.0, _options.density) : _options.density;
  // The scales of everything around the piece are part of its picture; around the art itself that is the tree
  // in which it stands.
  double scaleX = density * std::abs(piece->scaleX()), scaleY = density * std::abs(piece->scaleY());
  // The test for `art` follows the multiplication, so the art's own scale counts for pieces inside
  // it: density 2, piece 0.5 and art 3 give 3. Signs are dropped, as mirroring is left to the
  // image.
  const DisplayObject* const art = _sheet->selection.art().get();
  for (const DisplayObject* above = piece->parent(); above; above = above->parent()) {
    scaleX *= std::abs(above->scaleX());
    scaleY *= std::abs(above->scaleY());
    if (above == art) break;
  }
  const Rect px = wholePixels(Matrix::scaling(scaleX, scaleY).bounds(bounds));
  // Filters take one scale for both directions, the vertical one.
  return {piece, {0, 0, px.width, px.height}, {px.x, px.y}, Matrix::scaling(scaleX, scaleY), scaleY, density};
}

// Each call makes a new atlas and source, but they share one sheet. The density passed on is the
// one left after all halvings.
std::shared_ptr<VortTextureAtlas> ArtPacker::makeAtlas() const {
  const auto source = make<Source>(_sheet, _options.density);
  const auto atlas = make<VortTextureAtlas>(source);
  for (const Picture& picture : _sheet->pictures) {
    const Rect& at = picture.area;
    atlas
        ->addTexture(picture.piece->name, static_cast<int>(at.x), static_cast<int>(at.y),
                     static_cast<int>(at.width), static_cast<int>(at.height),
                     static_cast<int>(picture.frameOffset.x), static_cast<int>(picture.frameOffset.y))
        ->ClearAround = _options.padding > 0;
  }
  return atlas;
}

// At a density of 2 a wide piece drawn at 1 gives 2. Pieces drawn at the common density give 1,
// and so do unknown names.
double ArtPacker::enlargement(const std::string& name) const {
  const auto& pictures = _sheet->pictures;
  const auto found = std::find_if(pictures.begin(), pictures.end(),
                                  [&](const Picture& picture) { return picture.piece->name == name; });
  return found == pictures.end() ? 1 : _options.density / found->density;
}

AsideDrawing::Draw ArtPacker::Sheet::takeDrawing() const {
  struct StillPicture {
    std::shared_ptr<DisplayObject> piece;
    Matrix toSheet;
    Rect area;
  };
  std::vector<StillPicture> stills;
  for (const Picture& picture : pictures) {
    // Lives for one turn of the loop: the tree is restored before the next piece, which may lie
    // inside this one, is prepared. The still has to be taken while it lives.
    const PictureLook look(*picture.piece, selection, picture.filterScale);
    stills.push_back({picture.piece->still(), picture.toSheet, picture.area});
  }
  // All is captured by value and nothing refers to the sheet, so the function may run after the
  // sheet is gone.
  return [stills = std::move(stills), width = width, height = height, quality = VortUtils::RenderQuality] {
    auto bitmap = std::make_shared<Bitmap>(width, height);
    for (const auto& [piece, toSheet, area] : stills) bitmap->draw(*piece, toSheet, area, quality);
    return bitmap;
  };
}
