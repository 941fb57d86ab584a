/*
 * Checks how text fields measure, wrap, scroll, format, read markup and take typed input, and
 * which letters the fonts hold. A helper builds each field with font, size and text in one step;
 * the tests then read sizes, positions and events back from it. Tests on the EvenText fixture swap
 * in fonts of one even letter width, so their expected numbers can be worked out by hand, while
 * the others use real fonts. That fixture changes the shared Platform and clears its fonts again
 * after each test.
 */
#include <gtest/gtest.h>

#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "platform/display/Fonts.h"
#include "platform/display/Input.h"
#include "platform/display/TextField.h"

namespace {

std::shared_ptr<TextField> field(const char* font, double size, std::string_view text, bool embedded = true) {
  auto field = make<TextField>();
  TextFormat format;
  format.font = font;
  format.size = size;
  field->setEmbedFonts(embedded);
  field->setDefaultTextFormat(format);
  field->setText(text);
  return field;
}

// Every letter 0.6 times its size wide.
struct EvenFonts : Fonts {
  std::vector<Font> list() const override { return {{"Even", true}}; }
  // Yes to everything, so that no letter of an even text counts as missing.
  bool hasGlyphs(std::string_view, std::string_view) const override { return true; }
  // One monospaced face for every name turns widths into plain arithmetic: ten letters at size 10
  // are 10 * 0.6 * 10 = 60 px.
  std::string face(std::string_view, bool) const override { return "Liberation Mono"; }
  int weight(std::string_view, bool) const override { return 400; }
};

struct EvenText : testing::Test {
  void SetUp() override { Platform::the().fonts = std::make_shared<EvenFonts>(); }
  // Platform::the() is shared by the whole test program, so the fonts must not outlive the test
  // that set them.
  void TearDown() override { Platform::the().fonts = nullptr; }
};

}  // namespace

TEST(Fonts, HoldTheLettersOfTheirLanguages) {
  const auto fonts = makeFonts();
  std::string latin = "Œœ’“”„…©";
  for (int c = 0xA0; c <= 0xFF; c++) {
    // Two bytes of UTF-8: the first carries the top bits, the second the low six. 0xE9 becomes
    // 0xC3 0xA9, which is é.
    latin += static_cast<char>(0xC0 | c >> 6);
    latin += static_cast<char>(0x80 | (c & 0x3F));
  }
  EXPECT_TRUE(fonts->hasGlyphs("Futura Std", latin));
  EXPECT_TRUE(fonts->hasGlyphs("CCZoinks_TAV", latin));
  EXPECT_TRUE(fonts->hasGlyphs(
      "Impact", "АБВГДЕЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯ абвгдежзийклмнопрстуфхцчшщъыьэюя 0123456789"));
  EXPECT_FALSE(fonts->hasGlyphs("Futura Std", "Golf Ж"));
  EXPECT_FALSE(fonts->hasGlyphs("Arial", "Golf"));  // never embedded
}

TEST(Fonts, DeviceTextMissesNoLetter) {
  for (const char* text : {"ĞÜŞİÖÇ ğüşıöç", "時間切れ、すべてのカード！", "시간이 끝나기 전에",
                           "在时间结束之前（１２３）", "Ёж‐щука"}) {
    const auto shown = field("Arial", 30, text, false);
    // None of these texts has a line break, which would have no box, so every position must give
    // one.
    for (int i = 0; i < shown->length(); i++) EXPECT_TRUE(shown->charBoundaries(i)) << text << " at " << i;
  }
}

TEST(Text, MissingLettersOfEmbeddedFontsTakeNoRoom) {
  const auto none = field("Futura Std", 30, "Жук");
  // No letter of the word is in the font, so the height drops to 0 as well as the width.
  EXPECT_EQ(none->textWidth(), 0);
  EXPECT_EQ(none->textHeight(), 0);

  const auto mixed = field("Futura Std", 30, "H時間H");
  // Missing letters still take up positions: the two H are 0 and 3, and the second begins where
  // the first ends.
  EXPECT_FALSE(mixed->charBoundaries(1));
  EXPECT_NEAR(mixed->charBoundaries(3)->x, mixed->charBoundaries(0)->right(), 0.01);
}

