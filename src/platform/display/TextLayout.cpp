/*
 * Breaks shaped text into lines and places each letter in units of the text, with the first line's
 * top at 0. The constructor splits at line breaks, addParagraph() chooses where lines wrap, and
 * addLine() measures, aligns and orders one line. The queries turn positions into places and back;
 * they need the same shaped text that the layout was built from, because letters refer to it by
 * index.
 */
#include "platform/display/TextLayout.h"

#include <algorithm>
#include <utility>

namespace {

constexpr double Tolerance = 0.01;  // a text fits into the box that was measured for it

double alignmentFactor(const TextFormat& format) {
  switch (format.align.value_or(TextAlign::Left)) {
    case TextAlign::Center:
      return 0.5;
    case TextAlign::Right:
      return 1;
    default:
      return 0;
  }
}

double size(const TextFormat& format) {
  return format.size.value_or(12);
}

double leftEdge(const TextFormat& format, bool firstOfParagraph) {
  return format.leftMargin.value_or(0) + format.blockIndent.value_or(0) +
         (firstOfParagraph ? format.indent.value_or(0) : 0);
}

// Letters of right-to-left stretches, turned around: the standard's rule L2.
void orderAsSeen(const ShapedText& text, TextLayout::Letter* first, TextLayout::Letter* end) {
  const auto level = [&](const TextLayout::Letter& l) {
    return text.letters[static_cast<std::size_t>(l.shaped)].level;
  };
  // Turns around stretches from the highest level down to 1. Letters a b 1 2 with levels 1 1 2 2
  // become a b 2 1, then 1 2 b a, so the number still reads forwards.
  int highest = 0;
  for (auto* l = first; l != end; l++) highest = std::max(highest, level(*l));
  for (int at = highest; at > 0; at--) {
    for (auto* l = first; l != end;) {
      auto* stretch = std::find_if(l, end, [&](const auto& letter) { return level(letter) >= at; });
      l = std::find_if(stretch, end, [&](const auto& letter) { return level(letter) < at; });
      std::reverse(stretch, l);
    }
  }
}

}  // namespace

TextLayout::TextLayout(const ShapedText& text, std::vector<Run> runs, double width, bool wrap)
    : _runs(std::move(runs)) {
  _letters.reserve(text.letters.size());
  // A single word is never broken: who fits texts by trial sees that it is too wide.
  wrap = wrap && std::any_of(text.letters.begin(), text.letters.end(),
                             [](const ShapedLetter& l) { return l.mayBreakBefore || l.lineBreak; });
  const int count = static_cast<int>(text.letters.size());
  int first = 0;
  // The extra turn at the end closes the last paragraph. An empty text thus has one empty line,
  // and a text ending in a break has an empty last line.
  for (int i = 0; i <= count; i++) {
    if (i < count && !text.letters[static_cast<std::size_t>(i)].lineBreak) continue;
    addParagraph(text, first, i, width, wrap);
    first = i + 1;
  }

  for (const Line& line : _lines) _width = std::max(_width, line.width);
  const bool visible = std::any_of(text.letters.begin(), text.letters.end(),
                                   [](const ShapedLetter& l) { return !l.missing && !l.lineBreak; });
  // A text of nothing but line breaks or missing letters measures 0 high, although its lines have
  // heights.
  _height = visible ? _lines.back().top + _lines.back().height : 0;
}

// A position at or after the last end belongs to the last run, so the end of the text has a format
// too.
int TextLayout::runIndexAt(int position) const {
  int run = 0;
  while (run + 1 < static_cast<int>(_runs.size()) && position >= _runs[static_cast<std::size_t>(run)].end)
    run++;
  return run;
}

// Shaped advances are for size 1; letter spacing is added unscaled. An advance of 0.5 at size 12
// with spacing 1 gives 7.
double TextLayout::advance(const ShapedLetter& letter) const {
  if (letter.missing && letter.glyphCount == 0) return 0;
  const TextFormat& format = runAt(letter.begin).format;
  return letter.advance * size(format) + format.letterSpacing.value_or(0);
}

double TextLayout::lineRoom(int position, bool firstOfParagraph, double width) const {
  const TextFormat& format = runAt(position).format;
  return width - leftEdge(format, firstOfParagraph) - format.rightMargin.value_or(0);
}

void TextLayout::addParagraph(const ShapedText& text, int first, int end, double width, bool wrap) {
  const auto letter = [&](int i) -> const ShapedLetter& { return text.letters[static_cast<std::size_t>(i)]; };
  int lineStart = first, wordStart = first;
  double used = 0, wordWidth = 0;
  bool firstLine = true;
  // Without wrapping this loop does nothing, and the paragraph becomes a single line.
  for (int i = first; wrap && i < end; i++) {
    if (letter(i).mayBreakBefore) {
      wordStart = i;
      wordWidth = 0;
    }
    const double room = lineRoom(letter(lineStart).begin, firstLine, width);
    const double wide = advance(letter(i));
    // A word counts with its whole width even where it is broken: who fits texts must see that too.
    if (!letter(i).space) wordWidth += wide;
    _width = std::max(_width, wordWidth);
    // Spaces hang over the edge.
    if (i > lineStart && !letter(i).space && used + wide > room + Tolerance) {
      // Breaks before the current word, or within it if it fills the line from its start. With
      // room for 50 and letters 10 wide, "abc defg" overflows at "e" and breaks before "d".
      const int next = wordStart > lineStart ? wordStart : i;
      addLine(text, lineStart, next, firstLine, false, width);
      firstLine = false;
      lineStart = next;
      // Letters of the word that move down already count on the new line; here that is "d" with
      // 10.
      used = 0;
      for (int j = next; j < i; j++) used += advance(letter(j));
    }
    used += wide;
  }
  addLine(text, lineStart, end, firstLine, true, width);
}

