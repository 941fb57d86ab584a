// Authored art through the renderer must look as the display tree draws it.

#include <algorithm>

#include "MovingScene.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "platform/core/BackgroundWork.h"
#include "platform/core/DebugOutput.h"
#include "platform/display/Clip.h"
#include "platform/display/Fonts.h"
#include "platform/display/Shape.h"
#include "platform/display/TextField.h"
#include "renderer/VortFont.h"
#include "renderer/elements/VortEmitter.h"
#include "renderer/elements/VortMovie.h"
#include "renderer/elements/VortText.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

// Adding puts a child above the earlier ones, so the order of calls is the order of drawing. The
// child comes back with its own type, which lets one expression fill a member.
template <class T>
std::shared_ptr<T> placed(DisplayContainer& parent, const char* name, std::shared_ptr<T> child, double x,
                          double y) {
  child->name = name;
  child->setX(x);
  child->setY(y);
  parent.addChild(child);
  return child;
}

std::shared_ptr<Shape> box(double x, double y, double width, double height, std::uint32_t color) {
  const auto shape = make<Shape>();
  shape->rectangle({x, y, width, height}, {.color = color});
  return shape;
}

// A panel of 800 x 400 with a button, an icon, a star and a text, and a bar below it.
struct Dialog {
  // Members are built from top to bottom, so art and panel must stand above what is placed in
  // them. Children without a name stay part of the panel's picture; convert() asks for the named
  // ones as pieces of their own.
  std::shared_ptr<DisplayContainer> art = make<DisplayContainer>();
  std::shared_ptr<DisplayContainer> panel = placed(*art, "panel", make<DisplayContainer>(), 100, 150);
  std::shared_ptr<Shape> board = placed(*panel, "", box(0, 0, 800, 400, 0xF0E0B0), 0, 0);
  std::shared_ptr<Shape> star = placed(*panel, "", box(0, 0, 60, 60, 0xFFC000), 600, 60);
  std::shared_ptr<TextField> text = placed(*panel, "", make<TextField>(), 40, 250);
  std::shared_ptr<Shape> button = placed(*panel, "button", box(-50, -20, 100, 40, 0x20A040), 200, 100);
  std::shared_ptr<Shape> icon = placed(*panel, "icon", box(-30, -30, 60, 80, 0xC02020), 400, 120);
  std::shared_ptr<Shape> bar = placed(*art, "bar", box(0, 0, 1200, 40, 0x803060), -88, 600);

  Dialog() {
    button->setScaleX(1.5);
    button->setScaleY(1.5);
    icon->setRotation(30);
    icon->setAlpha(0.5);
    text->setBox(500, 100);
    text->setDefaultTextFormat({.font = "CCZoinks_TAV", .size = 60, .color = 0x4A210B});
    text->setEmbedFonts(true);
    text->setText("HOLE 7");
    panel->setFilters({GlowFilter{.color = 0x202020, .blurX = 10, .blurY = 10, .strength = 10}});
  }
  std::shared_ptr<VortElementContainer> convert(int sheetWidth = 2048, int sheetHeight = 1024) const {
    return VortUtils::spriteToVortElement(art, {"panel", "button", "icon", "bar"}, sheetWidth, sheetHeight);
  }
};

// Debug output goes to a callback that drops it for the length of a test.
class Art : public testing::Test {
 protected:
  Art() {
    captureDebugOutput([](std::string_view) {});
  }
  ~Art() override { captureDebugOutput(nullptr); }
};

// Draws the art at the stage's density and offset. The filters are scaled in the art itself, so
// hand over one that isn't used again.
std::shared_ptr<Bitmap> drawnByDisplayTree(const Scene& scene, DisplayObject& art) {
  const double density = VortUtils::ScreenPixelDensity;
  const auto picture =
      std::make_shared<Bitmap>(scene.display->width(), scene.display->height(), false, Ground);
  Util::scaleFilterTree(art, density);
  picture->draw(art, {density, 0, 0, density, scene.stage->x(), 0});
  return picture;
}

