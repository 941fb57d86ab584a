/*
 * Keeps a formatted text in a box and answers measuring, scrolling, typing and drawing from one
 * layout made on demand. Setters that affect the layout end in contentChanged(), which marks it
 * stale and refits an auto-sized box; laidOutText() then rebuilds it, shaping anew only if text or
 * faces differ. Typing replaces a range of the content, moves the caret and dispatches "change".
 * Drawing, presses and character boxes share textOrigin() to go between field and text
 * coordinates.
 */
#include "platform/display/TextField.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/display/Canvas.h"
#include "platform/display/Display.h"
#include "platform/display/Fonts.h"
#include "platform/display/Stamp.h"
#include "platform/display/TextContent.h"
#include "platform/display/TextLayout.h"
#include "platform/display/TextMarkup.h"
#include "platform/display/TextShaper.h"
#include "platform/display/TextUnits.h"
#include "platform/display/TextWatcher.h"

namespace {

constexpr double BoxTolerance = 0.01;
constexpr int CaretBlinkMs = 500;

// Sets every field of TextFormat. Formats built on it by with() therefore stay complete, which is
// why font and size are read below without asking whether they are set.
TextFormat plainFormat() {
  TextFormat format;
  format.font = "_sans";
  format.size = 12;
  format.color = 0;
  format.bold = format.italic = format.underline = false;
  format.align = TextAlign::Left;
  format.leftMargin = format.rightMargin = format.indent = format.blockIndent = 0;
  format.leading = format.letterSpacing = 0;
  format.url = "";
  return format;
}

// With embedded fonts the format's bold and italic have no say: the weight comes from the font
// alone. Otherwise bold means 700, and text that isn't bold takes the weight that the font name
// stands for.
FaceStyle faceStyle(const Fonts& fonts, const TextFormat& format, bool embedded) {
  const std::string& font = *format.font;
  if (embedded) return {fonts.face(font, true), fonts.weight(font, true), false, false};
  const int weight = format.bold.value_or(false) ? 700 : fonts.weight(font, false);
  return {fonts.face(font, false), weight, format.italic.value_or(false), true};
}

}  // namespace

struct TextField::State {
  TextContent content;
  TextFormat defaultFormat = plainFormat();

  double width = 100;
  double height = 100;
  bool multiline = false;
  bool wordWrap = false;
  AutoSize autoSize = AutoSize::None;

  bool embedFonts = false;
  std::optional<std::uint32_t> background;
  bool border = false;
  std::uint32_t borderColor = 0;

  int scrollV = 1;
  double scrollX = 0;  // of a single-line input field, following the caret
  bool input = false;
  // Characters that typeText() drops, as one UTF-8 string.
  std::string refused;
  int caret = 0;

  // Raised by contentChanged() and handed to the stamp, where it stands for the whole content and
  // box.
  int changes = 0;  // of text, formats or box

  // Whether the caret showed when the copy was made. The copy can't find out itself, as focus and
  // display belong to the field it was taken from.
  struct Still {
    bool showsCaret;
  };
  std::optional<Still> still;  // of copies that don't change any more

  // Kept from one question to the next. Shaping depends on text and faces only, so it outlives changes of
  // size.
  std::string shapedText;
  std::vector<FaceRange> shapedFaces;
  ShapedText shaped;
  TextLayout layout;
  // Must be cleared whenever something that laidOutText() reads changes: content, default format
  // of an empty text, width, wrapping or embedding.
  bool laidOut = false;

  double roomWidth() const { return width - 2 * Gutter; }
  double roomHeight() const { return height - 2 * Gutter; }

