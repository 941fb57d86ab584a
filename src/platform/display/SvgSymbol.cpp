/*
 * Turns an SVG file into a tree of SvgPiece, from which clips can be built later without the file.
 * Reader first collects the ids of the whole document and then walks it: named elements become
 * pieces, groups without a name that hold pieces are dissolved and handed down as a Place, and the
 * neighbours left between them are joined into drawings. Each drawing is text that stands alone,
 * so it is wrapped in the attributes of its groups and gets copies of the definitions that it
 * refers to. Pieces keep the order of the file.
 */
#include "platform/display/SvgSymbol.h"

#include <algorithm>
#include <pugixml.hpp>
#include <set>
#include <sstream>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "platform/core/DebugOutput.h"
#include "platform/display/SvgValues.h"

namespace {

// The art names the part that a text plays; the program and librsvg know the faces by other names.
struct Role {
  std::string_view name;
  const char* font;    // registered in Fonts
  const char* family;  // installed
};
// A text that the program writes takes `font`; in the content of a drawing the name is replaced
// with `family`.
constexpr Role Roles[] = {
    {"Game Display", "CCZoinks_TAV", "Cherry Bomb"},
    {"Game Text", "Futura Std", "League Spartan"},
    {"Game Heavy", "Impact", "Roboto Condensed"},
};

// Elements that only others show.
constexpr std::string_view Definitions[] = {
    "defs",   "linearGradient", "radialGradient", "clipPath", "mask",  "pattern", "symbol",
    "marker", "filter",         "style",          "script",   "title", "desc",    "metadata",
};

// Attributes that count for the element itself and not for what is inside.
constexpr std::string_view OwnAttributes[] = {"transform", "opacity", "clip-path", "mask", "filter"};

template <class List>
bool contains(const List& list, std::string_view name) {
  return std::find(std::begin(list), std::end(list), name) != std::end(list);
}

// Without the namespace prefix: "svg:path" gives "path".
std::string_view localName(const pugi::xml_node& node) {
  const std::string_view name = node.name();
  return name.substr(name.find(':') + 1);  // npos + 1 is 0
}

bool isHidden(const pugi::xml_node& node) {
  return std::string_view(node.attribute("display").value()) == "none";
}
bool isPiece(const pugi::xml_node& node) {
  return node.attribute("data-name") || node.attribute("data-symbol");
}
// empty() asks whether the attribute is absent, not whether its value is blank, so data-frame=""
// is a frame too, which readFrame() then drops for want of a range.
bool isFrame(const pugi::xml_node& node) {
  return !node.attribute("data-frame").empty();
}

// find_node looks only below the node, so the node's own attributes don't count.
bool holdsPieces(const pugi::xml_node& node) {
  return !node.find_node([](const pugi::xml_node& inner) { return isPiece(inner) || isFrame(inner); })
              .empty();
}

// pugixml writes attributes with double quotes whichever the file had, and the searches in
// definitionsFor() rely on that. The raw format adds no spaces or line breaks.
std::string print(const pugi::xml_node& node) {
  std::ostringstream out;
  node.print(out, "", pugi::format_raw);
  return out.str();
}

std::string trimmed(std::string text) {
  // For nothing but spaces the first erase clears the text, and npos + 1 = 0 makes the second
  // harmless.
  text.erase(0, text.find_first_not_of(" \t\r\n"));
  text.erase(text.find_last_not_of(" \t\r\n") + 1);
  return text;
}

void replaceAll(std::string& text, std::string_view from, std::string_view to) {
  // The search goes on behind what was put in, so it ends even if `to` contains `from`.
  for (std::size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size()))
    text.replace(at, from.size(), to);
}

// With "url(#" and ')' the text "url(#a)" gives "a". A beginning without its end is passed over.
void forEachId(const std::string& text, std::string_view before, char after, const auto& found) {
  for (std::size_t at = text.find(before); at != std::string::npos; at = text.find(before, at + 1)) {
    const std::size_t begin = at + before.size(), end = text.find(after, begin);
    if (end != std::string::npos) found(text.substr(begin, end - begin));
  }
}

