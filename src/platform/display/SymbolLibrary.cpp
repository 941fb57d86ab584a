/*
 * Builds clips from the SVG files of a folder. SymbolFolder lists the files once, reads each at
 * its first use or ahead of time in the background, and keeps the result in `_read`. Every
 * create() makes new nodes from that result, while the drawings in it are shared. Symbols within
 * symbols come back to create() through makeNode(), so a stack of the names being made guards
 * against endless nesting.
 */
#include "platform/display/SymbolLibrary.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <utility>

#include "platform/core/BackgroundWork.h"
#include "platform/core/DebugOutput.h"
#include "platform/display/SvgSymbol.h"
#include "platform/display/TextField.h"

namespace {

// Only the size of the box is used here; makeNode() puts its position into the transform.
std::shared_ptr<TextField> makeText(const SvgPiece::TextBox& text) {
  auto field = make<TextField>();
  field->setBox(text.box.width, text.box.height);
  field->setMultiline(text.multiline);
  field->setWordWrap(text.multiline);
  field->setEmbedFonts(text.embedded);
  field->setDefaultTextFormat(text.format);
  field->setText(text.sample);
  return field;
}

// makeNode() and makeClip() call each other for clips within clips.
std::shared_ptr<Clip> makeClip(const SvgPiece& piece, SymbolLibrary& others);

std::shared_ptr<DisplayObject> makeNode(const SvgPiece& piece, SymbolLibrary& others) {
  std::shared_ptr<DisplayObject> node;
  Matrix place = piece.transform;
  switch (piece.kind) {
    case SvgPiece::Kind::Clip:
      node = makeClip(piece, others);
      break;
    case SvgPiece::Kind::Drawing:
      node = make<SvgNode>(piece.drawing);
      break;
    case SvgPiece::Kind::Text:
      node = makeText(piece.text);
      // The box lies within the text's own coordinates, so its corner is transformed too: (10, 5)
      // under a scale of 2 lands at (20, 10).
      place = Matrix::translation(piece.text.box.x, piece.text.box.y).then(place);
      break;
    case SvgPiece::Kind::Symbol:
      // `create` must not return null, as the node is used right below.
      node = others.create(piece.symbol);
      break;
  }
  node->name = piece.name;
  node->visible = piece.visible;
  node->setTransform(place);
  node->setAlpha(piece.alpha);
  node->setFilters(piece.filters);
  return node;
}

std::shared_ptr<Clip> makeClip(const SvgPiece& piece, SymbolLibrary& others) {
  std::vector<Clip::Placed> placed;
  std::shared_ptr<DisplayObject> gradient, text;
  for (const SvgPiece& inner : piece.pieces) {
    // EveryFrame is cut to the clip's real length: in a clip of 12 frames it becomes 12.
    placed.push_back(
        {makeNode(inner, others), inner.firstFrame, std::min(inner.lastFrame, piece.frameCount)});
    if (inner.name == "inst_gradient") gradient = placed.back().child;
    if (inner.name == "inst_text" && inner.kind == SvgPiece::Kind::Text) text = placed.back().child;
  }
  if (gradient && text) gradient->setMask(text);
  auto clip = make<Clip>(std::move(placed), piece.frameCount, piece.labels);
  if (piece.plays) clip->play();
  return clip;
}

// The bounds are kept by the drawing, so measuring in the background spares the first use that
// work.
void measure(const SvgPiece& piece) {
  if (piece.drawing) piece.drawing->bounds();
  for (const SvgPiece& inner : piece.pieces) measure(inner);
}

class SymbolFolder : public SymbolLibrary, public std::enable_shared_from_this<SymbolFolder> {
 public:
  explicit SymbolFolder(const std::string& folder) {
    std::error_code error;
    for (std::filesystem::recursive_directory_iterator at(folder, error), end; !error && at != end;
         at.increment(error)) {
      if (at->path().extension() != ".svg") continue;
      const std::string path = at->path().string();
      std::string& known = _files[at->path().stem().string()];
      // The order of a directory isn't fixed. Of two files with the same name, the path that sorts
      // first wins: "a/star.svg" before "b/star.svg".
      if (known.empty() || path < known) known = path;
    }
    if (error) debugOutput("Symbols can't be read from " + folder + ": " + error.message());
  }

