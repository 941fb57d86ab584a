/*
 * Checks that the glow around game letters keeps in proportion to their size, and that a text
 * format takes its size and alignment from the caller where they are given and from the style
 * otherwise.
 */
#include "UiTest.h"

namespace {

using TextStylesTest = UiTest;

TEST_F(TextStylesTest, OutlineLettersOfAnySizeInProportion) {
  // The blur of the first filter, or 0 where a type has none. `std::get` throws if that filter is
  // not a glow.
  const auto outline = [](int type, double size) {
    const Filters filters = TextStyles::getTextFilters(type, size);
    return filters.empty() ? 0 : std::get<GlowFilter>(filters.front()).blurX;
  };
  for (const int type : {TextStyles::YELLOW_GAME, TextStyles::RED_GAME, TextStyles::BROWN_GAME}) {
    double before = 0;
    for (int size = 20; size <= 80; ++size) {
      const double now = outline(type, size);
      EXPECT_GE(now, before) << "type " << type << " at " << size;
      // At size 60 the blur has to lie between 4 and 12. It may also not shrink from one size to
      // the next.
      EXPECT_GE(now, size / 15.0) << "type " << type << " at " << size << " drowns in its ground";
      EXPECT_LE(now, size / 5.0) << "type " << type << " at " << size << " closes its letters";
      before = now;
    }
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
  // Type 12, which got no outline above, still yields a usable format in plain grey.
  EXPECT_EQ(TextStyles::getTextFormat(12, 24).color, 0x808080u);
}

}  // namespace
