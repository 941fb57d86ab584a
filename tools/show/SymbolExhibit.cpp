/*
 * Opens an SVG symbol as a clip and shows the part of it that its viewBox names. Frame numbers
 * refer to one clip chosen from the tree, while a jump is passed on to the nested clips too.
 * Drawing changes the filters of the tree for a moment and then puts them back.
 */
#include "SymbolExhibit.h"

#include <charconv>
#include <pugixml.hpp>
#include <stdexcept>
#include <utility>

#include "framework/Util.h"
#include "platform/display/SvgValues.h"
#include "platform/display/SymbolLibrary.h"

namespace {

// Scales the filters of a tree for as long as it lives.
class ScaledFilters {
 public:
  ScaledFilters(DisplayObject& node, double scale) { visit(node, scale); }
  // Without this each drawing would scale the filters that the last one had already scaled. The
  // tree must outlive this object, since only plain pointers to its nodes are kept.
  ~ScaledFilters() {
    for (auto& [node, filters] : _authored) node->setFilters(std::move(filters));
  }
  ScaledFilters(const ScaledFilters&) = delete;
  ScaledFilters& operator=(const ScaledFilters&) = delete;

 private:
  void visit(DisplayObject& node, double scale) {
    if (!node.filters().empty()) {
      _authored.emplace_back(&node, node.filters());
      node.setFilters(Util::scaledFilters(node.filters(), scale));
    }
    if (const auto* container = dynamic_cast<DisplayContainer*>(&node))
      for (const auto& child : container->children()) visit(*child, scale);
  }

  std::vector<std::pair<DisplayObject*, Filters>> _authored;
};

class SymbolExhibit : public Exhibit {
 public:
  SymbolExhibit(std::string file, std::shared_ptr<Clip> clip, Rect area)
      : _file(std::move(file)), _clip(std::move(clip)), _area(area) {}

  Rect area() const override { return _area; }
  void draw(Bitmap& target, double pixelsPerUnit) override {
    drawScaled(target, *_clip, _area, pixelsPerUnit);
  }

  int frame() const override { return framed(*_clip).currentFrame(); }
  int frameCount() const override { return framed(*_clip).totalFrames(); }
  void showFrame(const std::string& numberOrLabel) override {
    int number = 0;
    // "12" reads as 12 and "2nd" as 2, since reading stops at the first character that is no
    // digit. "idle" fails and leaves 0, which show() takes as a sign to go by the label.
    const auto read =
        std::from_chars(numberOrLabel.data(), numberOrLabel.data() + numberOrLabel.size(), number);
    show(*_clip, numberOrLabel, read.ec == std::errc() ? number : 0);
  }
  void setPlaying(bool playing) override { playing ? framed(*_clip).play() : _clip->stopAll(); }
  std::vector<std::string> files() const override { return {_file}; }

 private:
  // The frames that one turns through are the symbol's own or, without any, those of its first piece with
  // some.
  static Clip& framed(Clip& clip) {
    // The search goes depth first and takes the first match. If no piece has several frames, the
    // clip itself is the answer, so the result is always valid.
    if (clip.totalFrames() > 1) return clip;
    for (const auto& child : clip.children())
      if (auto* inner = dynamic_cast<Clip*>(child.get()); inner && framed(*inner).totalFrames() > 1)
        return framed(*inner);
    return clip;
  }
  // Every clip that has the frame goes there, so that one look shows all second pictures.
  static void show(Clip& clip, const std::string& label, int number) {
    if (number == 0) {
      clip.gotoAndStop(label);
    } else if (number <= clip.totalFrames()) {
      clip.gotoAndStop(number);
    }
    // This is a copy, taken after the jump, so the loop doesn't depend on the clip's own list
    // while deeper clips change frames.
    const auto children = clip.children();
    for (const auto& child : children)
      if (auto* inner = dynamic_cast<Clip*>(child.get())) show(*inner, label, number);
  }

  std::string _file;
  std::shared_ptr<Clip> _clip;
  Rect _area;
};

}  // namespace

void drawScaled(Bitmap& target, DisplayObject& node, const Rect& area, double pixelsPerUnit) {
  const ScaledFilters filters(node, pixelsPerUnit);
  // The area's corner moves to the origin before scaling. With a corner at (-10, -20) and 2 pixels
  // a unit, the point (0, 0) lands on (20, 40).
  target.draw(node,
              Matrix::translation(-area.x, -area.y).then(Matrix::scaling(pixelsPerUnit, pixelsPerUnit)));
}

std::unique_ptr<Exhibit> openSymbol(const std::string& file) {
  // Null means that the file is of another kind; a file of this kind that can't be read throws.
  if (!file.ends_with(".svg")) return nullptr;
  const auto others = makeSymbolLibrary(ART_FOLDER "/symbols");
  auto clip = readSymbolFile(file, *others);
  if (!clip) throw std::runtime_error(file + " can't be read");

  pugi::xml_document document;
  document.load_file(file.c_str());
  const std::vector<double> box = svgNumbers(document.document_element().attribute("viewBox").value());
  // This has to come before the clip is moved into the exhibit, because its bounds serve when the
  // viewBox doesn't hold four numbers.
  const Rect area = box.size() == 4 ? Rect{box[0], box[1], box[2], box[3]} : clip->localBounds();
  return std::make_unique<SymbolExhibit>(file, std::move(clip), area);
}
