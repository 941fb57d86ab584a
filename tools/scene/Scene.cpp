#include "Scene.h"

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/app/DevicePlatform.h"
#include "game/assets/Background.h"
#include "game/assets/CardImages.h"
#include "game/assets/Music.h"
#include "game/assets/Particles.h"
#include "game/assets/SoundEffects.h"
#include "game/assets/Textures.h"
#include "game/ui/TextStyles.h"
#include "platform/core/Platform.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/display/Display.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortText.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double SkySeconds = 1.5;

// What the description of a course says of its scenery.
constexpr const char* Foreground = R"([{"name": "bush_left", "align": "left"},
                                       {"name": "bush_right", "align": "right"}])";

std::shared_ptr<GameBackground> firstCourse() {
  const auto picture = Textures::addBackgroundTexture("textures/rascal_flats/background.png", 2732, 1536);
  const auto pieces =
      Textures::addAtlasFromFile("textures/rascal_flats/foreground.png", 3584, 704,
                                 {.pixelDensity = picture->Atlas.textureSource()->pixelDensity()});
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
  TimeMan::frameUpdate();
  _stage->draw();
}

void Scene::onReady() {
  const int width = Platform::the().display->width(), height = Platform::the().display->height();
  AppBase::setDisplaySize(width, height);
  DevicePlatform::init(width, height);
  VortUtils::ScreenPixelDensity = AppBase::PixelsPerUnit;
  VortUtils::RenderQuality = Quality::High;
  _stage->setScaleX(AppBase::PixelsPerUnit);
  _stage->setScaleY(AppBase::PixelsPerUnit);
  _stage->setX(static_cast<int>((width - AppBase::ScreenWidth * AppBase::PixelsPerUnit) / 2));
  Util::initValidSystemFonts();

  TextStyles::init();
  SoundEffects::init();
  Music::init();
  Textures::init();
  _stage->getLayerBase()->addChild(make<Background>())->setX(AppBase::VisibleOffset);
  Background::init();
  Background::goTo(Background::SKY);
  _cards = _stage->getLayerBase()->addChild(make<VortElementContainer>());
  Textures::createGameTextures(bind(&Scene::onTextures));
}

void Scene::onTextures() {
  CardImages::init();
  Particles::init();
  Textures::setupFonts();
  _course = firstCourse();
  Textures::OnComplete = bind(&Scene::onCourse);
}

void Scene::onCourse() {
  Background::setGameBackground(_course);
  Music::play(Music::Title);
  TimeMan::callAfter(bind(&Scene::dropSky), SkySeconds);
}

void Scene::dropSky() {
  Background::goTo(Background::GAME, bind(&Scene::layCards));
}

// Every suit in a row, critter cards and a few backs below, and above them the fonts of the numbers.
void Scene::layCards() {
  constexpr double Left = 48, Top = 120, StepX = 72, StepY = 100, CardWidth = 66;
  const auto lay = [&](const CardImages::Texture& face, int column, int row) {
    if (!face) return;
    const double scale = CardWidth / face->Width();
    _cards->addImage(face, Left + StepX * column, Top + StepY * row, scale, scale);
  };
  for (int id = 1; id <= CardImages::CardCount; ++id) {
    lay(CardImages::CardTextures[static_cast<std::size_t>(id)], (id - 1) % 13, (id - 1) / 13);
  }
  for (int column = 9; column < 13; ++column) lay(CardImages::CardBackTexture, column, 4);
  double x = Left;
  for (const auto& font :
       {Textures::ScoreFont, Textures::HoleNumberFont, Textures::CardsLeftFont,
        Textures::ChallengeProgressFont, Textures::FloatingScoreFont, Textures::FloatingClearStackFont}) {
    const auto number = _cards->addChild(make<VortText>(font));
    number->setText("1,250");
    number->setX(x);
    number->setY(Top - 70);
    x += 160;
  }
  Background::reparentForeground(*_cards);
}