  // Returns the kept layout or builds it in two stages: faces and text give shaped glyphs, then
  // runs and room give lines. The reference is to a member that the next rebuild overwrites.
  const TextLayout& laidOutText() {
    if (laidOut) return layout;
    const Fonts& fonts = currentFonts();
    std::vector<FaceRange> faces;
    std::vector<TextLayout::Run> runs;
    for (const TextContent::Span& span : content.spans()) {
      faces.push_back({span.end, faceStyle(fonts, span.format, embedFonts)});
      runs.push_back({span.end, span.format, fonts.lineMetrics(*span.format.font, embedFonts)});
    }
    // An empty text has no spans, but the layout needs at least one run. This one ends at 0 and
    // gives the empty line, and so the caret, the height of the default format.
    if (runs.empty()) runs.push_back({0, defaultFormat, fonts.lineMetrics(*defaultFormat.font, embedFonts)});
    if (faces != shapedFaces || content.text() != shapedText) {
      shaped = shapeText(content.text(), faces, fonts.language);
      shapedFaces = std::move(faces);
      shapedText = content.text();
    }
    layout = TextLayout(shaped, std::move(runs), roomWidth(), wordWrap);
    laidOut = true;
    return layout;
  }

  // Walks back from the last line as long as everything from the line before down to the end still
  // fits. Ten lines of 14 in a box 60 high have room for 56, so four lines fit and the answer is
  // 7. A text that fits whole gives 1.
  int visibleLineLimit() {  // the largest first line that leaves no room at the bottom
    const auto& lines = laidOutText().lines();
    const double bottom = lines.back().top + lines.back().height;
    int first = static_cast<int>(lines.size()) - 1;
    while (first > 0 &&
           bottom - lines[static_cast<std::size_t>(first) - 1].top <= roomHeight() + BoxTolerance)
      first--;
    return first + 1;
  }

  // Where the text's upper left corner lies in the field.
  Point textOrigin() {
    const auto& lines = laidOutText().lines();
    // The stored line can lie beyond the end after the text got shorter, so it is limited before
    // it serves as an index.
    const int first = std::clamp(scrollV, 1, static_cast<int>(lines.size())) - 1;
    return {Gutter - scrollX, Gutter - lines[static_cast<std::size_t>(first)].top};
  }

  // Fields that scroll are windows on their text; a caption that does not fit its box still shows whole
  // lines.
  bool isWindow() const { return input || background || border || scrollV > 1; }
};

TextField::TextField() : _state(std::make_unique<State>()) {}
TextField::~TextField() = default;

// To be called after each change of text, formats or box. It limits the caret to the new length
// and, for auto-sized fields, measures at once, so that box and position are right on return.
void TextField::contentChanged() {
  State& s = *_state;
  ++s.changes;
  s.laidOut = false;
  s.caret = std::min(s.caret, s.content.length());
  if (s.autoSize == AutoSize::None) return;

  const double oldWidth = s.width;
  // With word wrap the width is given and only the height follows the text; without it both do.
  if (!s.wordWrap) s.width = s.laidOutText().width() + 2 * Gutter;
  s.height = s.laidOutText().height() + 2 * Gutter;
  s.laidOut = false;  // alignment follows the new box

  // Keeps the left edge, the centre or the right edge in place. A box shrinking from 100 to 60
  // moves by 0, 20 or 40.
  const double shift = s.autoSize == AutoSize::Left     ? 0
                       : s.autoSize == AutoSize::Center ? (oldWidth - s.width) / 2
                                                        : oldWidth - s.width;
  if (shift == 0) return;
  // The shift is in the field's own units, while x and y are the parent's, so scale and rotation
  // have to be applied first.
  const Point moved = transform().applyVector({shift, 0});
  setX(x() + moved.x);
  setY(y() + moved.y);
}

// Text

const std::string& TextField::text() const {
  return _state->content.text();
}
int TextField::length() const {
  return _state->content.length();
}

// The new text takes the default format throughout; formats set on the old letters are gone. The
// caret goes to the end, but the view returns to the left edge, which setCaret() would not do for
// a long text.
void TextField::setText(std::string_view text) {
  _state->content.clear();
  appendText(text);
  _state->scrollX = 0;
  _state->caret = length();
}

