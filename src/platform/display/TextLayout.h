#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/core/Geometry.h"
#include "platform/display/Fonts.h"
#include "platform/display/TextFormat.h"
#include "platform/display/TextShaper.h"

// Places the letters of a shaped text in lines. Coordinates begin at the text's upper left corner: without
// gutter, scrolling or background, which are the field's.
class TextLayout {
 public:
  struct Run {  // letters of one format; begins where the one before ends
    int end = 0;
    TextFormat format;
    Fonts::LineMetrics metrics;
  };
  struct Line {
    int begin = 0;  // UTF-16 positions; a line break belongs to the line that it ends
    int end = 0;
    int firstLetter = 0;  // in placing order: see `Letter`
    int letterCount = 0;
    double x = 0;
    double top = 0;
    double width = 0;  // without the spaces at its end
    double ascent = 0;
    double height = 0;  // without leading
  };
  struct Letter {
    int shaped = 0;  // index into the shaped text
    int run = 0;
    double x = 0;
    double width = 0;  // letter spacing included
  };

  TextLayout() = default;
  // `runs`: at least one; the last one's end is the text's. `width`: room for the lines. Lines longer than it
  // are broken when `wrap` is set.
  TextLayout(const ShapedText& text, std::vector<Run> runs, double width, bool wrap);

  const std::vector<Line>& lines() const { return _lines; }
  const std::vector<Letter>& letters() const { return _letters; }
  const std::vector<Run>& runs() const { return _runs; }
  double width() const { return _width; }
  double height() const { return _height; }

  // None for line breaks, missing letters and positions outside the text.
  std::optional<Rect> letterBox(const ShapedText& text, int position) const;
  int lineOf(int position) const;
  // Left edge of a letter, or the end of the line it would continue: where a caret stands.
  Point caretAt(const ShapedText& text, int position) const;
  int positionAt(const ShapedText& text, Point point) const;

 private:
  double advance(const ShapedLetter& letter) const;
  const Run& runAt(int position) const { return _runs[static_cast<std::size_t>(runIndexAt(position))]; }
  int runIndexAt(int position) const;
  double lineRoom(int position, bool firstOfParagraph, double width) const;
  void addParagraph(const ShapedText& text, int first, int end, double width, bool wrap);
  void addLine(const ShapedText& text, int first, int end, bool firstOfParagraph, bool lastOfParagraph,
               double width);

  std::vector<Run> _runs;
  std::vector<Line> _lines;
  std::vector<Letter> _letters;
  double _width = 0;
  double _height = 0;
};
