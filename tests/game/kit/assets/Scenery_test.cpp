/*
 * Checks the scenery behind the board: the drop from the sky to the course, changes of course,
 * missing pictures, pieces at the sides, coloured light and the catalogues of art. The fixture
 * runs a stepped host with the packaged art and puts one Background on a stage. Background keeps
 * its pictures in its first child and the midground in its second, and the helpers rely on this.
 * Tests request a scenery or a place, wait a number of seconds and look at what is then on
 * display.
 */
#include <gmock/gmock.h>

#include "framework/AppBase.h"
#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "game/core/settings/Settings.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/Midground.h"
#include "game/kit/assets/Particles.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "platform/core/BackgroundWork.h"
#include "platform/core/DebugOutput.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/display/Display.h"
#include "platform/sound/SilentSound.h"
#include "platform/window/StepHost.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/particle/VortEmitterConfig.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

using testing::Contains;
using testing::IsEmpty;
using Scenery = std::shared_ptr<GameBackground>;

// The game's art on a device that draws nothing.
class SceneryTest : public testing::Test {
 protected:
  void SetUp() override {
    captureDebugOutput([](std::string_view) {});
    // Collects the console's messages for the test of the catalogues. The function holds this
    // fixture, so TearDown has to remove it.
    Console::setSink([this](const Console::LogItem& item) { log.push_back(item.text); });
    HostOptions options;
    options.width = 1366;
    options.height = 768;
    options.packageFolder = BUILD_DIR "/package";
    options.userFolder = BUILD_DIR "/test_scenery";
    // The host must come first, because the display and the graphics device used below are taken
    // from the platform.
    host = std::make_unique<StepHost>(options, StepHost::Picture::Recorded);
    const auto display = Platform::the().display;
    AppBase::setDisplaySize(options.width, options.height);
    TimeMan::init(*display);
    stage = make<VortStage>(display, Platform::the().gpu, [] {});
    host->step();
    SoundEffects::init();
    Textures::init();
    Textures::createGameTextures([this] { texturesDone = true; });
    // The Background is on the stage before init is called; from then on tests reach it through
    // its Singleton.
    stage->getLayerBase()->addChild(make<Background>());
    Background::init();
  }
  // Background work is finished first, so that nothing arrives after stage and host are gone. The
  // callback for the textures holds this fixture and is dropped as well.
  void TearDown() override {
    while (!Platform::the().work->idle()) host->step();
    Textures::OnComplete = nullptr;
    stage.reset();
    TimeMan::init(*Platform::the().display);
    host.reset();
    // Tests change this static setting, so it is put back.
    Settings::CardBack = 4;
    Console::setSink({});
    captureDebugOutput({});
  }

  void wait(double seconds) {
    for (int frames = static_cast<int>(std::lround(seconds * 60)); frames > 0; --frames) {
      // The host's step doesn't move TimeMan in this fixture, so both are called for each frame,
      // 60 to the second.
      host->step();
      TimeMan::frameUpdate();
    }
  }

  static Scenery plainScenery(std::uint32_t color) {
    // Made in memory, so no file has to be read before it can be shown. The colour tells two
    // sceneries apart.
    const auto picture = std::make_shared<Bitmap>(64, 36, false, color);
    return std::make_shared<GameBackground>(
        make<VortTextureAtlas>(make<BitmapTextureSource>(picture))->addWhole());
  }
  static Scenery brokenScenery() {
    // There is no such file. The size is given up front, so a texture exists although its picture
    // won't come.
    return std::make_shared<GameBackground>(Textures::addBackgroundTexture("textures/none.png", 2732, 1536));
  }
  // More than one is there while a change is going on; one at rest means that the old picture has
  // been removed.
  static int picturesShown() {
    return std::static_pointer_cast<VortElementContainer>(Background::Singleton->getChildAt(0))
        ->numChildren();
  }
  static VortElement& midground() { return *Background::Singleton->getChildAt(1); }

  std::unique_ptr<StepHost> host;
  std::shared_ptr<VortStage> stage;
  bool texturesDone = false;
  std::vector<std::string> log;
};