void TextField::appendText(std::string_view text) {
  _state->content.append(cleanText(text), _state->defaultFormat);
  contentChanged();
}

// Replaces the whole content. The caret stays where it was, unless the new text is shorter.
void TextField::setHtmlText(std::string_view markup) {
  _state->content = readMarkup(markup, _state->defaultFormat);
  contentChanged();
}

// Formats

const TextFormat& TextField::defaultTextFormat() const {
  return _state->defaultFormat;
}

void TextField::setDefaultTextFormat(const TextFormat& format) {
  _state->defaultFormat = _state->defaultFormat.with(format);
  // Letters already there keep their formats; only an empty text is laid out with the default one.
  if (_state->content.text().empty()) contentChanged();
}

// Changes only the fields that the format sets. A negative end means the end of the text.
void TextField::setTextFormat(const TextFormat& format, int begin, int end) {
  _state->content.applyFormat(format, begin, end < 0 ? length() : end);
  contentChanged();
}

TextFormat TextField::textFormat(int index) const {
  const TextFormat* format = _state->content.formatAt(index);
  return format ? *format : _state->defaultFormat;
}

// Box and layout

double TextField::boxWidth() const {
  return _state->width;
}
double TextField::boxHeight() const {
  return _state->height;
}

// Negative sizes become 0. In an auto-sized field contentChanged() replaces the height at once,
// and without word wrap the width too.
void TextField::setBox(double width, double height) {
  _state->width = std::max(0.0, width);
  _state->height = std::max(0.0, height);
  contentChanged();
}

// The width is given in the parent's units: at scale 2, 200 makes a box of 100. At scale 0 no box
// could give the wanted width, so the call does nothing.
void TextField::setWidth(double width) {
  if (scaleX() != 0) setBox(width / std::abs(scaleX()), boxHeight());
}
void TextField::setHeight(double height) {
  if (scaleY() != 0) setBox(boxWidth(), height / std::abs(scaleY()));
}

bool TextField::multiline() const {
  return _state->multiline;
}
// Matters to typing only: line breaks, Enter, Up and Down. The layout doesn't read it, so nothing
// is laid out anew.
void TextField::setMultiline(bool multiline) {
  _state->multiline = multiline;
}

bool TextField::wordWrap() const {
  return _state->wordWrap;
}
void TextField::setWordWrap(bool wrap) {
  _state->wordWrap = wrap;
  contentChanged();
}

AutoSize TextField::autoSize() const {
  return _state->autoSize;
}
void TextField::setAutoSize(AutoSize autoSize) {
  _state->autoSize = autoSize;
  contentChanged();
}

Rect TextField::contentBounds() const {
  return {0, 0, _state->width, _state->height};
}

// Look

bool TextField::embedFonts() const {
  return _state->embedFonts;
}
void TextField::setEmbedFonts(bool embed) {
  if (embed == _state->embedFonts) return;
  _state->embedFonts = embed;
  contentChanged();
}

std::optional<std::uint32_t> TextField::background() const {
  return _state->background;
}
// Colours and border leave the layout alone; addToStamp() reports them directly.
void TextField::setBackground(std::optional<std::uint32_t> color) {
  _state->background = color;
}
bool TextField::border() const {
  return _state->border;
}
void TextField::setBorder(bool on) {
  _state->border = on;
}
std::uint32_t TextField::borderColor() const {
  return _state->borderColor;
}
void TextField::setBorderColor(std::uint32_t color) {
  _state->borderColor = color;
}

// Measures

double TextField::textWidth() const {
  return _state->laidOutText().width();
}
double TextField::textHeight() const {
  return _state->laidOutText().height();
}
int TextField::numLines() const {
  return static_cast<int>(_state->laidOutText().lines().size());
}

// How far text and both gutters reach beyond the box: a text of 150 in a box of 100 gives 54.
double TextField::maxScrollH() const {
  return _state->wordWrap ? 0 : std::max(0.0, textWidth() + 2 * Gutter - _state->width);
}

