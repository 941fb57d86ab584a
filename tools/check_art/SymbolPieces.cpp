/*
 * Checks the pieces that one symbol must hold, by paths of instance names. PieceCheck takes the
 * lists by kind, finds each path with findPiece and hands the piece to the check for its kind; a
 * path that isn't found is a fault. Checks of the whole symbol follow: its largest size, the room
 * its pictures need on a sheet, and its rows. Searching moves clips to other frames, so a piece
 * must be examined before the next search begins.
 */
#include "SymbolPieces.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>

#include "platform/display/FilterDrawing.h"
#include "platform/display/TextField.h"

namespace {

constexpr double WidestSharpPicture = 1024;  // units; wider ones are drawn at one px a unit
constexpr double LargestShareOfSheet = 0.7;  // more can't be counted on to fit

// "inst_upper/inst_heart": the second inside the first. Looks through the frames of every clip on the way and
// leaves them at the first one that shows the piece.
std::shared_ptr<DisplayObject> findPiece(DisplayContainer& in, const std::string& path) {
  const std::size_t slash = path.find('/');
  auto* const clip = dynamic_cast<Clip*>(&in);
  // A container that is no clip has no frames to step through and is searched once as it stands.
  const int frames = clip ? clip->totalFrames() : 1;
  for (int frame = 1; frame <= frames; ++frame) {
    if (clip) clip->gotoAndStop(frame);
    // Without a slash this is the whole path, as substr takes npos for the rest of the string.
    const std::string name = path.substr(0, slash);
    if (!in.has(name)) continue;
    const auto piece = in.find(name);
    if (slash == std::string::npos) return piece;
    auto* const container = dynamic_cast<DisplayContainer*>(piece.get());
    // If the rest of the path isn't found here, the search goes on, since a later frame may show
    // another piece under the same name.
    if (const auto inner = container ? findPiece(*container, path.substr(slash + 1)) : nullptr) return inner;
  }
  return nullptr;
}

// Combines the piece's own transform with those of its parents, from the inside out, but not the
// symbol's own. A piece scaled by 2 in a group scaled by 0.5 comes out at 1.
Matrix transformIn(const DisplayObject& piece, const DisplayObject& symbol) {
  Matrix matrix = piece.transform();
  for (const DisplayObject* around = piece.parent(); around && around != &symbol; around = around->parent())
    matrix = matrix.then(around->transform());
  return matrix;
}

bool nearly(double a, double b) {
  return std::abs(a - b) < 0.001;
}

// Depth 0 is the piece itself and 1 its direct children; filters are accepted on these two levels
// and reported from 2 on.
bool hasDeepFilters(DisplayObject& node, int depth) {
  if (depth > 1 && !node.filters().empty()) return true;
  const auto* const container = dynamic_cast<DisplayContainer*>(&node);
  return container && std::any_of(container->children().begin(), container->children().end(),
                                  [&](const auto& child) { return hasDeepFilters(*child, depth + 1); });
}

// Holds references to the symbol, the wanted names and the faults, so these must outlive it. The
// name is its own copy.
class PieceCheck {
 public:
  PieceCheck(Clip& symbol, std::string name, const Names& wanted, Faults& faults)
      : _symbol(symbol), _name(std::move(name)), _wanted(wanted), _faults(faults) {}

  void run() {
    // Groups and places need only exist, which forEachOf tests already, so their check does
    // nothing.
    for (const char* kind : {"groups", "places"}) forEach(kind, [](DisplayObject&, const std::string&) {});
    forEach("texts", [&](DisplayObject& piece, const std::string& path) { checkText(piece, path); });
    forEach("titles", [&](DisplayObject& piece, const std::string& path) { checkTitle(piece, path); });
    forEach("pictures", [&](DisplayObject& piece, const std::string& path) { checkPicture(piece, path); });
    const Names sizes = _wanted.value("sizes", Names::object());
    for (const auto& [size, paths] : sizes.items())
      forEachOf(paths, [&, wanted = parseSize(size)](DisplayObject& piece, const std::string& path) {
        checkSize(piece, path, wanted);
      });
    if (_wanted.contains("largest")) checkWhole(parseSize(_wanted["largest"]));
    // Needs the areas that checkPicture has collected, so the pictures must come before it.
    if (_wanted.contains("sheet")) checkSheet(parseSize(_wanted["sheet"]));
    if (_wanted.contains("rows")) checkRows(_wanted["rows"]);
  }

