/*
 * Takes a snapshot of the scene and the display tree above it and answers what is shown, where it
 * lies, what can be read and where a tap would land. The constructor walks both trees once into a
 * flat list in which a piece is followed by its descendants, so ancestry is a comparison of
 * indexes. Searches return nodes, which aimAt() turns back into pieces to find a place to tap. Hit
 * tests ask the live trees, so they agree with the list only until the next frame.
 */
#include "drive/Sight.h"

#include <cxxabi.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <stdexcept>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameCard.h"
#include "platform/core/Platform.h"
#include "platform/data/Json.h"
#include "platform/display/Display.h"
#include "platform/display/TextField.h"
#include "renderer/VortMovieDef.h"
#include "renderer/elements/VortMovie.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/elements/VortText.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// Opacity at or below this counts as invisible.
constexpr double FadedOut = 0.01;

Rect areaOf(const std::shared_ptr<VortTexture>& texture) {
  return texture ? Rect{texture->OffsetX, texture->OffsetY, texture->Width(), texture->Height()} : Rect();
}

// Without its children, in its own coordinates.
Rect ownArea(VortElement& element) {
  if (auto* text = dynamic_cast<VortTextRendered*>(&element)) {
    if (text->text().empty()) return {};
    // Has to come before texture() is read, or the width could be that of a texture from before
    // the pending drawing.
    const double height = text->textHeight();  // draws the text, if that is pending
    return {0, 0, areaOf(text->texture()).width, height};
  }
  if (const auto* image = dynamic_cast<VortImage*>(&element)) return image->area();
  if (const auto* movie = dynamic_cast<VortMovie*>(&element)) return areaOf(movie->frame());
  if (const auto* target = dynamic_cast<VortTarget*>(&element)) return {0, 0, target->Width, target->Height};
  if (const auto* rect = dynamic_cast<VortRect*>(&element))
    return {0, 0, 1.0 * rect->Width, 1.0 * rect->Height};
  return {};
}

std::string textOf(const SceneNode& node) {
  if (const auto* text = dynamic_cast<const VortTextRendered*>(&node)) return text->text();
  if (const auto* text = dynamic_cast<const VortText*>(&node)) return text->getText();
  if (const auto* field = dynamic_cast<const TextField*>(&node)) return field->text();
  return "";
}

bool hasPicture(VortTextureAtlas& sheet, const std::string& name) {
  for (int i = 0; i < sheet.numTextures(); ++i) {
    if (sheet.textureAt(i)->Name == name) return true;
  }
  return false;
}

// Without what has a picture of its own, and so an element.
void collectArt(const std::shared_ptr<DisplayObject>& art, VortTextureAtlas& sheet, Sight::Nodes& shown) {
  // The art handed in is listed without a check of its own visibility; only children are tested. A
  // child left out takes its whole subtree with it.
  shown.push_back(art);
  const auto* container = dynamic_cast<const DisplayContainer*>(art.get());
  if (!container) return;
  for (const auto& child : container->children()) {
    const bool isApart = !child->name.empty() && hasPicture(sheet, child->name);
    if (child->visible && !isApart) collectArt(child, sheet, shown);
  }
}

// Gives an empty list for anything but an image with a texture, and when the sheet's source has no
// art under the texture's name.
Sight::Nodes artOn(const VortElement& element) {
  const auto* image = dynamic_cast<const VortImage*>(&element);
  if (!image || !image->texture()) return {};
  VortTextureAtlas& sheet = image->texture()->Atlas;
  Sight::Nodes shown;
  if (const auto art = sheet.textureSource()->artOf(image->texture()->Name)) collectArt(art, sheet, shown);
  return shown;
}

// Matches the part before the first token literally, then tries the rest of the pattern at each
// later position. With "HOLE %N% OF 9" and "HOLE 12 OF 9", the token begins at 5, and at position
// 7 the remaining " OF 9" fits. A token may stand for nothing at all, and a single "%" without a
// partner is compared as it is.
bool fitsPattern(std::string_view text, std::string_view pattern) {
  const std::size_t open = pattern.find('%');
  const std::size_t close = open == pattern.npos ? open : pattern.find('%', open + 1);
  if (close == pattern.npos) return text == pattern;
  if (!text.starts_with(pattern.substr(0, open))) return false;
  for (std::size_t rest = open; rest <= text.size(); ++rest) {
    if (fitsPattern(text.substr(rest), pattern.substr(close + 1))) return true;
  }
  return false;
}