std::optional<Rect> TextField::charBoundaries(int index) const {
  std::optional<Rect> box = _state->laidOutText().letterBox(_state->shaped, index);
  if (!box) return std::nullopt;
  // The layout knows nothing of gutter and scrolling. Adding the origin makes the box follow both,
  // so it may lie outside the field for a line scrolled away.
  const Point origin = _state->textOrigin();
  box->x += origin.x;
  box->y += origin.y;
  return box;
}

int TextField::maxScrollV() const {
  return _state->visibleLineLimit();
}
int TextField::scrollV() const {
  // The stored line is not corrected when the text shrinks, so it is limited at each reading.
  return std::min(_state->scrollV, maxScrollV());
}

void TextField::setScrollV(int line) {
  line = std::clamp(line, 1, maxScrollV());
  // No event when the limited line is the one already set, such as on scrolling further at the
  // end.
  if (line == _state->scrollV) return;
  _state->scrollV = line;
  dispatch("scroll");
}

// Input

void TextField::setInput(bool input) {
  _state->input = input;
  if (input)
    addEventListener("mouseDown", bind(&TextField::onPress));
  else
    removeEventListener("mouseDown", bind(&TextField::onPress));
}
bool TextField::input() const {
  return _state->input;
}
void TextField::setRefusedCharacters(std::string_view characters) {
  _state->refused = characters;
}

int TextField::caret() const {
  return _state->caret;
}

// Places the caret within the text and, without word wrap, scrolls sideways just far enough to
// show it.
void TextField::setCaret(int position) {
  State& s = *_state;
  s.caret = std::clamp(position, 0, length());
  if (s.wordWrap) return;
  const double x = s.laidOutText().caretAt(s.shaped, s.caret).x;
  // With 96 units of room and the caret at 150, a scroll of 0 becomes 54 and one of 200 becomes
  // 150; anything between stays. The next line then keeps the view from passing the ends of the
  // text.
  s.scrollX = std::clamp(s.scrollX, x - s.roomWidth(), x);
  s.scrollX = std::clamp(s.scrollX, 0.0, maxScrollH());
}

void TextField::onPress(PointerEvent& event) {
  // The reverse of charBoundaries(): taking the origin away turns field coordinates into those of
  // the layout.
  const Point origin = _state->textOrigin();
  setCaret(
      _state->laidOutText().positionAt(_state->shaped, {event.localX - origin.x, event.localY - origin.y}));
}

// All typing and deleting ends here; deleting is an empty text over a range. New letters look like
// the one before them, at the start like the first one, and in an empty text like the default.
void TextField::insertTyped(int begin, int end, std::string_view text) {
  const TextFormat format = textFormat(std::max(0, begin - 1));
  _state->content.replace(begin, end, text, format);
  // The order counts: the caret is placed by the new layout, and listeners to "change" find text,
  // box and caret finished.
  contentChanged();
  setCaret(begin + utf16Length(text));
  dispatch("change");
}

// Inserts what is left after dropping refused characters and, in single-line fields, line breaks.
// With "0" refused, "a0" inserts "a". If nothing is left, the text counts as not taken and no
// "change" follows.
bool TextField::typeText(std::string_view text) {
  if (!_state->input) return false;
  const std::vector<CodePoint> refused = codePoints(_state->refused);
  const std::string clean = cleanText(text);
  std::string taken;
  for (const CodePoint& point : codePoints(clean)) {
    const bool isRefused = std::any_of(refused.begin(), refused.end(),
                                       [&](const CodePoint& other) { return other.value == point.value; });
    if (!isRefused && (point.value != '\n' || _state->multiline)) appendUtf8(taken, point.value);
  }
  if (taken.empty()) return false;
  insertTyped(caret(), caret(), taken);
  return true;
}