class Reader {
 public:
  explicit Reader(const pugi::xml_node& root) {
    // Has to come first, as drawings look up their definitions while the children are read.
    collectIds(root);
    _symbol.plays = root.attribute("data-play").as_bool();
    readChildren(_symbol, root, Place{{}, 1, 1, SvgPiece::EveryFrame, {attributesFor(root, true)}});
  }
  SvgPiece take() { return std::move(_symbol); }

 private:
  // Where the elements now being read stand: what the unnamed groups around them do to them.
  struct Place {
    // Named pieces take `transform` and `alpha` as values. Drawings of unnamed elements get the
    // same from the text in `around` and keep a plain matrix, so nothing is applied twice.
    Matrix transform;
    double alpha = 1;
    int firstFrame = 1;
    int lastFrame = SvgPiece::EveryFrame;
    std::vector<std::string> around;  // attributes of the groups, outermost first
  };

  void collectIds(const pugi::xml_node& node) {
    // emplace keeps the first element if an id occurs twice.
    if (const pugi::xml_attribute id = node.attribute("id")) _ids.emplace(id.value(), node);
    for (const pugi::xml_node& child : node.children()) collectIds(child);
  }

  // As text, to be written around a drawing taken out of the group.
  static std::string attributesFor(const pugi::xml_node& group, bool inheritedOnly) {
    std::string text;
    for (const pugi::xml_attribute& attribute : group.attributes()) {
      const std::string_view name = attribute.name();
      const bool structure = name.starts_with("data-") || name.starts_with("xmlns") || name == "display" ||
                             name == "id" || name == "viewBox" || name == "width" || name == "height" ||
                             name == "version";
      // With `inheritedOnly`, what stays is what SVG hands down to children, such as fill or font;
      // transform and opacity are carried by the piece itself.
      if (structure || (inheritedOnly && contains(OwnAttributes, name))) continue;
      text += std::string(" ") + attribute.name() + "=\"" + attribute.value() + "\"";
    }
    return text;
  }

  void readChildren(SvgPiece& clip, const pugi::xml_node& parent, const Place& place) {
    std::string drawn;  // neighbours without a name become one drawing
    // Called before each frame, named piece or dissolved group, so that what is drawn before it in
    // the file stays below it. Two paths, a named group and a path become a drawing, a clip and
    // another drawing.
    const auto finishDrawing = [&] {
      if (drawn.empty()) return;
      SvgPiece piece;
      piece.kind = SvgPiece::Kind::Drawing;
      piece.drawing = drawing(drawn, place.around);
      add(clip, std::move(piece), place);
      drawn.clear();
    };
    for (const pugi::xml_node& node : parent.children()) {
      if (node.type() != pugi::node_element || contains(Definitions, localName(node))) continue;
      // The order of the tests matters. A frame is read even if the file hides it, and a hidden
      // piece is kept as invisible so that the program can show it; only hidden elements without a
      // name are dropped.
      if (isFrame(node)) {
        finishDrawing();
        readFrame(clip, node, place);
      } else if (isPiece(node)) {
        finishDrawing();
        add(clip, namedPiece(node, place), place);
      } else if (isHidden(node)) {
        continue;
      } else if (holdsPieces(node)) {
        finishDrawing();
        readChildren(clip, node, inside(node, place));
      } else {
        drawn += print(node);
      }
    }
    finishDrawing();
  }

  static Place inside(const pugi::xml_node& group, Place place) {
    // The group's own step works before those around it: translate(10, 0) within scale(2) puts the
    // origin at (20, 0). Opacities multiply, so 0.5 within 0.5 is 0.25.
    place.transform = svgTransform(group.attribute("transform").value()).then(place.transform);
    place.alpha *= group.attribute("opacity").as_double(1);
    place.around.push_back(attributesFor(group, false));
    return place;
  }

  static void add(SvgPiece& clip, SvgPiece piece, const Place& place) {
    piece.firstFrame = place.firstFrame;
    piece.lastFrame = place.lastFrame;
    clip.pieces.push_back(std::move(piece));
  }