// Counts the pixels of one picture whose colour the other one doesn't have anywhere within 3 px.
int differences(const Bitmap& picture, const Bitmap& other) {
  // A neighbourhood is 7 x 7 pixels, and every fourth pixel is looked at both ways. Each channel
  // is checked by itself: where the other picture has 100 to 200 nearby, 97 to 203 is accepted.
  // That forgives edges that fall a little elsewhere.
  constexpr int Rim = 3, Step = 4, Tolerance = 3;
  int count = 0;
  for (int y = Rim; y < picture.height() - Rim; y += Step) {
    for (int x = Rim; x < picture.width() - Rim; x += Step) {
      for (const int shift : {16, 8, 0}) {
        int least = 255, most = 0;
        for (int i = 0; i < (2 * Rim + 1) * (2 * Rim + 1); ++i) {
          const int there = static_cast<int>(
              other.pixel(x - Rim + i % (2 * Rim + 1), y - Rim + i / (2 * Rim + 1)) >> shift & 255);
          least = std::min(least, there);
          most = std::max(most, there);
        }
        const int here = static_cast<int>(picture.pixel(x, y) >> shift & 255);
        if (here < least - Tolerance || here > most + Tolerance) {
          ++count;
          // One bad channel is enough; without this a pixel could count three times.
          break;
        }
      }
    }
  }
  return count;
}

TEST_F(Art, LooksAsOnTheDisplayTree) {
  // Densities 1, 1.40625 and 2.8125; the two wide ones also shift the stage, by 240 and 480.
  const std::pair<int, int> displays[] = {{1024, 768}, {1920, 1080}, {3840, 2160}};
  for (const auto& [width, height] : displays) {
    Scene scene(width, height);
    scene.layer->addChild(Dialog().convert());
    // The display tree gets a Dialog of its own, because drawing it scales the filters in place.
    EXPECT_EQ(differences(*scene.picture(), *drawnByDisplayTree(scene, *Dialog().art)), 0) << "at " << height;
  }
}

TEST_F(Art, EdgesAreSmoothAlsoAtTheSheetsOwnEdge) {
  Scene scene;
  const auto art = make<DisplayContainer>();
  placed(*art, "sign", box(0, 0, 100, 40, 0xFFFFFF), 0, 0);
  const auto sign = scene.layer->addChild(VortUtils::spriteToVortElement(art, {"sign"}));
  // Half a pixel off the grid, so the edge pixels are half covered: white and Ground meet at (255
  // + 64) / 2 = 159, (255 + 128) / 2 = 191 and (255 + 192) / 2 = 223, which is Half.
  sign->setX(100.5);
  sign->setY(200.5);
  constexpr std::uint32_t Half = 0x9FBFDF;
  expectPixels(*scene.picture(),
               {{100, 220, Half}, {200, 220, Half}, {150, 200, Half}, {150, 240, Half}, {150, 241, Ground}});
}

TEST_F(Art, SmallSheetsBlurButLoseNothing) {
  Scene scene(1920, 1080);
  const Dialog dialog;
  const auto look = [&](int sheetWidth, int sheetHeight, const std::vector<Pixel>& pixels) {
    const auto element = scene.layer->addChild(dialog.convert(sheetWidth, sheetHeight));
    const auto picture = scene.picture();
    expectPixels(*picture, pixels);
    // The glow's dark rim left of the panel, 7 px wide.
    EXPECT_LT(picture->pixel(377, 400) & 255, 0x70) << "on a sheet of " << sheetWidth;
    expectPixels(*picture, {{365, 400, Ground}});
    scene.layer->removeChild(element);
  };
  // The bar is 1687 px wide, and wider than the usual limit of 1024 units.
  const std::vector<Pixel> pixels = {{105, 872, Ground},    {127, 872, 0x803060}, {1793, 872, 0x803060},
                                     {1815, 872, Ground},   {662, 352, 0x20A040}, {943, 380, 0xD88169},
                                     {1267, 338, 0xFFC000}, {1450, 600, 0xF0E0B0}};
  // At 1.40625 the bar runs from 240 - 88 * 1.40625 = 116.25 to 1803.75, so 105 and 1815 are
  // Ground. 0xD88169 is the half transparent icon over the board, its red (192 + 240) / 2 = 216.
  // The large sheet comes again after the small one to show that shrinking leaves no trace in the
  // dialog.
  look(2048, 1024, pixels);
  look(512, 512, pixels);
  look(2048, 1024, pixels);
  look(160, 160, {{640, 352, 0x20A040}, {960, 872, 0x803060}, {1267, 338, 0xFFC000}});
  // Converting must not leave scaled filters in the art: the blur is still what Dialog() set.
  EXPECT_EQ(std::get<GlowFilter>(dialog.panel->filters().front()).blurX, 10);
}