bool TextField::typeKey(int keyCode) {
  if (!_state->input) return false;
  // A letter beyond U+FFFF takes two positions.
  const std::size_t at = byteOfUnit(text(), caret());
  // Lengths in UTF-16 units of the letters on either side of the caret. They stay 0 at the ends of
  // the text, where Left and Right then move nothing and Backspace and Delete are taken without a
  // "change".
  int before = 0, after = 0;
  for (const CodePoint& point : codePoints(text())) {
    if (point.byte < at) before = point.units();
    if (point.byte == at) after = point.units();
  }
  switch (keyCode) {
    case key::Backspace:
      if (before > 0) insertTyped(caret() - before, caret(), "");
      return true;
    case key::Delete:
      if (after > 0) insertTyped(caret(), caret() + after, "");
      return true;
    case key::Left:
      setCaret(caret() - before);
      return true;
    case key::Right:
      setCaret(caret() + after);
      return true;
    // Home and End go to the ends of the whole text, not of the line.
    case key::Home:
      setCaret(0);
      return true;
    case key::End:
      setCaret(length());
      return true;
    case key::Up:
    case key::Down:
      if (!_state->multiline) return false;
      moveCaretByLines(keyCode == key::Up ? -1 : 1);
      return true;
    case key::Enter:
      // Goes through typeText(), so a refused line break stays refused.
      return _state->multiline && typeText("\n");
    default:
      return false;
  }
}

// Looks up the caret's x on the target line, whose top serves as the y of the point. Beyond the
// first or last line the caret stays on that line. The x is taken afresh each time, so passing a
// short line loses the old column.
void TextField::moveCaretByLines(int lines) {
  const TextLayout& layout = _state->laidOutText();
  const int target = std::clamp(layout.lineOf(caret()) + lines, 0, numLines() - 1);
  const double x = layout.caretAt(_state->shaped, caret()).x;
  setCaret(layout.positionAt(_state->shaped, {x, layout.lines()[static_cast<std::size_t>(target)].top}));
}

// Drawing

namespace {
std::function<void(const TextField&)> drawnTextWatcher;
}

// One watcher serves all fields: a new one replaces the last, an empty one ends the watching.
void watchDrawnTexts(std::function<void(const TextField&)> watcher) {
  drawnTextWatcher = std::move(watcher);
}

std::shared_ptr<DisplayObject> TextField::stillContent() const {
  if (drawnTextWatcher) drawnTextWatcher(*this);  // here: the copy is drawn on another thread
  // Laid out before copying, so that the copy takes the finished layout along and needn't shape
  // text on the drawing thread.
  _state->laidOutText();
  auto copy = std::make_shared<TextField>();
  *copy->_state = *_state;
  // Asked of this field, not of the copy, which has no display. Being set, it also keeps
  // drawContent() from telling the watcher a second time.
  copy->_state->still = State::Still{showsCaret()};
  return copy;
}

void TextField::drawContent(Canvas& canvas) {
  if (drawnTextWatcher && !_state->still) drawnTextWatcher(*this);
  cairo_t* context = canvas.context();
  cairo_save(context);
  const State& s = *_state;
  cairo_rectangle(context, 0, 0, s.width, s.height);
  if (s.background) {
    canvas.setColor(*s.background);
    // The rectangle is kept as the path for border and clip. The border is stroked before
    // clipping, or the outer half of its line would be cut off.
    cairo_fill_preserve(context);
  }
  if (s.border) {
    // The field gives back all 32 bits of the border colour; drawing uses the lower 24.
    canvas.setColor(s.borderColor & 0xFFFFFF);
    cairo_set_line_width(context, 1);
    cairo_stroke_preserve(context);
  }
  if (s.isWindow()) cairo_clip(context);
  // Without a clip the rectangle is still the current path and would be filled along with the
  // first letters.
  cairo_new_path(context);
  const Point origin = _state->textOrigin();
  cairo_translate(context, origin.x, origin.y);
  drawLetters(canvas);
  drawCaret(canvas);
  cairo_restore(context);
}