  void readFrame(SvgPiece& clip, const pugi::xml_node& node, Place place) {
    const std::vector<double> range = frameRange(node.attribute("data-frame").value());
    // A frame without a sound range is left out with all that it holds.
    if (range.empty()) return;
    place = inside(node, std::move(place));
    // A frame within a frame replaces the outer range and doesn't narrow it.
    place.firstFrame = static_cast<int>(range.front());
    place.lastFrame = static_cast<int>(range.back());
    // The clip grows to its last frame; with no frames it keeps the one that it starts with.
    clip.frameCount = std::max(clip.frameCount, place.lastFrame);
    if (const pugi::xml_attribute label = node.attribute("data-label"))
      clip.labels.emplace(label.value(), place.firstFrame);
    readChildren(clip, node, place);
  }

  static std::vector<double> frameRange(std::string text) {
    // Otherwise svgNumbers() would read "3-5" as 3 and -5. Now it is 3 and 5, a single "4" is both
    // first and last, and "5-3" is refused. The upper bound also keeps the numbers within an int.
    std::replace(text.begin(), text.end(), '-', ' ');
    std::vector<double> range = svgNumbers(text);
    const bool sound = !range.empty() && range.front() >= 1 && range.back() >= range.front() &&
                       range.back() < SvgPiece::EveryFrame;
    return sound ? range : std::vector<double>();
  }

  SvgPiece namedPiece(const pugi::xml_node& node, const Place& place) {
    SvgPiece piece;
    piece.name = node.attribute("data-name").value();
    piece.transform = svgTransform(node.attribute("transform").value()).then(place.transform);
    piece.alpha = place.alpha * node.attribute("opacity").as_double(1);
    piece.visible = !isHidden(node);
    piece.filters = svgFilters(node.attribute("data-filters").value());

    // Asked first, so a group that names a symbol is only a place for it, and its own children
    // aren't read.
    if (const pugi::xml_attribute symbol = node.attribute("data-symbol")) {
      piece.kind = SvgPiece::Kind::Symbol;
      piece.symbol = symbol.value();
    } else if (localName(node) == "text") {
      piece.kind = SvgPiece::Kind::Text;
      readText(piece, node);
    } else if (localName(node) == "g") {
      piece.plays = node.attribute("data-play").as_bool();
      // The clip has its own timeline and coordinates, so frames, transform and alpha start afresh
      // inside it; what the place outside does is already in `piece`.
      readChildren(piece, node, Place{{}, 1, 1, SvgPiece::EveryFrame, aroundPiece(node)});
      showGradientThroughText(piece);
    } else {
      piece.kind = SvgPiece::Kind::Drawing;
      piece.drawing = drawing(printPlain(node), inheritedBy(node));
    }
    return piece;
  }

  // The named group has its own place, so only what is inherited goes in; its clip path and mask cut what it
  // draws itself.
  static std::vector<std::string> aroundPiece(const pugi::xml_node& node) {
    std::vector<std::string> around = inheritedBy(node);
    std::string own = attributesFor(node, true);
    for (const char* cut : {"clip-path", "mask"})
      if (const pugi::xml_attribute attribute = node.attribute(cut))
        own += std::string(" ") + cut + "=\"" + attribute.value() + "\"";
    around.push_back(own);
    return around;
  }

  static std::vector<std::string> inheritedBy(const pugi::xml_node& node) {
    std::vector<std::string> around;
    // Goes from the inside out and inserts at the front, so the outermost group comes first. The
    // document node at the top has no attributes and gives an empty text, which drawing() skips.
    for (pugi::xml_node group = node.parent(); group; group = group.parent())
      around.insert(around.begin(), attributesFor(group, true));
    return around;
  }

  static std::string printPlain(const pugi::xml_node& node) {
    // Works on a copy, because `_ids` leads to the original, which may still be printed as a
    // definition. The three attributes are already in the piece: left in, the first two would work
    // twice, and a drawing hidden in the file would stay blank when shown.
    pugi::xml_document copy;
    pugi::xml_node element = copy.append_copy(node);
    for (const char* name : {"transform", "opacity", "display"}) element.remove_attribute(name);
    return print(element);
  }

