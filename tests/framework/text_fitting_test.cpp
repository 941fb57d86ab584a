/*
 * Checks which size Util::setText leaves on a field when a line is too long for it. A font of one
 * fixed pitch makes each width easy to work out: letters times 0.6 times size. Each field keeps
 * its default size to start from, takes one line after another and reports the size it ended with.
 */
#include <gtest/gtest.h>

#include "framework/Util.h"
#include "platform/core/Platform.h"
#include "platform/display/Fonts.h"
#include "platform/display/TextField.h"

namespace {

// Every letter is 0.6 of its size wide.
class EvenFonts : public Fonts {
 public:
  std::vector<Font> list() const override { return {{"Even", true}}; }
  bool hasGlyphs(std::string_view, std::string_view) const override { return true; }
  std::string face(std::string_view, bool) const override { return "Liberation Mono"; }
  int weight(std::string_view, bool) const override { return 400; }
};

TEST(TextFitting, ShrinksByHowMuchALineOverflows) {
  Platform::the().fonts = std::make_shared<EvenFonts>();
  Util::initValidSystemFonts();
  const auto makeField = [](double size) {
    const auto field = make<TextField>();
    field->setDefaultTextFormat({.font = "Even", .size = size});
    field->setBox(200, 60);
    return field;
  };
  const auto fittedSize = [](const std::shared_ptr<TextField>& field, std::size_t letters) {
    Util::setText(field, std::string(letters, 'W'));
    return field->textFormat().size;
  };

  const auto plain = makeField(40), glowing = makeField(40), small = makeField(9);
  glowing->setFilters({GlowFilter{.blurX = 6, .blurY = 6}});
  // At 40, twelve letters are 288 wide in a box of 200; at 27 they take 194.4, while 28 would need
  // 201.6. Sixty letters stop at 8 although they are still too wide. The two letters after them
  // get 40 again, so a fit starts from the default size and not from the last result.
  const std::pair<std::size_t, double> lines[] = {{12, 27}, {20, 16}, {30, 10}, {60, 8}, {2, 40}};
  for (const auto& [letters, size] : lines) {
    EXPECT_EQ(fittedSize(plain, letters), size) << letters << " letters";
    // A field that begins at 9 keeps 9 even for sixty letters.
    EXPECT_EQ(fittedSize(small, letters), 9);
  }
  EXPECT_EQ(fittedSize(glowing, 7), 40);
  // Eight letters at 40 are 192 wide and would fit without the glow, which needs room of its own.
  EXPECT_EQ(fittedSize(glowing, 8), 37);
}

}  // namespace