TEST_F(SceneryTest, TheSkyDropsOntoTheCourse) {
  int arrived = 0;
  const auto count = [&] { ++arrived; };
  const Scenery course = plainScenery(0xFF00FF00);
  Background::goTo(Background::SKY, count);
  // Without a way to go, the callback runs at once.
  EXPECT_EQ(arrived, 1);
  Background::setGameBackground(course);
  wait(0.5);

  Background::goTo(Background::GAME, count);
  wait(1);
  EXPECT_GT(Background::BackgroundImg->y(), AppBase::ScreenHeight);
  // The drop has to go on although all of TimeMan's calls and listeners are removed in the middle
  // of it.
  TimeMan::clearAllCalls();  // as at the end of a hole
  TimeMan::clearAllListeners();
  wait(0.9);
  EXPECT_EQ(arrived, 1);
  // Arrival lies between 1.9 and 2.3 seconds after the start. It is reported before the bounce is
  // over, and the picture rests at 0 by 2.9 seconds.
  wait(0.4);
  EXPECT_EQ(arrived, 2);
  EXPECT_EQ(picturesShown(), 1);
  EXPECT_GT(Background::BackgroundImg->y(), 10);  // it bounces
  wait(0.6);
  EXPECT_EQ(Background::BackgroundImg->y(), 0);
  EXPECT_EQ(Background::BackgroundImg->texture(), course->backgroundTexture);

  const int withClouds = Background::Singleton->numChildren();
  wait(7);
  // The clouds of the sky leave some time later and take one child with them.
  EXPECT_EQ(Background::Singleton->numChildren(), withClouds - 1);
  Background::goTo(Background::GAME, count);
  EXPECT_EQ(arrived, 3);
}

TEST_F(SceneryTest, AChangeOfCourseInTheDropLeavesNothingDisplaced) {
  // The moments run from the start of the drop to about its arrival near 2 seconds. Whenever the
  // course changes, one picture must be left, with nothing shifted.
  for (const double dropSeconds : {0.1, 1.0, 1.5, 1.9, 2.2}) {
    Background::goTo(Background::SKY);
    Background::setGameBackground(plainScenery(0xFF00FF00));
    wait(0.5);
    Background::goTo(Background::GAME);
    wait(dropSeconds);
    Background::setGameBackground(plainScenery(0xFF0000FF));
    wait(4);
    EXPECT_EQ(picturesShown(), 1) << dropSeconds;
    EXPECT_EQ(Background::BackgroundImg->y(), 0) << dropSeconds;
    EXPECT_EQ(midground().y(), 0) << dropSeconds;
  }
}

TEST_F(SceneryTest, ASceneryWithoutItsPictureGivesWayOnce) {
  const Scenery first = plainScenery(0xFF00FF00), second = plainScenery(0xFF0000FF);
  Background::setGameBackground(first);
  Background::goTo(Background::GAME);
  Background::setGameBackground(second);
  wait(1);
  EXPECT_EQ(Background::BackgroundImg->texture(), second->backgroundTexture);

  Background::setGameBackground(brokenScenery());
  wait(1);
  // The failed scenery gives way to the one before it, whose texture must still be uploaded. It
  // can't be let go before the new picture is there.
  EXPECT_EQ(Background::Game, second);
  EXPECT_EQ(Background::BackgroundImg->texture(), second->backgroundTexture);
  EXPECT_TRUE(second->backgroundTexture->Atlas.isUploaded());

  // Two changes, one right after the other, neither with a picture.
  Background::setGameBackground(brokenScenery());
  // Now the scenery before the failed one has no picture either, so a plain ground is used. The
  // two children left are the pictures and the midground.
  Background::setGameBackground(brokenScenery());
  wait(2);
  EXPECT_EQ(picturesShown(), 1);
  EXPECT_TRUE(Background::BackgroundImg->texture()->Atlas.isUploaded());  // a plain ground
  EXPECT_EQ(Background::Singleton->numChildren(), 2);                     // and no cover
}