  std::shared_ptr<Clip> create(std::string_view symbol) override {
    const std::string name(symbol);
    auto clip = read(name);
    // Callers get an empty clip with the right name instead of null.
    if (!clip) clip = make<Clip>();
    clip->setSymbolName(name);
    return clip;
  }

  // Tells only that there is a file, not that it can be read.
  bool has(std::string_view symbol) const override { return _files.contains(std::string(symbol)); }

  std::vector<std::string> names() const override {
    std::vector<std::string> names;
    for (const auto& [name, path] : _files) names.push_back(name);
    return names;
  }

  void readAhead(BackgroundWork& work) override {
    if (!work.hasThreads()) return;
    for (const auto& [name, file] : _files) {
      // Filled by the job and picked up by the function after it, which touches `_read` without a
      // lock and so must run on the library's own thread.
      const auto read = std::make_shared<std::shared_ptr<const SvgPiece>>();
      const auto job = [read, file = file] {
        *read = readSvgSymbol(file, SvgErrors::Ignored);
        if (*read) measure(**read);
      };
      work.post(
          job,
          [read, library = weak_from_this(), name = name] {
            // The library may be gone by now, hence the weak pointer. A result that load() got in
            // the meantime is kept. A failure isn't stored, so load() tries again and reports it.
            if (const auto folder = library.lock(); folder && *read) folder->_read.try_emplace(name, *read);
          },
          "symbols");
    }
  }

  std::set<std::string> missing() const override { return _missing; }

 private:
  static constexpr std::size_t NoCircle = static_cast<std::size_t>(-1);

  std::shared_ptr<Clip> read(const std::string& name) {
    // If A holds B and B holds A, the inner A is found at 0, which becomes `_circle`. B at depth 1
    // and A at depth 0 are both thrown away, and A resets the mark. A symbol that merely holds A,
    // at a smaller depth, is kept with an empty clip in A's place.
    const auto inside = std::find(_making.begin(), _making.end(), name);
    if (inside != _making.end()) {
      _circle = std::min(_circle, static_cast<std::size_t>(inside - _making.begin()));
      if (_broken.insert(name).second) debugOutput("Symbol " + name + " contains itself");
      return nullptr;
    }
    if (_broken.contains(name)) return nullptr;
    const auto read = load(name);
    if (!read) return nullptr;

    const std::size_t depth = _making.size();
    _making.push_back(name);
    auto clip = makeClip(*read, *this);
    _making.pop_back();
    // NoCircle is the largest number, so without a circle no depth reaches it.
    if (depth >= _circle) clip = nullptr;
    if (depth == _circle) _circle = NoCircle;
    return clip;
  }

  std::shared_ptr<const SvgPiece> load(const std::string& name) {
    const auto file = _files.find(name);
    if (file == _files.end()) {
      _missing.insert(name);
      reportMissingArt("symbol " + name);
      return nullptr;
    }
    const auto [entry, isNew] = _read.try_emplace(name);
    // An unreadable file leaves a null entry, so it is read and reported here only once.
    if (isNew) entry->second = readSvgSymbol(file->second);
    return entry->second;
  }

  std::map<std::string, std::string> _files;
  std::map<std::string, std::shared_ptr<const SvgPiece>> _read;  // none: can't be read
  std::set<std::string> _missing, _broken;
  std::vector<std::string> _making;  // each one placed in the one before
  std::size_t _circle = NoCircle;    // the outermost of `_making` that contains itself
};

}  // namespace

// weak_from_this() in readAhead() needs an owner that is a shared_ptr. Files added to the folder
// later aren't noticed.
std::shared_ptr<SymbolLibrary> makeSymbolLibrary(std::string folder) {
  return std::make_shared<SymbolFolder>(folder);
}

// Reads the file anew at each call and doesn't enter it in the library; only the symbols inside
// come from `others`. Unlike create() it returns null on failure.
std::shared_ptr<Clip> readSymbolFile(const std::string& path, SymbolLibrary& others) {
  const auto read = readSvgSymbol(path);
  if (!read) return nullptr;
  auto clip = makeClip(*read, others);
  clip->setSymbolName(std::filesystem::path(path).stem().string());
  return clip;
}
