#pragma once

#include <cairo.h>

#include <string>
#include <string_view>
#include <vector>

// Turns a text into letters with their outlines and advances, all in parts of the font size: one shaping
// serves every size, which is what makes fitting a text by trial cheap. No hinting, and none of the machine's
// font preferences: the result is the same wherever the fonts are installed.

struct FaceStyle {
  std::string family;
  int weight = 400;
  bool italic = false;
  bool fallback = false;  // missing letters come from other fonts; without it they vanish
  bool operator==(const FaceStyle&) const = default;
};

struct FaceRange {
  int end = 0;  // UTF-16 position behind the range; it begins where the one before ends
  FaceStyle style;
  bool operator==(const FaceRange&) const = default;
};

class GlyphOutline {
 public:
  explicit GlyphOutline(const cairo_path_t& path, double scale);
  // Adds the outline to the context's path, with its origin at (x, y).
  void append(cairo_t* context, double x, double y, double size) const;

 private:
  struct Step {
    cairo_path_data_type_t type;
    double x[3], y[3];
  };
  std::vector<Step> _steps;
};

struct ShapedGlyph {
  const GlyphOutline* outline;
  double x, y;  // from the letter's own origin
};

// The smallest piece that is never taken apart: one letter with its accents.
struct ShapedLetter {
  int begin = 0;  // UTF-16 positions
  int end = 0;
  double advance = 0;
  int firstGlyph = 0;
  int glyphCount = 0;
  int level = 0;  // odd: part of a text that runs from right to left
  bool lineBreak = false;
  bool space = false;
  bool mayBreakBefore = false;
  bool missing = false;  // no font has it: takes no room
};

struct ShapedText {
  std::vector<ShapedLetter> letters;  // in reading order
  std::vector<ShapedGlyph> glyphs;
};

// `text` must be clean (cleanText). `language`: see Fonts::language.
ShapedText shapeText(std::string_view text, const std::vector<FaceRange>& faces, std::string_view language);

struct FaceName {
  std::string_view family;
  int weight;
};
// Line breaks count as present.
bool faceHasGlyphs(FaceName face, std::string_view text);