TEST_F(SceneryTest, PiecesAtTheSidesComeInOnNarrowDisplays) {
  const auto picture =
      make<VortTextureAtlas>(make<BitmapTextureSource>(std::make_shared<Bitmap>(1366, 768), 1));
  const auto pieces = make<VortTextureAtlas>(make<BitmapTextureSource>(std::make_shared<Bitmap>(20, 20), 1));
  pieces->addTexture("bush", 0, 0, 10, 10);
  // Four elements are listed, but "gone" isn't in the atlas and is left out, hence three children
  // below.
  const auto elements = valueFromJson(*parseJson(R"([{"name": "bush", "align": "left", "offset": [3, 4]},
      {"name": "bush", "align": "right", "scale": [2, 1]}, {"name": "gone"}, {"name": "bush"}])"));
  const GameBackground scenery(picture->addWhole(), pieces, elements.list());

  // Display widths, each with the distance by which the edges used for side pieces may lie outside
  // the display. At 1152 the left piece, with its offset of 3, stands at 3 - 31 = -28, and the
  // right edge lies at 1152 + 31 = 1183.
  for (const auto& [width, inset] : {std::pair{1365, 0}, {1152, 31}, {1024, 49}, {960, 59}}) {
    AppBase::setDisplaySize(width, 768);
    const auto midground = make<Midground>();
    midground->update(&scenery);
    ASSERT_EQ(midground->numChildren(), 3);
    EXPECT_EQ(midground->x() + midground->getChildAt(0)->x() - 3, -inset);
    EXPECT_EQ(midground->x() + midground->getChildAt(1)->x() + 1366, width + inset);
    // A piece without an alignment keeps its place in the picture.
    EXPECT_EQ(midground->getChildAt(2)->x(), 0);
  }
}

TEST_F(SceneryTest, ALightFallsOnThePictureAndEveryPieceUntilItGoes) {
  constexpr std::uint32_t Fire = 0xFF8855, Day = 0xFFFFFF;
  const auto pieces = make<VortTextureAtlas>(make<BitmapTextureSource>(std::make_shared<Bitmap>(20, 20), 1));
  for (const char* const name : {"bush", "foreground"}) pieces->addTexture(name, 0, 0, 10, 10);
  // 8388608 is 0x800000, a half red: its multipliers are 128 / 255, about 0.5, for red and 0 for
  // green and blue.
  const auto elements = valueFromJson(*parseJson(R"([{"name": "bush"}, {"name": "bush", "tint": 8388608}])"));
  const auto withPieces = [&] {
    return std::make_shared<GameBackground>(plainScenery(0xFF00FF00)->backgroundTexture, pieces,
                                            elements.list());
  };
  const auto colors = [](const VortElement& element) { return element.colorTransform(); };
  // The container stays the same through changes of scenery, but its children are looked up again
  // each time, since a new scenery may bring new ones.
  const auto& midgrounds = static_cast<VortElementContainer&>(midground());
  Background::setGameBackground(withPieces());
  Background::goTo(Background::GAME);
  const ColorTransform plain, ownTint = colors(*midgrounds.getChildAt(1));
  EXPECT_NEAR(ownTint.redMultiplier, 0.5, 0.01);

  Background::setLight(Fire);
  const ColorTransform lit = colors(*Background::BackgroundImg);
  // The light's green part is 0x88, so green is multiplied by 136 / 255, about 0.53.
  EXPECT_NEAR(lit.greenMultiplier, 0x88 / 255., 0.001);
  EXPECT_GT(lit.redOffset, lit.greenOffset);  // it glows, too
  EXPECT_EQ(lit.blueOffset, 0);
  // A scenery set while the light is on has to take it up too, not just the one that was there
  // before.
  Background::setGameBackground(withPieces());
  wait(1);
  EXPECT_EQ(colors(*Background::BackgroundImg), lit);
  EXPECT_EQ(colors(*midgrounds.getChildAt(0)), lit);
  // Light and the piece's own tint are multiplied: red stays 0.5 * 1, and green stays 0 whatever
  // the light.
  EXPECT_NEAR(colors(*midgrounds.getChildAt(1)).redMultiplier, 0.5, 0.01);
  EXPECT_EQ(colors(*midgrounds.getChildAt(1)).greenMultiplier, 0);
  // Two elements are listed, yet there is a third child. It is a container, and what it holds must
  // be lit as well.
  const auto& overCards = static_cast<VortElementContainer&>(*midgrounds.getChildAt(2));
  EXPECT_EQ(colors(*overCards.getChildAt(0)), lit);

  // White light must give back exactly the colours from before, including the piece's own tint, so
  // nothing may be left over from the fire.
  Background::setLight(Day);
  EXPECT_EQ(colors(*Background::BackgroundImg), plain);
  EXPECT_EQ(colors(*midgrounds.getChildAt(1)), ownTint);
}