// A grid over the area, from its middle outwards.
std::vector<Point> placesIn(const Rect& area) {
  constexpr int Steps = 7;  // to each side
  std::vector<Point> offsets;
  for (int row = -Steps; row <= Steps; ++row) {
    for (int column = -Steps; column <= Steps; ++column) offsets.push_back({1.0 * column, 1.0 * row});
  }
  // The middle has distance 0 and so comes first, which aimAt() relies on. The stable sort keeps
  // places of equal distance in row order, so the choice is the same in each run.
  std::stable_sort(offsets.begin(), offsets.end(),
                   [](Point a, Point b) { return std::hypot(a.x, a.y) < std::hypot(b.x, b.y); });
  for (Point& place : offsets) {
    // Divides each side into 15 cells and takes their centres, so no place falls on the edge. With
    // a width of 150, columns -7, 0 and 7 lie 5, 75 and 145 from the left.
    place = {area.x + area.width * (0.5 + place.x / (2 * Steps + 1)),
             area.y + area.height * (0.5 + place.y / (2 * Steps + 1))};
  }
  return offsets;
}

}  // namespace

// Yields the class of the object itself, not that of the reference, without its namespace:
// "standin::ScriptedFront" becomes "ScriptedFront". The demangled name is allocated with malloc,
// hence std::free. Without a colon rfind() gives npos, which plus one is 0, and the whole name
// stays.
std::string classOf(const Object& object) {
  const std::unique_ptr<char, decltype(&std::free)> demangled(
      abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, nullptr), &std::free);
  const std::string name = demangled ? demangled.get() : "?";
  return name.substr(name.rfind(':') + 1);
}

std::string nameOf(const OpenStack::Item& item) {
  if (item.kind() == OpenStack::Kind::Menu) return "PauseMenu";
  if (item.kind() == OpenStack::Kind::MessageBox) return "GenericDialog";
  return classOf(dynamic_cast<const Object&>(item));
}

Sight::Sight() {
  // The stage goes first because it is drawn beneath the display tree; tree() counts on finding it
  // at index 0.
  if (KestrinTarvo::GameStage) add(KestrinTarvo::GameStage, -1);
  add(Platform::the().display->root(), -1);
}

// Appends the node and then, by recursion, its subtree. What comes from above, visibility and
// window, is read from the parent's piece, which is therefore stored before its children are
// added. The area travels the other way, from the children up.
void Sight::add(const std::shared_ptr<SceneNode>& node, int parent) {
  const int index = static_cast<int>(_pieces.size());
  const Display& display = *Platform::the().display;
  Piece piece{.node = node, .parent = parent, .text = textOf(*node)};
  piece.isShown = parent < 0 || _pieces[parent].isShown;
  piece.window =
      parent < 0 ? Rect{0, 0, 1.0 * display.width(), 1.0 * display.height()} : _pieces[parent].window;

  Nodes children;
  if (auto* element = dynamic_cast<VortElement*>(node.get())) {
    piece.name = element->name;
    const auto* container = dynamic_cast<VortElementContainer*>(element);
    // A picture without opacity may serve as an area to tap; a container or a text has faded out.
    const bool canFade = container || !piece.text.empty();
    piece.isShown &= element->visible && element->canRender() && (element->alpha() > FadedOut || !canFade);
    if (piece.isShown) {
      piece.area = element->globalTransform().bounds(ownArea(*element));
      piece.art = artOn(*element);
    }
    // A clip narrows what the parent left, so a window can only shrink on the way down.
    if (container && container->scissorRect())
      piece.window = piece.window.intersection(*container->scissorRect());
    for (int i = 0; container && i < container->numChildren(); ++i)
      children.push_back(container->getChildAt(i));
  } else if (const auto* object = dynamic_cast<DisplayObject*>(node.get())) {
    piece.name = object->name;
    const auto* container = dynamic_cast<const DisplayContainer*>(object);
    piece.isShown &= object->visible && (object->alpha() > FadedOut || piece.text.empty());
    if (object->mask()) piece.window = piece.window.intersection(object->mask()->boundsIn(nullptr));
    // A container gets no area of its own here; it grows from its children below.
    if (piece.isShown && !container) piece.area = object->boundsIn(nullptr);
    if (container) children.assign(container->children().begin(), container->children().end());
  }
  // Adding children may move the vector's storage, so from here on the piece is reached by its
  // index and not by a reference.
  _pieces.push_back(std::move(piece));
  for (const auto& child : children) add(child, index);
  _pieces[index].end = static_cast<int>(_pieces.size());
  if (parent >= 0) _pieces[parent].area = _pieces[parent].area.united(_pieces[index].area);
}