TEST_F(Art, IsDrawnWhenShownAsItIsThen) {
  Scene scene;
  const Dialog dialog;
  const auto element = dialog.convert();
  dialog.star->visible = false;
  dialog.bar->clear();
  // The bar now ends at -88 + 600 = 512, so x 400 is green and 600 is Ground.
  dialog.bar->rectangle({0, 0, 600, 40}, {.color = 0x00FF00});
  scene.layer->addChild(element);
  expectPixels(*scene.picture(), {{730, 240, 0xF0E0B0}, {400, 620, 0x00FF00}, {600, 620, Ground}});
  // Drawing the panel without its pieces must leave them visible in the art.
  EXPECT_TRUE(dialog.button->visible);

  dialog.star->visible = true;
  // Losing the context makes the pieces be drawn again once a new one has come during wait(), and
  // this time the star is in.
  scene.stage->disposeContext();
  scene.wait(1000);
  expectPixels(*scene.picture(), {{730, 240, 0xFFC000}, {400, 620, 0x00FF00}});
}

// While another thread draws.
TEST_F(Art, ShowsNothingHalfDrawnAndLeavesNoGap) {
  Scene scene;
  // With this service the pictures aren't there until work->run(), so the test decides when they
  // arrive.
  const auto work = Platform::the().work = std::make_shared<BackgroundWork>();
  const Dialog dialog;
  const auto screen = make<VortElementContainer>();
  const auto label = screen->addChild(make<VortRect>(100, 50, 0x00FFFF));
  const auto panel = screen->addChild(dialog.convert());
  scene.layer->addChild(screen);
  dialog.star->visible = false;  // too late for this picture
  // The label needs no drawing of its own, yet it waits too: the screen comes as a whole.
  const std::vector<Pixel> nothing = {{50, 25, Ground}, {400, 300, Ground}, {400, 620, Ground}};
  expectPixels(*scene.picture(), nothing);
  work->run();
  expectPixels(*scene.picture(), {{50, 25, 0x00FFFF}, {730, 240, 0xFFC000}, {400, 620, 0x803060}});

  screen->removeChild(panel);
  screen->addChild(dialog.convert());
  // No work->run() before this: a panel that joins a screen already seen is there in the next
  // picture. The star is missing, since it was hidden before this conversion.
  expectPixels(*scene.picture(), {{730, 240, 0xF0E0B0}, {400, 620, 0x803060}});

  const auto poster = [](std::uint32_t color) {
    return VortUtils::displayObjectToTexture(box(0, 0, 200, 200, color));
  };
  const auto wall = scene.layer->addImage(poster(0x0000FF));
  scene.picture();
  work->run();
  expectPixels(*scene.picture(), {{100, 100, 0x0000FF}});
  wall->setTexture(poster(0xFF0000));
  expectPixels(*scene.picture(), {{100, 100, 0xFF0000}});
}