TEST_F(EvenText, MeasuresLeaveOutTheGutter) {
  const auto text = field("Even", 40, "123456789012");
  text->setBox(200, 60);
  // 12 letters * 0.6 * 40 = 288. The gutter of 2 px on each side counts only for scrolling: 288 +
  // 4 - 200 = 92.
  EXPECT_NEAR(text->textWidth(), 288, 0.1);
  EXPECT_NEAR(text->maxScrollH(), 92, 0.1);  // width + 4 - box
  TextFormat smaller;
  smaller.size = 27;
  text->setTextFormat(smaller);
  // 12 * 0.6 * 27 = 194.4. With the gutter that is 198.4, which fits into 200 and leaves nothing
  // to scroll.
  EXPECT_NEAR(text->textWidth(), 194.4, 0.1);
  EXPECT_EQ(text->maxScrollH(), 0);
}

TEST_F(EvenText, LettersHaveBoxesWithTheirSpacing) {
  // Positions count UTF-16 units: a 0, the clef 1 and 2, b 3, the space 4, c 5, the line break 6,
  // d 7; 8 is past the end.
  const auto text = field("Even", 10, "a\U0001D11Eb c\nd");  // the second takes two positions
  TextFormat spaced;
  spaced.letterSpacing = 4;
  spaced.size = 20;
  text->setTextFormat(spaced, 3, 4);
  EXPECT_NEAR(text->charBoundaries(0)->x, 2, 0.01);
  // Only b is formatted: 20 * 0.6 + 4 = 16. The spacing is part of its box, so the space after it
  // starts at the right edge without a gap.
  EXPECT_NEAR(text->charBoundaries(3)->width, 16, 0.01);
  EXPECT_NEAR(text->charBoundaries(4)->x, text->charBoundaries(3)->right(), 0.01);
  EXPECT_FALSE(text->charBoundaries(6));  // the line break
  // The one letter of size 20 sets the height of the whole first line, although a itself has size
  // 10.
  EXPECT_GT(text->charBoundaries(7)->y, text->charBoundaries(0)->y + 19);
  EXPECT_FALSE(text->charBoundaries(8));
}

TEST_F(EvenText, BoxFollowsTheTextAndKeepsItsAnchor) {
  struct Case {
    AutoSize autoSize;
    double x;
  };
  // The box shrinks from 100 px to 10 * 6 + 4 = 64. The 36 px go from the right, from both sides
  // (100 + 18) or from the left (100 + 36). Box and x are set before autoSize, as the old box
  // gives the anchor.
  for (const Case& c : {Case{AutoSize::Left, 100}, Case{AutoSize::Center, 118}, Case{AutoSize::Right, 136}}) {
    const auto text = field("Even", 10, "1234567890");
    text->setBox(100, 20);
    text->setX(100);
    text->setAutoSize(c.autoSize);
    EXPECT_NEAR(text->width(), 64, 0.1);
    EXPECT_NEAR(text->height(), text->textHeight() + 4, 0.01);
    EXPECT_NEAR(text->x(), c.x, 0.1);
  }
}

TEST_F(EvenText, WrapsBetweenWords) {
  const auto text = field("Even", 10, "one two three");
  text->setBox(46, 100);  // seven letters
  text->setWordWrap(true);
  EXPECT_EQ(text->numLines(), 2);
  // "one two" fills the 46 - 4 = 42 px exactly and must still fit; the space at the break adds no
  // width.
  EXPECT_NEAR(text->textWidth(), 42, 0.1);
  EXPECT_EQ(text->maxScrollH(), 0);

  // Fitting loops see a single word that is too wide.
  text->setText("Herausforderung");
  EXPECT_EQ(text->numLines(), 1);
  // 15 letters * 6 = 90 px, more than the 42 there are: the word is neither broken nor measured
  // short.
  EXPECT_NEAR(text->textWidth(), 90, 0.1);
}

TEST(Text, EastAsianLinesKeepTheirWordsWhole) {
  const struct {
    const char* text;
    int secondLine;  // the letter that begins it
  } cases[] = {{"あと4枚でクリア！", 5},        {"すばやく出してファイアモード", 7},
               {"最後の一手を取り消す", 6},     {"カードがなくなりました", 4},
               {"できたらお知らせします", 4},   {"ミスなしで続けて12枚", 5},
               {"在时间结束之前清除所有牌", 7},  // Chinese breaks anywhere
               {"하나하나 카드 12장", 8}};       // Korean at its spaces
  for (const auto& [words, secondLine] : cases) {
    const auto text = field("Arial", 10, words, false);
    text->setBox(78, 100);  // seven letters
    text->setWordWrap(true);
    // The letters on both sides of the break are compared. In the first case seven letters would
    // cut クリア in two, so ク at 5 already goes down.
    EXPECT_EQ(text->charBoundaries(secondLine - 1)->y, text->charBoundaries(0)->y) << words;
    EXPECT_GT(text->charBoundaries(secondLine)->y, text->charBoundaries(0)->y) << words;
  }
}

