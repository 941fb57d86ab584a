/*
 * Checks the framework's helpers against worked values: screen layout, random numbers, time and
 * angle formatting, log output, bitmap scaling and the fitting of texts into fields. The first
 * tests are plain calls with known results. Those with text install the platform's fonts first,
 * since sizes and missing letters depend on them. The fitting tests share a fixture that builds
 * fields with an authored size, which `Util::setText` may shrink and later restore.
 */
#include "framework/Util.h"

#include <gtest/gtest.h>

#include "framework/AppBase.h"
#include "framework/SeededRand.h"
#include "framework/ui/SimplePushbutton.h"
#include "platform/core/Platform.h"
#include "platform/core/Random.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/display/Bitmap.h"
#include "platform/display/DisplayContainer.h"
#include "platform/display/Fonts.h"
#include "platform/display/TextField.h"

namespace {

TEST(AppBase, ShowsTheFullHeightAndCentresTheRest) {
  struct Case {
    int width, height, visibleWidth, offset;
  };
  // The height always counts as 768 units. For 1920x1080 the width is 1920 * 768 / 1080 = 1365.3,
  // cut to 1365, and the offset is (1024 - 1365) / 2 = -170.5, cut towards zero to -170. A screen
  // narrower than 4:3 gets a positive offset, as 1280x1024 does with 32.
  for (const Case& c :
       {Case{2048, 1536, 1024, 0}, Case{1920, 1080, 1365, -170}, Case{1136, 640, 1363, -169},
        Case{1280, 800, 1228, -102}, Case{1280, 1024, 960, 32}, Case{2400, 1080, 1706, -341}}) {
    AppBase::setDisplaySize(c.width, c.height);
    EXPECT_EQ(AppBase::VisibleWidth, c.visibleWidth);
    EXPECT_EQ(AppBase::VisibleOffset, c.offset);
  }
}

TEST(SeededRand, IsTheKnownGenerator) {
  SeededRand known(5489);
  EXPECT_EQ(known.rand(), 3499211612u);
  for (int i = 0; i < 9998; ++i) known.rand();
  // With the first call and the 9998 in the loop this is output number 10000, the check value that
  // the C++ standard gives for `std::mt19937` with its default seed of 5489.
  EXPECT_EQ(known.rand(), 4123659995u);

  SeededRand random(1234567), reference(1234567);
  std::vector<int> cards{1, 2};
  random.arrayShuffle(cards);
  EXPECT_EQ(cards, (std::vector<int>{2, 1}));
  reference.rand();
  reference.rand();
  // Shuffling two cards must use up exactly two outputs, or everything drawn later from the same
  // seed would change.
  EXPECT_EQ(random.rand(), reference.rand()) << "one output for each element";
}

TEST(Util, CountsDownInWords) {
  // Hours appear only when there are some, and 90061 s still counts as 25 hours. 183845 s is 2 *
  // 86400 + 11045, and the rest reads 3:04:05. A negative time gives a bare "0".
  const std::pair<double, const char*> cases[] = {{-1, "0"},
                                                  {0, "00:00"},
                                                  {59, "00:59"},
                                                  {3661, "1:01:01"},
                                                  {86399, "23:59:59"},
                                                  {90061, "25:01:01"},
                                                  {183845, "2 Days 3:04:05"},
                                                  {432000, "5 Days 00:00"},
                                                  {446461, "5 Days 4:01:01"}};
  for (const auto& [seconds, text] : cases) EXPECT_EQ(Util::formatTimeRemaining(seconds), text);
  EXPECT_EQ(Util::formatTimeRemaining(446461, "dni", "dney"), "5 dney 4:01:01");
}

TEST(Util, KeepsAnglesInRange) {
  // Takes off a whole turn, and 180 itself stays positive.
  EXPECT_EQ(Util::normalizeAngle(540), 180);
  EXPECT_EQ(Util::normalizeAngle(180), 180);
  EXPECT_EQ(Util::normalizeAngle(-190), 170);
  EXPECT_EQ(Util::positizeAngle(-90), 270);
  // Only negative angles are moved; more than a full turn is left alone.
  EXPECT_EQ(Util::positizeAngle(725), 725);
  EXPECT_EQ(Util::getAngleFromTwoPoints(0, 0, 0, 1), 90);
  // Half of 0xFF is 127.5, which is cut to 0x7F.
  EXPECT_EQ(Util::interpolateColor(0xFF000000, 0xFFFFFFFF, 0.5), 0xFF7F7F7F);
}

TEST(Util, WritesDataForTheLog) {
  const auto data = parseJson(R"({"stars": 3, "items": {"b": [1, "x"], "a": null}, "name": "Ann"})");
  // Keys come out sorted at each level. Strings have quotes inside a list but none as an object's
  // value.
  EXPECT_EQ(Util::dumpObject(valueFromJson(*data)), R"({items:{a:null, b:[1,"x"]}, name:Ann, stars:3})");
  EXPECT_EQ(Util::dumpObject({}), "null");
}

TEST(Util, TheStackBeginsWithTheCaller) {
  std::vector<std::vector<std::string>> traces;
  for (const int most : {0, 2}) traces.push_back(Util::getStackTrace(most));  // from one line
  // 0 sets no limit, so the full trace must be longer than the two entries it is compared with.
  ASSERT_GT(traces[0].size(), 2u);
  EXPECT_EQ(traces[1], std::vector(traces[0].begin(), traces[0].begin() + 2));
}

TEST(Util, ScalesAPictureOntoAClearOneOrOverAnother) {
  const Bitmap red(3, 2, true, 0xFFFF0000);
  const auto twice = Util::scaleBitmapData(red, 1.5);
  // 3 * 1.5 = 4.5 is rounded up to 5.
  EXPECT_EQ(twice->width(), 5);
  EXPECT_EQ(twice->height(), 3);
  EXPECT_EQ(twice->pixel(1, 1), 0xFFFF0000);
  const auto blue = std::make_shared<Bitmap>(8, 8, false, 0xFF0000FF);
  // A given target is drawn on and returned. Red covers its top left 3x2 pixels and the rest stays
  // blue.
  EXPECT_EQ(Util::scaleBitmapData(red, 1, blue), blue);
  EXPECT_EQ(blue->pixel(1, 1), 0xFFFF0000);
  EXPECT_EQ(blue->pixel(5, 5), 0xFF0000FF);
}

TEST(SimplePushbutton, TakesANewLabelAtItsSize) {
  Platform::the().fonts = makeFonts();
  const auto button = make<SimplePushbutton>(0, 0, "A long label", "button");
  const double width = button->width();
  button->setLabel("On");
  // The shorter label doesn't shrink the button.
  EXPECT_EQ(button->width(), width);
  const auto look = std::dynamic_pointer_cast<DisplayContainer>(button->childAt(0));
  ASSERT_TRUE(look);
  EXPECT_EQ(std::dynamic_pointer_cast<TextField>(look->childAt(1))->text(), "On");
}

struct FittingTexts : testing::Test {
  FittingTexts() {
    Platform::the().fonts = makeFonts();
    Util::initValidSystemFonts();
  }
  std::shared_ptr<TextField> field(double width, double height, double size, bool multiline = false) {
    const auto field = make<TextField>();
    field->setDefaultTextFormat({.font = "Futura Std", .size = size});
    field->setBox(width, height);
    field->setMultiline(multiline);
    field->setWordWrap(multiline);
    return field;
  }
};

TEST_F(FittingTexts, ShrinkAndComeBackToTheAuthoredSize) {
  const auto line = field(200, 60, 40);
  Util::setText(line, "A title far too long for its small field");
  EXPECT_LT(*line->textFormat().size, 40);
  EXPECT_LE(line->textWidth(), 200);
  Util::setText(line, "OK");
  // Back to 40 and not to the shrunken size, so the authored size is remembered across calls.
  EXPECT_EQ(*line->textFormat().size, 40);

  const auto small = field(40, 20, 9);
  Util::setText(small, "Never smaller than it was authored");
  EXPECT_EQ(*small->textFormat().size, 9);
}

TEST_F(FittingTexts, WrappedOnesFitTheirBoxDownToASmallestSize) {
  const auto box = field(220, 100, 30, true);
  Util::setText(box, "Play any card one step above or below the card on the pile.");
  EXPECT_LE(box->textHeight(), 94);
  Util::setText(box, "A Herausforderungsplatz");  // it would fit if it were broken
  EXPECT_LT(*box->textFormat().size, 30);
  // Characters 2 and 22 are the long word's first and last. The same y means that the word stands
  // unbroken on one line.
  EXPECT_EQ(box->charBoundaries(2)->y, box->charBoundaries(22)->y);
  Util::setText(box, std::string(3000, 'm'));
  // This text can't fit at any readable size, so shrinking stops at 12. The field authored at 9
  // above isn't raised to that.
  EXPECT_EQ(*box->textFormat().size, 12);
}

TEST_F(FittingTexts, MissingLettersTakeTheDeviceFont) {
  const auto line = field(400, 60, 30);
  Util::setText(line, "Größe\nÉté");
  EXPECT_TRUE(line->embedFonts());
  Util::setText(line, "ゴルフ");
  EXPECT_FALSE(line->embedFonts());
  // Three letters at size 30 wider than 60 show that the device font really has them.
  EXPECT_GT(line->textWidth(), 60);
}

TEST_F(FittingTexts, TurnedDeviceFontsStayTexts) {
  const auto holder = make<DisplayContainer>();
  holder->setRotation(10);
  const auto text = field(200, 60, 30);
  holder->addChild(text);
  Util::setText(text, "ゴルフ");
  EXPECT_EQ(text->text(), "ゴルフ");
  // The field is still the holder's only child, so nothing was put beside it.
  EXPECT_EQ(holder->numChildren(), 1);
}

}  // namespace