TEST_F(Art, PiecesAreKnownByName) {
  Scene scene;
  const auto art = make<DisplayContainer>();
  placed(*art, "flag", box(0, 0, 50, 50, 0xFF0000), 0, 0)->visible = false;
  placed(*art, "flag", box(0, 0, 50, 50, 0x00FF00), 100, 0);
  // Pieces of one name share the picture of the first visible one: this blue flag comes out green
  // at 225.
  placed(*art, "flag", box(0, 0, 50, 50, 0x0000FF), 200, 0);
  const auto mirrored = placed(*art, "mirrored", make<DisplayContainer>(), 400, 0);
  placed(*mirrored, "", box(0, 0, 25, 50, 0xFF0000), 0, 0);
  placed(*mirrored, "", box(25, 0, 25, 50, 0x0000FF), 0, 0);
  // Mirrors around x 400: red moves to 375..400 and blue to 350..375, and 410 is left bare.
  mirrored->setScaleX(-1);
  placed(*art, "", box(0, 0, 50, 50, 0xFFFFFF), 500, 0);

  // The art itself has no name, as most symbols: neither has the white box, which is part of the whole.
  const auto element =
      scene.layer->addChild(VortUtils::spriteToVortElement(art, {"", "flag", "mirrored", "gone"}));
  expectPixels(*scene.picture(), {{25, 25, Ground},
                                  {125, 25, 0x00FF00},
                                  {225, 25, 0x00FF00},
                                  {390, 25, 0xFF0000},
                                  {360, 25, 0x0000FF},
                                  {410, 25, Ground},
                                  {525, 25, 0xFFFFFF}});
  EXPECT_FALSE(element->hasChild("gone"));
  EXPECT_EQ(VortUtils::spriteToVortElement(art, {"gone"})->numChildren(), 0);
  EXPECT_EQ(VortUtils::spriteToVortElement(art)->numChildren(), 1);
}

TEST_F(Art, TakesTheTapsThatSomebodyListensFor) {
  Scene scene;
  const auto dialog = scene.layer->addChild(Dialog().convert());
  const auto isTaken = [&](Point at) { return scene.layer->hitTest(at.x, at.y) != nullptr; };
  constexpr Point OnButton{300, 250}, OnPanel{150, 200};
  EXPECT_FALSE(isTaken(OnButton));

  const Listener onTap([](Event&) {});
  // A listener on a piece makes that piece take taps, and not the board around it.
  dialog->findChildByName("button")->addEventListener("mouseDown", onTap);
  EXPECT_TRUE(isTaken(OnButton));
  EXPECT_FALSE(isTaken(OnPanel));
  dialog->addEventListener("click", onTap);
  EXPECT_TRUE(isTaken(OnPanel)) << "everything that is seen of it";
}

// A tween closes each dialog, and its sheet goes before its pictures do.
TEST_F(Art, DialogsLeaveNothingBehind) {
  MovingScene scene;
  const auto font = VortFont::buildFont("0123456789", {.font = "CCZoinks_TAV", .size = 30});
  const auto open = [&] {
    const auto element = scene.layer->addChild(Dialog().convert());
    element->addChild(make<VortTextRendered>(200, 60, "CLEAR 9 HEARTS", TextFormat{.size = 30}));
    element->addChild(make<VortText>(font))->setText("250");
    const auto config = std::make_shared<VortEmitterConfig>();
    // Borrows the icon's texture, so the particles depend on the very sheet that is disposed of
    // below.
    config->mDefaultTexture = element->findChildByName<VortImage>("icon")->texture();
    config->mMaxNumParticles = 10;
    config->mLifespan = 1;
    element->addChild(make<VortEmitter>(config))->start();
    scene.stage->draw();

    GenericEaser::fadeOut(element, 0.1, nullptr, true);
    config->mDefaultTexture->Atlas.dispose();
    for (int i = 0; i < 10; ++i) {
      scene.update();
      scene.stage->draw();
    }
    // Ten updates have to see the fade through and take the element off the stage, even with its
    // sheet gone.
    EXPECT_FALSE(element->onStage());
  };
  // The first dialog pays for what is made once and kept, so the counts are taken after it. Fifty
  // more must leave them as they are.
  open();
  const GpuCounts before = scene.gpu->context()->counts;
  const int listeners = TimeMan::frameListenerCount(), calls = TimeMan::pendingCallCount();
  for (int i = 0; i < 50; ++i) open();
  const GpuCounts after = scene.gpu->context()->counts;
  EXPECT_EQ(after.textures, before.textures);
  EXPECT_EQ(after.vertexBuffers, before.vertexBuffers);
  EXPECT_EQ(TimeMan::frameListenerCount(), listeners);
  EXPECT_EQ(TimeMan::pendingCallCount(), calls);
  EXPECT_EQ(scene.timers->runningCount(), 0);
}

