#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Which letters can be drawn. Faces are registered under the names that the game's art uses; an unknown
// device font draws with "_sans".
class Fonts {
 public:
  struct Font {
    std::string name;
    bool embedded = false;
  };
  // Room of a line above and below its base line, in parts of the font size.
  struct LineMetrics {
    double ascent = 0.905;
    double descent = 0.212;
  };
  virtual ~Fonts() = default;

  virtual std::vector<Font> list() const = 0;
  // Does an embedded font have a glyph for every character of the text?
  virtual bool hasGlyphs(std::string_view embeddedFont, std::string_view text) const = 0;
  // What the letters are really drawn with (a fontconfig family and weight).
  virtual std::string face(std::string_view name, bool embedded) const = 0;
  virtual int weight(std::string_view name, bool embedded) const = 0;
  virtual LineMetrics lineMetrics(std::string_view, bool /*embedded*/) const { return {}; }

  // Chinese, Japanese and Korean share letters but write them differently. A text with kana or Hangul tells
  // its language; all others take the forms of this one ("zh", "ja", "ko").
  std::string language = "zh";
};

// The game's fonts from the system's packages.
std::shared_ptr<Fonts> makeFonts();

// The installed fonts (Platform), or the game's own before anything is installed.
const Fonts& currentFonts();