TEST_F(SceneryTest, APieceNeedsNoPictureBehindIt) {
  const auto pieces = make<VortTextureAtlas>(make<BitmapTextureSource>(std::make_shared<Bitmap>(20, 20), 1));
  pieces->addTexture("bush", 0, 0, 10, 10);
  // The picture is null, and the piece must be placed all the same.
  const GameBackground scenery(nullptr, pieces, valueFromJson(*parseJson(R"([{"name": "bush"}])")).list());
  const auto midground = make<Midground>();
  midground->update(&scenery);
  EXPECT_EQ(midground->numChildren(), 1);
}

TEST_F(SceneryTest, BackgroundPicturesAreCutToTheDisplay) {
  const auto texture = Textures::addBackgroundTexture("textures/none.png", 2732, 2000);
  EXPECT_EQ(texture->SourceX, 0);
  // The display of 1366 by 768 needs 2732 by 1536 at double size. Of the 2000 rows 464 are too
  // many, and half of them, 232, are cut off at the top. The size on display is half the source,
  // 1366.
  EXPECT_EQ(texture->SourceY, 232);
  EXPECT_EQ(texture->SourceHeight, 1536);
  EXPECT_DOUBLE_EQ(texture->Width(), 1366);
}

// Names in the code against those in the art and the sounds.
TEST_F(SceneryTest, EverythingInTheCataloguesIsThere) {
  wait(1);
  ASSERT_TRUE(texturesDone);
  // Forgets messages from loading, so that the empty log at the end speaks for the calls below.
  log.clear();
  // No such card back exists, and init has to fall back to 0.
  Settings::CardBack = 99;
  CardImages::init();
  EXPECT_EQ(Settings::CardBack, 0);
  // Slot 0 is left out of the check, so it may be null.
  EXPECT_THAT(std::vector(CardImages::CardTextures.begin() + 1, CardImages::CardTextures.end()),
              testing::Not(Contains(nullptr)));
  EXPECT_NE(CardImages::HorseshoeTexture, nullptr);
  Particles::init();
  for (const auto& config :
       {Particles::CoinConfig, Particles::WaterConfig, Particles::SandConfig, Particles::RoughConfig,
        Particles::BullseyeCardDebrisConfig, Particles::BombConfig}) {
    EXPECT_NE(config->mDefaultTexture, nullptr);
  }
  EXPECT_NE(Textures::Store->getTexture("inst_bundle_one_time"), nullptr);
  EXPECT_THAT(log, IsEmpty());
}

TEST_F(SceneryTest, CardsThatLieFaceDownShowTheNewCardBack) {
  wait(1);
  CardImages::init();
  wait(1);
  // The source is fetched before the change and read after it. Cards already dealt hold this same
  // texture, so the new design must be drawn into it; a new texture would not reach them.
  const auto& source =
      dynamic_cast<BitmapTextureSource&>(*CardImages::CardBackTexture->Atlas.textureSource());
  // A copy, because the bitmap behind the reference is about to change.
  const Bitmap before = *source.bitmap();
  Settings::CardBack = 1;
  CardImages::updateCardback();
  wait(1);
  const auto design = Textures::Cardbacks->textureAt(1)->getBitmapData();
  wait(1);
  // One point, half across and a third down, is compared: it must differ from the old back and
  // equal the new design.
  const int x = before.width() / 2, y = before.height() / 3;
  EXPECT_NE(source.bitmap()->pixel(x, y), before.pixel(x, y));
  EXPECT_EQ(source.bitmap()->pixel(x, y), design->pixel(x, y));
}

}  // namespace
