/*
 * Looks up font names in one constant table and answers with the family, weight and line metrics
 * to draw them with. Name and embedded flag are matched together. Questions about drawing fall
 * back to the device face "_sans" when nothing matches, but the glyph test does not, so an unknown
 * embedded font has no glyphs, even for an empty text.
 */
#include "platform/display/Fonts.h"

#include "platform/core/Platform.h"
#include "platform/display/TextShaper.h"

namespace {

struct Face {
  const char* name;
  bool embedded;
  const char* family;
  int weight;
  Fonts::LineMetrics line;
};

// The line metrics are ours, not the files': they hold an accented capital and a descender, and let a line of
// the authored size fit its authored box (1.3 times the size, gutters included).
constexpr Face Faces[] = {
    {"Futura Std", true, "League Spartan", 700, {0.87, 0.20}},
    {"CCZoinks_TAV", true, "Cherry Bomb", 400, {0.90, 0.17}},
    {"Impact", true, "Roboto Condensed", 700, {0.90, 0.20}},
    {"_sans", false, "Liberation Sans", 400, {0.905, 0.212}},
    {"Arial", false, "Liberation Sans", 700, {0.905, 0.212}},
    {"Verdana", false, "Liberation Sans", 400, {0.905, 0.212}},
    {"Futura", false, "League Spartan", 700, {0.87, 0.20}},
};

// Both parts must match exactly, case included: "Arial" asked for as an embedded font gives null,
// though a device "Arial" is in the table.
const Face* registered(std::string_view name, bool embedded) {
  for (const Face& face : Faces)
    if (face.embedded == embedded && face.name == name) return &face;
  return nullptr;
}

// The fallback is dereferenced without a check, so the table must keep its device row "_sans".
const Face& faceFor(std::string_view name, bool embedded) {
  if (const Face* face = registered(name, embedded)) return *face;
  return *registered("_sans", false);
}

class PackagedFonts : public Fonts {
 public:
  std::vector<Font> list() const override {
    std::vector<Font> fonts;
    for (const Face& face : Faces) fonts.push_back({face.name, face.embedded});
    return fonts;
  }
  bool hasGlyphs(std::string_view embeddedFont, std::string_view text) const override {
    const Face* face = registered(embeddedFont, true);
    return face && faceHasGlyphs({face->family, face->weight}, text);
  }
  std::string face(std::string_view name, bool embedded) const override {
    return faceFor(name, embedded).family;
  }
  int weight(std::string_view name, bool embedded) const override { return faceFor(name, embedded).weight; }
  LineMetrics lineMetrics(std::string_view name, bool embedded) const override {
    return faceFor(name, embedded).line;
  }
};

}  // namespace

std::shared_ptr<Fonts> makeFonts() {
  return std::make_shared<PackagedFonts>();
}

const Fonts& currentFonts() {
  // Made on the first call and kept from then on, even while other fonts are installed.
  static const std::shared_ptr<Fonts> own = makeFonts();
  const std::shared_ptr<Fonts>& installed = Platform::the().fonts;
  return installed ? *installed : *own;
}