// Compares addresses and returns null for a node that isn't in the list. Callers subtract
// _pieces.data() from the result to get the index, so they need a node known to be in it.
const Sight::Piece* Sight::pieceOf(const SceneNode& node) const {
  const auto found = std::find_if(_pieces.begin(), _pieces.end(),
                                  [&](const Piece& piece) { return piece.node.get() == &node; });
  return found == _pieces.end() ? nullptr : &*found;
}

// Splits at the last slash and finds the holders by recursion: "a/b/c" looks for "c" within what
// "a/b" finds. A piece counts as within itself. Running backwards through the drawing order puts
// the topmost first.
Sight::Nodes Sight::named(const std::string& path) const {
  const std::size_t slash = path.rfind('/');
  const std::string name = path.substr(slash + 1);
  const Nodes holders = slash == path.npos ? Nodes() : named(path.substr(0, slash));
  Nodes found;
  for (int i = static_cast<int>(_pieces.size()) - 1; i >= 0; --i) {
    const Piece& piece = _pieces[i];
    if (!piece.isShown || (piece.name != name && classOf(*piece.node) != name)) continue;
    const auto holds = [&](const auto& holder) {
      return isWithin(i, static_cast<int>(pieceOf(*holder) - _pieces.data()));
    };
    if (slash == path.npos || std::any_of(holders.begin(), holders.end(), holds)) found.push_back(piece.node);
  }
  return found;
}

Sight::Nodes Sight::withText(const std::string& text) const {
  const std::string pattern = LocalizedStrings::toUpperCase(text);
  Nodes found;
  for (auto piece = _pieces.rbegin(); piece != _pieces.rend(); ++piece) {
    if (piece->isShown && !piece->text.empty() &&
        fitsPattern(LocalizedStrings::toUpperCase(piece->text), pattern)) {
      found.push_back(piece->node);
    }
  }
  return found;
}

// Stricter than withText() in one way: the piece must also overlap its window, while withText()
// returns shown pieces beyond the screen too.
bool Sight::canRead(const std::string& text) const {
  const std::string pattern = LocalizedStrings::toUpperCase(text);
  const auto fits = [&](const std::string& shown) {
    return !shown.empty() && fitsPattern(LocalizedStrings::toUpperCase(shown), pattern);
  };
  return std::any_of(_pieces.begin(), _pieces.end(), [&](const Piece& piece) {
    return piece.isInSight() &&
           (fits(piece.text) || std::any_of(piece.art.begin(), piece.art.end(),
                                            [&](const auto& node) { return fits(textOf(*node)); }));
  });
}

Sight::Nodes Sight::shownIn(const std::string& name) const {
  const Nodes holders = named(name);
  if (holders.empty()) return {};
  Nodes shown;
  // Only the topmost holder counts when several share the name.
  const int first = static_cast<int>(pieceOf(*holders.front()) - _pieces.data());
  for (int i = first; i < _pieces[first].end; ++i) {
    const Piece& piece = _pieces[i];
    if (!piece.isShown) continue;
    // A piece with authored art is represented by that art and not by its own node.
    if (piece.art.empty()) shown.push_back(piece.node);
    shown.insert(shown.end(), piece.art.begin(), piece.art.end());
  }
  return shown;
}

// The display tree lies above the scene and is asked first. A hit on its bare root counts as no
// hit, and then the stage is asked, provided that it is visible and its taps are open.
int Sight::takerAt(Point place) const {
  const auto& root = Platform::the().display->root();
  const auto& stage = KestrinTarvo::GameStage;
  const auto local = root->reachedBy(place);
  const SceneNode* taker = local ? root->hit(*local) : nullptr;
  if ((!taker || taker == root.get()) && stage && stage->taps.isOpen() && stage->visible) {
    const Point inStage = stage->globalToLocal(place);
    // The qualified name calls the container's own hit test, even if the stage overrides it.
    taker = stage->VortElementContainer::hitTest(inStage.x, inStage.y);
  }
  const Piece* piece = taker && taker != root.get() ? pieceOf(*taker) : nullptr;
  return piece ? static_cast<int>(piece - _pieces.data()) : -1;
}