 private:
  void fault(const std::string& path, const std::string& text) {
    _faults.push_back(_name + ": " + path + " " + text);
  }

  template <class Check>
  void forEach(const char* kind, const Check& check) {
    // A kind that the symbol's entry doesn't list counts as an empty list.
    forEachOf(_wanted.value(kind, Names::array()), check);
  }

  template <class Check>
  void forEachOf(const Names& paths, const Check& check) {
    for (const std::string path : paths) {
      if (const auto piece = findPiece(_symbol, path)) {
        check(*piece, path);
      } else {
        fault(path, "is missing");
      }
    }
  }

  void checkText(DisplayObject& piece, const std::string& path) {
    const auto* const text = dynamic_cast<TextField*>(&piece);
    if (!text) return fault(path, "is no text");
    if (text->boxWidth() <= 0 || text->boxHeight() <= 0) fault(path, "has no box");
    if (!text->embedFonts()) fault(path, "has none of the game's fonts");
  }

  void checkTitle(DisplayObject& piece, const std::string& path) {
    auto* const title = dynamic_cast<DisplayContainer*>(&piece);
    // A piece that can't have children gets the same fault as one without the text.
    const auto text = title ? title->childByName("inst_text") : nullptr;
    if (!text) return fault(path, "has no inst_text");
    checkText(*text, path + "/inst_text");
    if (!title->childByName("inst_gradient")) fault(path, "has no inst_gradient");
  }

  bool holdsOthers(const std::string& path) const {
    // The slash keeps similar names apart: "inst_card" holds "inst_card/inst_title" but not
    // "inst_cards/inst_title".
    for (const char* kind : {"pictures", "titles", "texts"})
      for (const std::string other : _wanted.value(kind, Names::array()))
        if (other.starts_with(path + "/")) return true;
    return false;
  }

  void checkPicture(DisplayObject& piece, const std::string& path) {
    if (!piece.visible) fault(path, "is hidden, so it is left out");
    const Matrix m = transformIn(piece, _symbol);
    // Compares scale, turn and opacity with those of an untouched piece. The position isn't
    // compared, so it may stand anywhere.
    const bool plain =
        nearly(m.a, 1) && nearly(m.b, 0) && nearly(m.c, 0) && nearly(m.d, 1) && nearly(piece.alpha(), 1);
    if (holdsOthers(path) && !plain)
      fault(path, "holds other pieces: it must stand unscaled, unturned and opaque");
    // The determinant is negative for a mirrored piece and 0 for a flattened one. The sum is 0 as
    // long as the two axes stay at right angles, so a quarter turn (0, 1, -1, 0) passes and so
    // does uneven scaling.
    if (m.determinant() <= 0 || !nearly(m.a * m.c + m.b * m.d, 0)) fault(path, "is mirrored or skewed");
    if (hasDeepFilters(piece, 0)) fault(path, "has outlines or shadows too deep inside");

    const Rect bounds = piece.localBounds();
    if (bounds.empty()) return fault(path, "shows nothing");
    const FilterReach reach = filterReach(piece.filters());
    // The lengths of the transformed axes give the scale whatever the turn. The reach of the
    // filters is added on both sides, unscaled: 500 units at scale 2 with a reach of 8 make 1016,
    // which still fits.
    const double width = bounds.width * std::hypot(m.a, m.b) + 2 * reach.x;
    const double height = bounds.height * std::hypot(m.c, m.d) + 2 * reach.y;
    if (width > WidestSharpPicture) fault(path, "is wider than 1024 units and will be blurred");

    // All pieces of one name show the first one's picture.
    const std::string name = path.substr(path.rfind('/') + 1);
    // emplace keeps an entry that is already there, so further pieces of the same name add no
    // area. A picture of 100 x 50 counts as 102 x 52 with its gap.
    _areas.emplace(name, (width + SheetGap) * (height + SheetGap));
  }