TEST_F(EvenText, ScrollsByLines) {
  const auto text = field("Even", 10, "1\n2\n3\n4\n5");
  int scrolls = 0;
  text->addEventListener("scroll", Listener([&scrolls] { scrolls++; }), {.strong = true});
  // Room for three of the five lines plus the gutter. Lines count from 1, so the last possible top
  // line is 5 - 3 + 1 = 3.
  text->setBox(50, 3 * text->textHeight() / 5 + 4);
  EXPECT_EQ(text->maxScrollV(), 3);
  text->setScrollV(9);
  EXPECT_EQ(text->scrollV(), 3);
  // Counted from the start, so resizing the box must stay silent and the jump to 9, held at 3,
  // tells of itself once.
  EXPECT_EQ(scrolls, 1);
}

TEST(Text, FormatsChangeOnlyWhatTheySet) {
  const auto text = field("Futura Std", 30, "red and blue");
  TextFormat red, marked;
  red.color = 0xFF0000;
  marked.url = "fixed";
  text->setTextFormat(red, 0, 3);
  // Without a range the format covers the whole text. Its colour is unset, so the red from before
  // must survive, and the default format must not pick up the url.
  text->setTextFormat(marked);
  EXPECT_EQ(text->textFormat(0).color, 0xFF0000u);
  EXPECT_EQ(text->textFormat(4).color, 0u);
  EXPECT_EQ(text->textFormat(0).size, 30);
  EXPECT_EQ(text->textFormat(4).url, "fixed");
  EXPECT_EQ(text->defaultTextFormat().url, "");
}

TEST(Text, ReadsSimpleMarkup) {
  const auto text = field("Futura Std", 30, "");
  text->setHtmlText(
      "A & B<br><font color='#D3142F' size='90'>red <b>bold</b></font> <a href='x'>5 < 6</a> &amp;<script>");
  // Bare & and < count as text, &amp; is decoded, and a tag that is not known leaves nothing
  // behind.
  EXPECT_EQ(text->text(), "A & B\nred bold 5 < 6 &");
  // Position 6 is the r of "red", 10 the b of "bold", 15 the 5 after the font tag has closed. The
  // size attribute of 90 has no effect.
  EXPECT_EQ(text->textFormat(6).color, 0xD3142Fu);
  EXPECT_EQ(text->textFormat(6).size, 30);
  EXPECT_EQ(text->textFormat(10).bold, true);
  EXPECT_EQ(text->textFormat(15).color, 0u);
}

TEST(Text, InputTakesLettersAndEditingKeys) {
  const auto text = field("Arial", 20, "", false);
  EXPECT_FALSE(text->typeText("a"));
  text->setInput(true);
  text->setRefusedCharacters("`;");
  int changes = 0;
  text->addEventListener("change", Listener([&changes] { changes++; }), {.strong = true});

  // True means that something was taken: the refused semicolon and the line break fall out, the
  // rest goes in as one change.
  EXPECT_TRUE(text->typeText("a;b\nc\U0001F600"));
  EXPECT_FALSE(text->typeText("`"));
  EXPECT_EQ(text->text(), "abc\U0001F600");
  text->typeKey(key::Backspace);  // both halves of the last letter
  text->typeKey(key::Home);
  text->typeKey(key::Right);
  text->typeKey(key::Delete);
  // Backspace leaves "abc", Home and Right put the caret behind a, and Delete takes the b after
  // it.
  EXPECT_EQ(text->text(), "ac");
  EXPECT_EQ(text->caret(), 1);
  EXPECT_FALSE(text->typeKey(key::Enter));
  EXPECT_FALSE(text->typeKey(key::Up));  // history of a console
  // The typed text, Backspace and Delete make one change each; refused letters, caret moves and
  // unused keys make none.
  EXPECT_EQ(changes, 3);
}

TEST(Text, InputEndsWithTheSoftKeyboard) {
  Display display(200, 100);
  const auto text = field("Arial", 20, "", false);
  text->setInput(true);
  display.root()->addChild(text);
  std::string typed;
  // Appends, so that a second event after typing would show as "GOLFGOLF".
  text->addEventListener("softKeyboardDismissed", Listener([&] { typed += text->text(); }));
  display.softKeyboardDismissed();  // nobody has asked for it
  // The press focuses the field, and typing on the display goes to the field in focus.
  display.pointerDown(5, 5);
  display.typeText("GOLF");
  display.softKeyboardDismissed();
  EXPECT_EQ(typed, "GOLF");
  EXPECT_EQ(display.focus(), nullptr);
}
