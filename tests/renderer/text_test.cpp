/*
 * Draws texts on a test stage and checks their pixels, their measures and the textures they cost.
 * The first two tests build a font of plain blocks, so that a few probed pixels tell where the
 * characters stand. The others share a fixture: show() puts up a stage of a given size with its
 * fonts, and add() then places texts in boxes of 200 by 60.
 */
#include "SceneTest.h"
#include "framework/Util.h"
#include "platform/display/Fonts.h"
#include "platform/display/TextField.h"
#include "renderer/VortFont.h"
#include "renderer/elements/VortSymbolTextRendered.h"
#include "renderer/elements/VortText.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

constexpr std::uint32_t Ink = 0xFFFFFF;
const TextFormat Title{.font = "CCZoinks_TAV", .size = 40, .color = Ink, .align = TextAlign::Center};

// The font knows just these three characters, each a block 20 wide and 40 high. The space and the
// question mark in the tests have no picture in it.
std::shared_ptr<VortFont> fontOfBlocks(double spacing) {
  const auto font = make<VortFont>(spacing);
  const auto block = columns(20, 40, {0xFFFFFFFF});
  for (const char* const character : {"1", "2", "3"}) font->addCharacter(character, block);
  return font;
}

// Compares the lowest byte of each pixel, its blue, and lets it differ by up to 24, so that slight
// differences in blending don't count. The first picture sets the bounds, so the second must be at
// least as large.
int differentPixels(const Bitmap& first, const Bitmap& second) {
  int count = 0;
  for (int y = 0; y < first.height(); ++y) {
    for (int x = 0; x < first.width(); ++x) {
      const int difference =
          static_cast<int>(first.pixel(x, y) & 255) - static_cast<int>(second.pixel(x, y) & 255);
      count += std::abs(difference) > 24;
    }
  }
  return count;
}

TEST(NumberText, PlacesItsCharacters) {
  Scene scene;
  const auto text = scene.layer->addChild(make<VortText>(fontOfBlocks(2)));
  text->setText("1 2\n3?");
  text->center();
  text->setX(512);
  text->setY(384);
  EXPECT_EQ(text->getWidth(), 64);
  // 64 pixels around x 512 begin at 480, so 478 is ground and 482 is ink. The probes at y 366 and
  // 402 lie in one block of 40, so it is the first line that stands around y 384, with the second
  // below it. The question mark leaves ground at 502.
  expectPixels(*scene.picture(), {{478, 366, Ground},
                                  {482, 366, Ink},
                                  {498, 402, Ink},
                                  {502, 366, Ground},
                                  {516, 366, Ink},
                                  {532, 402, Ink},
                                  {536, 366, Ground},
                                  {482, 442, Ink},
                                  {502, 442, Ground}});

  // Half of 64, so all of it shrinks by half: the text begins at 512 - 16 = 496, and a block 10
  // wide leaves ground at 508.
  text->setMaxWidth(32);
  expectPixels(*scene.picture(), {{494, 366, Ground},
                                  {498, 366, Ink},
                                  {504, 382, Ink},
                                  {508, 366, Ground},
                                  {515, 366, Ink},
                                  {498, 402, Ink},
                                  {515, 402, Ground}});

  // Shorter texts keep the size; their shadow has never been shrunk.
  text->addDropShadow(0xFF0000, 1, 0, 60);
  text->setText("1");
  // The red probes at 504 and 519 are 15 apart, more than the 10 pixels of a shrunk block.
  expectPixels(*scene.picture(),
               {{510, 366, Ink}, {520, 366, Ground}, {504, 408, 0xFF0000}, {519, 440, 0xFF0000}});
}

TEST(NumberText, TintsItsLettersAndFadesTwice) {
  Scene scene;
  const auto text = scene.layer->addChild(make<VortText>(fontOfBlocks(0)));
  text->setText("1");
  text->setColorTransform({1, 0, 0, 0.5, 0, 0, 0, 0});
  // The alpha of 0.5 counts twice and leaves a quarter of the red letter: 0x706090 is a quarter of
  // 0xFF0000 over three quarters of 0x4080C0.
  expectPixels(*scene.picture(), {{10, 10, 0x706090}});
}

// The texts of every display: fonts, and the text field that all rendered texts share.
struct RenderedText : testing::Test {
  // Has to run before add(), which needs the scene. When called again, it builds the new scene
  // before the old one is destroyed, and sets the fonts after both.
  void show(int width, int height) {
    scene = std::make_unique<Scene>(width, height);
    Platform::the().fonts = makeFonts();
    Util::initValidSystemFonts();
  }
  std::shared_ptr<VortTextRendered> add(std::string_view words, const TextFormat& format = Title) {
    return scene->layer->addChild(make<VortTextRendered>(200, 60, words, format));
  }
  std::unique_ptr<Scene> scene;
};

TEST_F(RenderedText, KeepsItsGlowAndStandsInTheMiddle) {
  const GlowFilter glow{.color = 0, .blurX = 8, .blurY = 8, .strength = 10};
  const std::pair<int, int> displays[] = {{1024, 768}, {1920, 1080}, {3840, 2160}};
  for (const auto& [width, height] : displays) {
    show(width, height);
    const auto text = add("MMMM");
    text->setFilters({glow});
    // Read after show(), since it depends on the display. Pixel bounds are multiplied by it: the
    // middle of the 200 wide box is at 100 * density, and the text may miss it by one stage unit.
    const double density = VortUtils::ScreenPixelDensity;
    const Rect ink = text->getPixelBounds();
    EXPECT_NEAR(ink.x + ink.width / 2, 100 * density, density) << "at " << height << " lines";
    EXPECT_NEAR(text->pixelWidth(), text->textWidth() + 8, 3) << "at " << height << " lines";

    // The longest one that fits still has its glow on both sides.
    text->setText("MMMMMMMMMMMM");
    EXPECT_GT(text->getPixelBounds().x, density) << "at " << height << " lines";
    EXPECT_LT(text->getPixelBounds().right(), 199 * density) << "at " << height << " lines";
  }
}