TEST_F(Art, ClipsBecomeFlipBooks) {
  Scene scene(1920, 1080);
  std::vector<Clip::Placed> pieces;
  for (const int frame : {1, 2, 3}) {
    const auto piece = box(0, 0, 40, 40, frame == 2 ? 0x00FF00 : 0xFF0000);
    piece->setX(100 * frame);
    pieces.push_back({piece, frame, frame});
  }
  // Frame 1 is left out by startFrame, so two frames remain, counted from 0: green at 200 first,
  // then red at 300. On the screen 200 is 240 + 200 * 1.40625 = 521.25, and the box ends at 577.5.
  const auto movie = scene.layer->addChild(
      VortUtils::timelineToVortMovie(make<Clip>(pieces, 3, std::map<std::string, int>()), {.startFrame = 2}));
  movie->stop();
  ASSERT_EQ(movie->movieDef()->Frames.size(), 2u);
  expectPixels(*scene.picture(),
               {{525, 20, 0x00FF00}, {515, 20, Ground}, {575, 20, 0x00FF00}, {583, 20, Ground}});
  movie->gotoAndStop(1);
  expectPixels(*scene.picture(), {{550, 20, Ground}, {690, 20, 0xFF0000}});
}

TEST_F(Art, TreesAreMeasuredTintedAndMasked) {
  Scene scene;
  const auto tree = make<VortElementContainer>();
  // Turned by 90 degrees around 10, 10 it covers x -30 to 10 and y 10 to 110, so width and height
  // change places.
  const auto image = tree->addImage(columns(100, 40, {0xFFFFFFFF}), 10, 10, 1, 1, 90);
  EXPECT_NEAR(VortUtils::getAssetDimensions(*tree).width, 40, 1e-6);
  EXPECT_NEAR(VortUtils::getAssetDimensions(*tree).height, 100, 1e-6);
  EXPECT_EQ(VortUtils::getAssetDimensions(*make<VortElementContainer>()), Rect());

  scene.layer->addChild(tree)->setX(100);
  image->setAlpha(0.5);
  VortUtils::setObjectColor(tree.get(), 1, 0, 0);
  // White tinted red at half alpha over Ground: (255 + 64) / 2, 128 / 2 and 192 / 2 give A0, 40
  // and 60.
  expectPixels(*scene.picture(), {{90, 60, 0xA04060}});

  // Covers the upper 40 units of the turned image: y 30 stays and y 60 is cut off. It masks
  // although it is invisible.
  const auto mask = tree->addImage(columns(40, 40, {0xFFFFFFFF}), -30, 10);
  mask->visible = false;
  VortUtils::applyMask(tree.get(), mask);
  expectPixels(*scene.picture(), {{90, 30, 0xA04060}, {90, 60, Ground}});
  // The mask sits in the very tree it is applied to, and must not be masked by itself.
  EXPECT_EQ(mask->mask(), nullptr);
}