void TextLayout::addLine(const ShapedText& text, int first, int end, bool firstOfParagraph,
                         bool lastOfParagraph, double width) {
  const int count = static_cast<int>(text.letters.size());
  const int textEnd = _runs.back().end;
  const auto positionOf = [&](int i) {
    return i < count ? text.letters[static_cast<std::size_t>(i)].begin : textEnd;
  };

  Line line;
  line.begin = positionOf(first);
  // A line owns the break that ends it: in "ab\ncd" the lines cover 0 to 3 and 3 to 5.
  line.end = lastOfParagraph && end < count ? positionOf(end) + 1 : positionOf(end);
  line.firstLetter = static_cast<int>(_letters.size());
  line.letterCount = end - first;

  double descent = 0, trailingSpace = 0;
  const auto grow = [&](const Run& run) {
    line.ascent = std::max(line.ascent, run.metrics.ascent * size(run.format));
    descent = std::max(descent, run.metrics.descent * size(run.format));
  };
  // An empty line has no letters to grow by, so it takes its height from the run at its position.
  if (first == end) grow(runAt(line.begin));
  for (int i = first; i < end; i++) {
    const ShapedLetter& shaped = text.letters[static_cast<std::size_t>(i)];
    const int run = runIndexAt(shaped.begin);
    grow(_runs[static_cast<std::size_t>(run)]);
    _letters.push_back({i, run, 0, advance(shaped)});
    line.width += _letters.back().width;
    trailingSpace = shaped.space ? trailingSpace + _letters.back().width : 0;
  }
  // Spaces at a wrap don't count, or centred and right-aligned lines would sit too far left. The
  // last line of a paragraph keeps its spaces.
  if (!lastOfParagraph) line.width -= trailingSpace;
  line.height = line.ascent + descent;

  const TextFormat& format = runAt(line.begin).format;
  const double free = lineRoom(line.begin, firstOfParagraph, width) - line.width;
  // With 40 units free, a centred line starts 20 after the left edge. A line that is too wide
  // starts at the edge rather than before it.
  line.x = leftEdge(format, firstOfParagraph) + std::max(0.0, free) * alignmentFactor(format);
  if (!_lines.empty()) line.top = _lines.back().top + _lines.back().height + format.leading.value_or(0);

  // Wrapping went by reading order; only now that the line is complete can its letters be put in
  // the order seen and given their x from left to right.
  Letter* letters = _letters.data() + line.firstLetter;
  orderAsSeen(text, letters, letters + line.letterCount);
  double x = line.x;
  for (int i = 0; i < line.letterCount; i++) {
    letters[i].x = x;
    x += letters[i].width;
  }
  _lines.push_back(line);
}

// The end of a line belongs to the next one, while positions past the text fall to the last line.
int TextLayout::lineOf(int position) const {
  const auto found =
      std::find_if(_lines.begin(), _lines.end(), [&](const Line& l) { return position < l.end; });
  return static_cast<int>(std::min<std::ptrdiff_t>(found - _lines.begin(), std::ssize(_lines) - 1));
}

std::optional<Rect> TextLayout::letterBox(const ShapedText& text, int position) const {
  if (_lines.empty() || position < 0) return std::nullopt;
  const Line& line = _lines[static_cast<std::size_t>(lineOf(position))];
  for (int i = line.firstLetter; i < line.firstLetter + line.letterCount; i++) {
    const Letter& letter = _letters[static_cast<std::size_t>(i)];
    const ShapedLetter& shaped = text.letters[static_cast<std::size_t>(letter.shaped)];
    if (position < shaped.begin || position >= shaped.end) continue;
    // Line breaks have no letter in the layout and reach the end of the loop instead, with the
    // same result.
    if (shaped.missing && shaped.glyphCount == 0) return std::nullopt;
    return Rect{letter.x, line.top, letter.width, line.height};
  }
  return std::nullopt;
}

Point TextLayout::caretAt(const ShapedText& text, int position) const {
  if (_lines.empty()) return {};
  const Line& line = _lines[static_cast<std::size_t>(lineOf(position))];
  double x = line.x;
  for (int i = line.firstLetter; i < line.firstLetter + line.letterCount; i++) {
    const Letter& letter = _letters[static_cast<std::size_t>(i)];
    // Stops at the first letter that begins at or after the position, so the caret stands behind
    // the one before, or at the line's start.
    if (text.letters[static_cast<std::size_t>(letter.shaped)].begin >= position) break;
    x = letter.x + letter.width;
  }
  return {x, line.top};
}

// Points above or below the text count for the first or last line. The left half of a letter gives
// the position before it, the right half the next one.
int TextLayout::positionAt(const ShapedText& text, Point point) const {
  if (_lines.empty()) return 0;
  std::size_t at = 0;
  while (at + 1 < _lines.size() && point.y >= _lines[at + 1].top) at++;
  const Line& line = _lines[at];
  for (int i = line.firstLetter; i < line.firstLetter + line.letterCount; i++) {
    const Letter& letter = _letters[static_cast<std::size_t>(i)];
    if (point.x < letter.x + letter.width / 2)
      return text.letters[static_cast<std::size_t>(letter.shaped)].begin;
  }
  // On all lines but the last, the end already belongs to the following line. In "ab\ncd" a point
  // to the right of "b" must give 2, not 3.
  const bool endsWithBreak = at + 1 < _lines.size();
  return endsWithBreak ? line.end - 1 : line.end;
}
