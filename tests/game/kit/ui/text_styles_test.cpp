#include "UiTest.h"

namespace {

using TextStylesTest = UiTest;

TEST_F(TextStylesTest, SuitTheSize) {
  // Filters of the samples differ by their outline: its blur tells which sample was taken.
  const auto outline = [](int type, double size) {
    const Filters filters = TextStyles::getTextFilters(type, size);
    return filters.empty() ? 0 : std::get<GlowFilter>(filters.front()).blurX;
  };
  const auto outlines = [&](int type, const std::vector<double>& sizes) {
    std::vector<double> blurs;
    for (const double size : sizes) blurs.push_back(outline(type, size));
    return blurs;
  };
  EXPECT_THAT(outlines(TextStyles::YELLOW_GAME, {0, 39, 40, 59, 60}), testing::ElementsAre(4, 4, 6, 6, 8));
  for (const int type : {TextStyles::RED_GAME, TextStyles::BROWN_GAME}) {
    EXPECT_THAT(outlines(type, {19, 20, 29, 30, 39, 40}), testing::ElementsAre(2, 3, 3, 4, 4, 6));
  }
  EXPECT_EQ(outline(12, 30), 0);
}

TEST_F(TextStylesTest, TakeOverFontSizeColourAndAlignment) {
  const TextFormat sample = TextStyles::getTextFormat(TextStyles::BROWN_STANDARD);
  EXPECT_EQ(sample.font, TextStyles::EMBEDDED_FONT_STANDARD);
  EXPECT_EQ(sample.size, 28);
  EXPECT_EQ(sample.align, TextAlign::Center);
  EXPECT_EQ(sample.bold, false);
  const TextFormat own = TextStyles::getTextFormat(TextStyles::RED_GAME, 24, TextAlign::Left);
  EXPECT_EQ(own.font, TextStyles::EMBEDDED_FONT_GAME);
  EXPECT_EQ(own.size, 24);
  EXPECT_EQ(own.align, TextAlign::Left);
  EXPECT_EQ(TextStyles::getTextFormat(12, 24).color, 0x808080u);
}

}  // namespace
