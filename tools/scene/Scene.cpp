/*
 * Brings up the renderer and the game's assets, then plays the way from the sky down to the first
 * course. Control passes along a chain of callbacks: setUp makes the stage, onReady prepares
 * display and assets, onTextures asks for the course, onCourse shows it, and dropSky leads to
 * onGround, which makes the card table. Steps leave in members what later ones need, such as
 * _ground and _course. Beside this chain, onFrame drives the clock and the drawing on each frame
 * of the display.
 */
#include "Scene.h"

#include "CardTable.h"
#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/GameAssets.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/Particles.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "platform/core/Platform.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/display/Display.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double SkySeconds = 1.5;
constexpr const char* CourseMusic = "sounds/Skeeters.mp3";

// What the description of a course says of its scenery.
constexpr const char* Foreground = R"([{"name": "bush_left", "align": "left"},
                                       {"name": "bush_right", "align": "right"}])";

std::shared_ptr<GameBackground> firstCourse() {
  const auto picture = Textures::addBackgroundTexture("textures/rascal_flats/background.png", 2732, 1536);
  // The pieces take over the pixel density of the background picture, so both are measured in the
  // same units.
  const auto pieces =
      Textures::addAtlasFromFile("textures/rascal_flats/foreground.png", 3584, 704,
                                 {.pixelDensity = picture->Atlas.textureSource()->pixelDensity()});
  // The text is a constant above, so the parsed value is used without a test for failure.
  return std::make_shared<GameBackground>(picture, pieces, valueFromJson(*parseJson(Foreground)).list());
}

}  // namespace

void Scene::setUp() {
  const Platform& device = Platform::the();
  device.display->root()->addEventListener("enterFrame", bind(&Scene::onFrame), {.strong = true});
  TimeMan::init(*device.display);
  _stage = make<VortStage>(device.display, device.gpu, bind(&Scene::onReady));
}

void Scene::onFrame() {
  // The clock moves on before the stage draws, so that the picture shows the state of this frame
  // and not of the one before.
  TimeMan::frameUpdate();
  _stage->draw();
}

void Scene::onReady() {
  const int width = Platform::the().display->width(), height = Platform::the().display->height();
  // AppBase must learn the size before the lines below read PixelsPerUnit, ScreenWidth and
  // VisibleOffset from it.
  AppBase::setDisplaySize(width, height);
  DevicePlatform::init(width, height);
  VortUtils::ScreenPixelDensity = AppBase::PixelsPerUnit;
  VortUtils::RenderQuality = Quality::High;
  _stage->setScaleX(AppBase::PixelsPerUnit);
  _stage->setScaleY(AppBase::PixelsPerUnit);
  // Centres the screen. If it took 1200 of 1366 px, x would be 166 / 2 = 83; if it is wider than
  // the display, x is negative and both sides lose the same amount.
  _stage->setX(static_cast<int>((width - AppBase::ScreenWidth * AppBase::PixelsPerUnit) / 2));
  Util::initValidSystemFonts();

  TextStyles::init();
  SoundEffects::init();
  Music::init();
  Textures::init();
  _stage->getLayerBase()->addChild(make<Background>())->setX(AppBase::VisibleOffset);
  Background::init();
  Background::goTo(Background::SKY);
  _ground = _stage->getLayerBase()->addChild(make<VortElementContainer>());
  Textures::createGameTextures(bind(&Scene::onTextures));
}

void Scene::onTextures() {
  CardImages::init();
  Particles::init();
  Textures::setupFonts();
  GameAssets::getSoundAsset(CourseMusic, &Music::setGameMusic);
  // Kept in a member because onCourse runs later, through OnComplete, and needs it then. The
  // course asks for its textures before that callback is set.
  _course = firstCourse();
  Textures::OnComplete = bind(&Scene::onCourse);
}

void Scene::onCourse() {
  Background::setGameBackground(_course);
  Music::play(Music::Title);
  TimeMan::callAfter(bind(&Scene::dropSky), SkySeconds);
}

void Scene::dropSky() {
  // The table is made only in the callback, so no card is dealt and no motion is booked before the
  // sky has gone.
  Background::goTo(Background::GAME, bind(&Scene::onGround));
}

void Scene::onGround() {
  Music::play(Music::Game);
  _table = make<CardTable>(_ground);
  // The foreground moves into the container that was also given to the table, so cards and scenery
  // share one parent.
  Background::reparentForeground(*_ground);
}