// A piece with index 3 and end 7 holds pieces 3 to 6, itself included. An ancestor of -1 holds
// nothing, so a root's missing parent can be passed in.
bool Sight::isWithin(int piece, int ancestor) const {
  return ancestor >= 0 && piece >= ancestor && piece < _pieces[ancestor].end;
}

bool Sight::reaches(int taker, int target) const {
  if (taker < 0) return false;
  // A tap counts for the target when it lands on a descendant, and also when it lands on something
  // that holds the target.
  if (isWithin(taker, target) || isWithin(target, taker)) return true;
  const int parent = _pieces[target].parent;
  // An invisible area beside a button takes the taps for it.
  if (dynamic_cast<VortTarget*>(_pieces[taker].node.get()) && _pieces[taker].parent == parent) return true;
  // A label takes no taps; what it is written on does.
  const bool isLabel = !_pieces[target].text.empty() && parent >= 0;
  // The taker must be drawn before the label, thus beneath it, and belong to the same parent or
  // grandparent. Anything drawn later covers the label.
  return isLabel && taker < target && (isWithin(taker, parent) || isWithin(taker, _pieces[parent].parent));
}

// Tries the nodes in the order given and returns the first place that works. If none does, the
// message tells what hindered the first shown node, since later reasons don't replace it.
Point Sight::aimAt(const Nodes& nodes) const {
  std::string hindrance;
  for (const auto& node : nodes) {
    const Piece* piece = node ? pieceOf(*node) : nullptr;
    if (!piece || !piece->isShown) continue;
    const Rect seen = piece->area.intersection(piece->window);
    if (seen.empty()) {
      if (hindrance.empty()) hindrance = "it is out of sight";
      continue;
    }
    std::vector<Point> places = placesIn(seen);
    const bool liesUnderOthers = dynamic_cast<const GameCard*>(node.get());
    // Anything but a card is tried at its middle alone; a card gets all 225 places, nearest to the
    // middle first.
    if (!liesUnderOthers) places.resize(1);
    for (const Point place : places) {
      if (reaches(takerAt(place), static_cast<int>(piece - _pieces.data()))) return place;
    }
    const int taker = takerAt(places.front());
    if (hindrance.empty())
      hindrance = taker < 0 ? "nothing takes a tap there" : "the tap would go to " + pathOf(taker);
  }
  throw std::runtime_error(hindrance.empty() ? "it isn't there" : hindrance);
}

std::string Sight::pathOf(int index) const {
  const Piece& piece = _pieces[index];
  const std::string own = piece.name.empty() ? classOf(*piece.node) : piece.name;
  if (piece.parent < 0) return own;
  // Names that end in "Container" are left out of the path, except for a root.
  return pathOf(piece.parent) + (own.ends_with("Container") ? "" : "/" + own);
}

Json Sight::treeFrom(int index) const {
  const Piece& piece = _pieces[index];
  Json json = {{"kind", classOf(*piece.node)}};
  if (!piece.name.empty()) json["name"] = piece.name;
  if (!piece.text.empty()) json["text"] = piece.text;
  if (!piece.isShown) {
    // A hidden piece ends here, so nothing below it is listed.
    json["visible"] = false;
    return json;
  }
  const Rect& area = piece.area;
  if (!area.empty())
    json["area"] = {std::lround(area.x), std::lround(area.y), std::lround(area.width),
                    std::lround(area.height)};
  if (const double alpha = piece.node->property("alpha").value_or(1); alpha != 1) json["alpha"] = alpha;
  if (!piece.text.empty()) return json;
  for (const auto& node : piece.art) {
    if (const std::string text = textOf(*node); !text.empty()) json["texts"].push_back(text);
  }
  // The end of one child is the index of the next, so this visits direct children only. With
  // children at 4 and 9, piece 4 has the end 9.
  for (int child = index + 1; child < piece.end; child = _pieces[child].end)
    json["children"].push_back(treeFrom(child));
  return json;
}

Json Sight::tree() const {
  Json json = {
      {"overlay", treeFrom(static_cast<int>(pieceOf(*Platform::the().display->root()) - _pieces.data()))}};
  if (KestrinTarvo::GameStage) json["scene"] = treeFrom(0);
  return json;
}