TEST_F(Art, OutlinesGrowWithTheDisplay) {
  Scene scene(3840, 2160, true);
  const auto outlinePixels = [](double density) {
    const auto art = make<DisplayContainer>();
    placed(*art, "room", box(0, 0, 100, 100, 0), 0, 0)->setAlpha(0);
    placed(*art, "outlined", box(0, 0, 20, 60, 0xFFFFFF), 40, 20)
        ->setFilters({GlowFilter{.color = 0xFF0000, .blurX = 8, .blurY = 8, .strength = 20}});
    const auto texture = VortUtils::displayObjectToTexture(art, density);
    texture->getBitmapData();  // drawing it again must not widen the outline
    const auto picture = texture->getBitmapData();
    const std::uint32_t* const middle = picture->row(picture->height() / 2);
    return std::count(middle, middle + picture->width() / 2, 0xFFFF0000);
  };
  EXPECT_NEAR(outlinePixels(1), 4, 1);
  // Density 0 stands for that of the screen, 2160 / 768 = 2.8125, so 4 pixels grow to 11.25.
  EXPECT_NEAR(outlinePixels(0), 4 * VortUtils::ScreenPixelDensity, 1.5);
}

TEST_F(Art, AnythingBecomesATexture) {
  Scene scene(2048, 1536);
  const auto size = [](const VortTexture& t) { return Rect{t.OffsetX, t.OffsetY, t.Width(), t.Height()}; };
  EXPECT_EQ(size(*VortUtils::anythingToTexture(std::make_shared<Bitmap>(256, 128))), (Rect{0, 0, 128, 64}));
  EXPECT_THROW(VortUtils::anythingToTexture(std::shared_ptr<Bitmap>()), std::invalid_argument);
  VortTextureAtlas::MaxTextureWidth = 1000;  // a photo that no texture holds
  const auto photo = VortUtils::anythingToTexture(std::make_shared<Bitmap>(4000, 2000));
  // The size in units stays at half the bitmap's, while the pixels are cut down to the limit of
  // 1000.
  EXPECT_EQ(size(*photo), (Rect{0, 0, 2000, 1000}));
  EXPECT_EQ(photo->PixelWidth, 1000);

  const auto shape = box(-10, -20, 40, 60, 0xFF0000);
  EXPECT_EQ(size(*VortUtils::anythingToTexture(shape)), (Rect{-10, -20, 40, 60}));
  // Offset and width double along x, -10 to -20 and 40 to 80; the second round shows that drawing
  // leaves the scale as it was.
  shape->setScaleX(2);
  for (int i = 0; i < 2; ++i) {  // as often as one likes
    const auto texture = VortUtils::displayObjectToTexture(shape);
    EXPECT_EQ(size(*texture), (Rect{-20, -20, 80, 60}));
    scene.layer->removeChildren();
    // At density 2 the left edge is (100 - 20) * 2 = 160 and the right one 320, so 157 and 322 are
    // Ground.
    scene.layer->addImage(texture, 100, 100);
    expectPixels(*scene.picture(),
                 {{162, 162, 0xFF0000}, {317, 277, 0xFF0000}, {157, 200, Ground}, {322, 200, Ground}});
  }
}

// The source may have more pixels than the display: its outlines are drawn for the display all the same.
TEST_F(Art, OutlinesFitTheTexture) {
  const Scene scene;
  const auto outline = [](double density) {
    const auto art = make<DisplayContainer>();
    placed(*art, "room", box(0, 0, 60, 60, 0xFFFFFF), 0, 0)->setAlpha(0);
    placed(*art, "square", box(0, 0, 40, 40, 0xFFFFFF), 10, 10)
        ->setFilters({GlowFilter{.color = 0, .strength = 10}});
    const auto texture = VortUtils::displayObjectToTexture(art, density);
    int dark = 0;
    // dark is returned right after this call, so the picture has to be handed over within it.
    texture->Atlas.textureSource()->getBitmapData([&](std::shared_ptr<Bitmap> picture) {
      for (int x = 0; x < picture->width(); ++x) dark += picture->pixel(x, 30) == 0xFF000000;
    });
    return dark;
  };
  EXPECT_GT(outline(1), 0);
  // Row 30 meets the outline on both sides of the square at density 1; at 4 the count must be the
  // same.
  EXPECT_EQ(outline(4), outline(1));
}

}  // namespace