  static void readText(SvgPiece& piece, const pugi::xml_node& node) {
    SvgPiece::TextBox& text = piece.text;
    const std::vector<double> box = svgNumbers(node.attribute("data-box").value());
    // Anything but four numbers leaves the box as it is by default.
    if (box.size() == 4) text.box = {box[0], box[1], box[2], box[3]};
    text.multiline = node.attribute("data-multiline").as_bool();
    text.sample = trimmed(node.text().get());

    text.format.font = node.attribute("font-family").as_string("_sans");
    // Only a font that plays one of the roles counts as embedded; other names are passed on
    // unchanged.
    text.embedded = false;
    for (const Role& role : Roles) {
      if (*text.format.font != role.name) continue;
      text.format.font = role.font;
      text.embedded = true;
    }
    text.format.size = node.attribute("font-size").as_double(12);
    text.format.color = svgColor(node.attribute("fill").value());
    const std::string_view align = node.attribute("data-align").value();
    text.format.align = align == "center"  ? TextAlign::Center
                        : align == "right" ? TextAlign::Right
                                           : TextAlign::Left;
    // The text's colour has no alpha of its own, so this goes into that of the whole piece.
    piece.alpha *= node.attribute("fill-opacity").as_double(1);
  }

  // A title: its gradient shows through the letters, so their outline has to come from the group around both.
  static void showGradientThroughText(SvgPiece& clip) {
    const auto piece = [&](std::string_view name) {
      return std::find_if(clip.pieces.begin(), clip.pieces.end(),
                          [&](const SvgPiece& p) { return p.name == name; });
    };
    const auto gradient = piece("inst_gradient"), text = piece("inst_text");
    if (gradient == clip.pieces.end() || text == clip.pieces.end() || text->kind != SvgPiece::Kind::Text)
      return;
    // The gradient may be hidden in the file; makeClip() masks it with the text. The text's
    // filters move to the clip, behind those it already has, so that they work on the masked
    // result.
    gradient->visible = true;
    std::move(text->filters.begin(), text->filters.end(), std::back_inserter(clip.filters));
    text->filters.clear();
  }

  // Elements with the groups around them and everything that they refer to.
  std::shared_ptr<SvgDrawing> drawing(const std::string& elements, const std::vector<std::string>& around) {
    std::string opened, closed;
    for (const std::string& attributes : around) {
      if (attributes.empty()) continue;
      opened += "<g" + attributes + ">";
      closed += "</g>";
    }
    std::string content = opened + elements + closed;
    const std::string definitions = definitionsFor(content);
    if (!definitions.empty()) content = "<defs>" + definitions + "</defs>" + content;
    // Comes last, so that the copied definitions get the installed families too.
    for (const Role& role : Roles) replaceAll(content, role.name, role.family);
    return std::make_shared<SvgDrawing>(std::move(content));
  }

  std::string definitionsFor(const std::string& content) {
    // Ids that the content brings along count as present and aren't defined a second time.
    std::set<std::string> present;
    forEachId(content, " id=\"", '"', [&](std::string id) { present.insert(std::move(id)); });
    std::string definitions;
    // Definitions can refer to others: a fill "url(#a)" brings in `a`, and if that has href="#b",
    // the next round brings in `b`. Since each id is inserted in `present` only once, circles end
    // too.
    std::vector<std::string> unread{content};
    while (!unread.empty()) {
      const std::string text = std::move(unread.back());
      unread.pop_back();
      const auto define = [&](const std::string& id) {
        const auto found = _ids.find(id);
        if (found == _ids.end() || !present.insert(id).second) return;
        unread.push_back(print(found->second));
        definitions += unread.back();
      };
      forEachId(text, "url(#", ')', define);
      forEachId(text, "href=\"#", '"', define);
    }
    return definitions;
  }

  // Handles into the document of readSvgSymbol(), which has to outlive the Reader.
  std::unordered_map<std::string, pugi::xml_node> _ids;
  SvgPiece _symbol;
};

}  // namespace

std::shared_ptr<const SvgPiece> readSvgSymbol(const std::string& path, SvgErrors errors) {
  pugi::xml_document document;
  const pugi::xml_parse_result result = document.load_file(path.c_str());
  const pugi::xml_node root = document.document_element();
  // A failed load can leave part of a tree behind, so the result is asked as well as the root.
  if (!result || localName(root) != "svg") {
    if (errors == SvgErrors::Reported) {
      debugOutput("Symbol file " + path + " can't be read: " + (result ? "no SVG" : result.description()));
    }
    return nullptr;
  }
  return std::make_shared<SvgPiece>(Reader(root).take());
}