TEST_F(RenderedText, ShrinksToFitAndGrowsAgain) {
  show(1920, 1080);
  const auto text = add(std::string(40, 'W'));
  EXPECT_LT(text->pixelHeight(), 15);
  add("ナイス")->textWidth();  // leaves nothing behind in the field that they share
  text->setText("W");
  // A new text is the measure here: were the size of the 40 letters kept, the two heights would
  // differ.
  EXPECT_EQ(text->pixelHeight(), add("W")->pixelHeight());
  EXPECT_GT(text->pixelHeight(), 20);
}

TEST_F(RenderedText, IsDrawnWhenShownAndFreedWhenNot) {
  show(1024, 768);
  const auto textures = [this] { return scene->gpu->context()->counts.textures; };
  // Drawn once while empty, so that textures which the stage makes for itself are already in the
  // count.
  scene->stage->draw();
  const int before = textures();
  const auto text = add("W");
  const auto kept = add("W");
  kept->setX(300);
  kept->setDisposable(false);
  EXPECT_EQ(textures(), before);
  const auto first = scene->picture();
  EXPECT_EQ(textures(), before + 2);
  // The point lies inside the box of the first text, so a text doesn't catch the pointer.
  EXPECT_EQ(scene->layer->hitTest(100, 20), nullptr);

  const long bytes = scene->gpu->context()->counts.uploadedBytes;
  text->setText("W");
  scene->stage->draw();
  EXPECT_LT(scene->gpu->context()->counts.uploadedBytes, bytes + 200 * 60);  // no texture again

  scene->layer->removeChildren();
  // Off the stage, the disposable text gives its texture back, and the other one keeps its own.
  EXPECT_EQ(textures(), before + 1);
  scene->layer->addChild(text);
  scene->layer->addChild(kept);
  EXPECT_EQ(differentPixels(*scene->picture(), *first), 0);
  // Takes the kept texture away too, so both texts have to be made anew to match the first
  // picture.
  scene->stage->disposeContext();
  scene->wait(1000);
  EXPECT_EQ(differentPixels(*scene->picture(), *first), 0);
}

TEST_F(RenderedText, StandsInForAnAuthoredField) {
  show(1024, 768);
  const auto field = make<TextField>();
  field->setDefaultTextFormat(Title);
  field->setEmbedFonts(true);
  field->setBox(300, 80);
  field->setScaleX(0.5);
  field->setScaleY(0.5);
  field->setText("HOLE 7");
  field->setX(60);
  field->setY(200);
  const auto text = VortTextRendered::fromTextField(*field);
  // The size of 40 times the field's scale of 0.5: the scale goes into the font size.
  EXPECT_EQ(text->textFormat().size, 20);

  // Draws the field itself as the measure. Its bounds are compared with pixel bounds added to a
  // stage position, which holds while a stage unit is one pixel, as on this small display.
  Bitmap drawn(400, 300);
  drawn.draw(*field, field->transform());
  const Rect expected = drawn.visibleBounds(), ink = text->getPixelBounds();
  // The gutter around a text isn't scaled with it.
  EXPECT_NEAR(text->x() + ink.x, expected.x, 2);
  EXPECT_NEAR(text->y() + ink.y, expected.y, 2);
  EXPECT_NEAR(ink.width, expected.width, 1);
  EXPECT_NEAR(ink.height, expected.height, 1);
}

TEST_F(RenderedText, HoldsSymbols) {
  show(1024, 768);
  const auto symbol = [](const char* name, std::uint32_t color) {
    const auto image = make<VortImage>(columns(40, 10, {color}));
    image->name = name;
    image->center();
    return image;
  };
  const auto heart = symbol("heart", 0xFFFF0000), coin = symbol("coin", 0xFFFFC000),
             flag = symbol("", 0xFF00FF00);
  const TextFormat format{.font = "Futura Std", .size = 40, .color = 0};
  const auto text = scene->layer->addChild(make<VortSymbolTextRendered>(
      600, 60, "5 %Coin% 3 %heart% %?%", VortSymbolTextRendered::Elements{heart, coin, flag}, format));
  // Follows the centre of a 40 by 10 symbol into the layer's coordinates, through whatever parents
  // the text has put around it.
  const auto placeOf = [&](const VortElement& element) {
    return scene->layer->globalToLocal(element.localToGlobal({20, 5}));
  };
  // "%Coin%" finds the symbol named "coin", so case doesn't matter. "%?%" matches neither name,
  // and the flag stands there.
  EXPECT_GT(placeOf(*coin).x, 50);
  EXPECT_GT(placeOf(*heart).x, placeOf(*coin).x + 60);
  EXPECT_GT(placeOf(*flag).x, placeOf(*heart).x + 40);
  const int x = static_cast<int>(placeOf(*coin).x), y = static_cast<int>(placeOf(*coin).y);
  expectPixels(*scene->picture(), {{x - 18, y, 0xFFC000}, {x + 18, y, 0xFFC000}, {x + 23, y, Ground}});

  text->setText("%heart%");
  // It is the parent around a symbol that is hidden, so the symbol's own flag wouldn't tell.
  EXPECT_FALSE(coin->parent()->visible);
  EXPECT_TRUE(heart->parent()->visible);
  text->removeSymbol(*heart);  // the first of the others takes its place
  EXPECT_TRUE(coin->parent()->visible);
}

}  // namespace