// Expects the canvas to be moved to the text origin already. Letters of one colour are gathered in
// one path and filled together; a change of colour, or the end of a line, fills what has been
// gathered.
void TextField::drawLetters(Canvas& canvas) const {
  cairo_t* context = canvas.context();
  const TextLayout& layout = _state->laidOutText();
  const ShapedText& shaped = _state->shaped;
  // Lower edge of the box in text coordinates: height 60 and origin -12 give 72. Lines starting
  // there or below are skipped; one that starts above is drawn whole, and only a clip cuts it.
  const double bottom = _state->height - _state->textOrigin().y;
  const auto fill = [&](const TextFormat& format) {
    canvas.setColor(format.color.value_or(0));
    cairo_fill(context);
  };

  for (std::size_t l = static_cast<std::size_t>(scrollV()) - 1; l < layout.lines().size(); l++) {
    const TextLayout::Line& line = layout.lines()[l];
    if (line.top >= bottom) break;
    const double baseLine = line.top + line.ascent;
    const TextFormat* format = nullptr;
    for (int i = line.firstLetter; i < line.firstLetter + line.letterCount; i++) {
      const TextLayout::Letter& letter = layout.letters()[static_cast<std::size_t>(i)];
      const TextFormat& own = layout.runs()[static_cast<std::size_t>(letter.run)].format;
      if (format && format->color != own.color) fill(*format);
      format = &own;

      const ShapedLetter& drawn = shaped.letters[static_cast<std::size_t>(letter.shaped)];
      const double size = *own.size;
      for (int g = drawn.firstGlyph; g < drawn.firstGlyph + drawn.glyphCount; g++) {
        const ShapedGlyph& glyph = shaped.glyphs[static_cast<std::size_t>(g)];
        // Glyph positions are for size 1 and are scaled here; the letter's x already comes from
        // the layout.
        glyph.outline->append(context, letter.x + glyph.x * size, baseLine + glyph.y * size, size);
      }
      // Part of the same path, so it takes the letters' colour. At size 20 it lies 2 below the
      // base line and is 1.2 thick.
      if (own.underline.value_or(false))
        cairo_rectangle(context, letter.x, baseLine + 0.1 * size, letter.width, 0.06 * size);
    }
    if (format) fill(*format);
  }
}

bool TextField::showsCaret() const {
  if (_state->still) return _state->still->showsCaret;
  const Display* shownBy = display();
  if (!_state->input || !shownBy || shownBy->focus() != this) return false;
  const auto& clock = Platform::the().clock;
  // Shown in even half seconds of the run time: at 400 ms yes, at 700 ms no. Without a clock it
  // doesn't blink.
  return !clock || clock->runTimeMs() / CaretBlinkMs % 2 == 0;
}

// Has to cover whatever drawContent() reads, so a new visible property belongs here too.
void TextField::addToStamp(Stamp& stamp) const {
  const State& s = *_state;
  stamp.add(s.changes, s.scrollV, s.scrollX, s.background, s.border, s.borderColor);
  // A hidden caret counts as -1: blinking changes the stamp, while moving a caret that isn't shown
  // does not.
  stamp.add(showsCaret() ? s.caret : -1);
}

void TextField::drawCaret(Canvas& canvas) const {
  if (!showsCaret()) return;

  const TextLayout& layout = _state->laidOutText();
  const TextLayout::Line& line = layout.lines()[static_cast<std::size_t>(layout.lineOf(caret()))];
  const Point place = layout.caretAt(_state->shaped, caret());
  // Colour of the letter after the caret, or of the default format at the end of the text.
  canvas.setColor(textFormat(caret()).color.value_or(0));
  cairo_rectangle(canvas.context(), place.x, place.y, std::max(1.0, line.height / 20), line.height);
  cairo_fill(canvas.context());
}