  // Programs put texts and other pieces into these.
  void checkSize(DisplayObject& piece, const std::string& path, Size size) {
    // Measured in the piece's own units, before its scale. With the tolerance of 8, a wanted width
    // of 92 accepts 84 to 100.
    const Rect bounds = piece.localBounds();
    if (std::abs(bounds.width - size.width) > SizeTolerance ||
        std::abs(bounds.height - size.height) > SizeTolerance)
      fault(path, "is " + sizeText(bounds) + ", must be about " + toText(size));
  }

  void checkWhole(Size largest) {
    for (int frame = 1; frame <= _symbol.totalFrames(); ++frame) {
      // Bounds depend on the frame shown, so each one has to be set before it is measured. The
      // symbol is left at its last frame.
      _symbol.gotoAndStop(frame);
      const Rect bounds = _symbol.localBounds();
      if (bounds.width > largest.width || bounds.height > largest.height)
        fault("frame " + std::to_string(frame), "is " + sizeText(bounds) + ", may be " + toText(largest));
    }
  }

  // Rounds for the message alone; the checks compare the exact bounds.
  static std::string sizeText(const Rect& bounds) {
    return toText(
        {static_cast<int>(std::lround(bounds.width)), static_cast<int>(std::lround(bounds.height))});
  }

  void checkSheet(Size sheet) {
    double area = 0;
    for (const auto& [name, own] : _areas) area += own;
    // A sum of areas can't prove that the pictures fit, as packing leaves holes; hence the share
    // below 1. For 1024 x 1024 the limit is about 734000 square units.
    if (area > LargestShareOfSheet * sheet.width * sheet.height)
      _faults.push_back(_name + ": the pictures fill more than 70 % of " + toText(sheet));
  }

  // Placards are cut out of the drawn symbol, each as wide as its box and as high as its kind.
  void checkRows(const Names& heights) {
    std::map<std::string, Rect> rows;
    // The keys are kinds such as "texts", and the height holds for every path listed under that
    // kind. The entry must have a list for each kind named here.
    for (const auto& [kind, height] : heights.items())
      for (const std::string path : _wanted[kind])
        if (const auto piece = findPiece(_symbol, path)) {
          const Rect box = piece->boundsIn(&_symbol);
          rows[path] = {box.x, piece->y(), box.width, height};
        }
    // An entry with rows must also have a sheet, since the lookup in a const value adds nothing.
    const Size sheet = parseSize(_wanted["sheet"]);
    for (const auto& [path, row] : rows) {
      if (row.x < 0 || row.y < 0 || row.right() > sheet.width || row.bottom() > sheet.height)
        fault(path, "reaches out of " + toText(sheet));
      // Comparing the paths takes each pair once and never a row with itself.
      for (const auto& [other, otherRow] : rows)
        if (path < other && !row.intersection(otherRow).empty()) fault(path, "reaches into " + other);
    }
  }

  // Added once to the width and once to the height of each picture.
  static constexpr double SheetGap = 2;
  static constexpr double SizeTolerance = 8;  // outlines, clear corners

  Clip& _symbol;
  std::string _name;
  const Names& _wanted;
  Faults& _faults;
  std::map<std::string, double> _areas;  // on the sheet, by name
};

}  // namespace

void checkPieces(Clip& symbol, const std::string& name, const Names& wanted, Faults& faults) {
  PieceCheck(symbol, name, wanted, faults).run();
}
