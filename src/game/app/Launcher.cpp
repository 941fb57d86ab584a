/*
 * Brings the application up in stages, each begun by the one before. setUp waits for the "loaded"
 * event, loaded creates the GPU stage, and the stage calls back once it is ready. Then the screen
 * is laid out, the frame loop attached and the loading screen shown, and init opens the stores and
 * settings before it hands over to StartUp, whose end leads to the title. Singleton, GameStage and
 * ModalOverlay are used from other files too, so they must stand before the loading steps run;
 * leave gives them up again.
 */
#include "game/app/Launcher.h"

#include "framework/AppBase.h"
#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/app/AppLinks.h"
#include "game/app/CrashReport.h"
#include "game/app/StartUp.h"
#include "game/app/WayToTitle.h"
#include "game/app/console/ConsoleCommands.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/Settings.h"
#include "game/core/settings/StoredMessage.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/hole/board/GameBoard.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/Downloads.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/loading/Logo.h"
#include "game/services/marketing/LeanPlum.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "platform/display/TextField.h"
#include "platform/services/Application.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortStage.h"

void Launcher::setUp() {
  Singleton = self(this);
  SessionStart = Platform::the().clock->wallClockMs();
  _noWays = ways.hold("launch");
  // The stored records and the game links are registered here because init later opens the local
  // storage and reads the settings.
  registerStoredRecords();
  GameLinks::install(std::make_shared<AppLinks>());
  Platform::the().application->addEventListener("loaded", bind(&Launcher::loaded));
}

void Launcher::loaded() {
  const auto& platform = Platform::the();
  CrashReport::listen();
  platform.display->root()->addChild(Singleton);
  // When canRun refuses, no stage is made, so neither the frame loop nor the loading steps are
  // begun from here.
  if (canRun()) {
    GameStage = make<VortStage>(platform.display, platform.gpu, bind(&Launcher::onGameStageReady));
  }
}

void Launcher::onGameStageReady() {
  // The callback also comes when the stage got no GPU context. Returning here leaves the frame
  // listener unattached, so only the message is on screen.
  if (!GameStage->context()) return showUnsupported();
  layOut();
  ConsoleCommands::init();
  consoleInit();
  // Needs layOut to have run, which sets both sizes.
  DevicePlatform::init(StageWidth, StageHeight);
  Platform::the().display->root()->addEventListener("enterFrame", bind(&Launcher::frameUpdate));

  // The texts come first: what follows shows some.
  LocalizedStrings::init(GameSettings::Locale);
  Textures::init();
  GameBackground = make<Background>();
  GameBackground->setX(AppBase::VisibleOffset);
  GameStage->getLayerBase()->addChild(GameBackground);
  Background::init();
  Background::goTo(Background::SKY);
  Logo::show();
  LoadingScreen::show(true);
  _noWays.release();

  start();
  showVersionText();
}

// The logical screen: scaled to the display's height, centred sideways.
void Launcher::layOut() {
  Display& display = *Platform::the().display;
  StageWidth = display.width();
  StageHeight = display.height();
  AppBase::setDisplaySize(StageWidth, StageHeight);
  const double scale = AppBase::PixelsPerUnit;
  // Cut to a whole pixel. If the scaled screen is 800 wide on a display of 1001, the margin is
  // 100.5 and becomes 100. On a display of 700 it is -50, so both sides are cropped alike.
  const double left = static_cast<int>((StageWidth - AppBase::ScreenWidth * scale) / 2);
  VortUtils::ScreenPixelDensity = scale;
  // A scale of 2 or more is drawn at medium quality, anything below it at high.
  VortUtils::RenderQuality = display.quality = scale >= 2 ? Quality::Medium : Quality::High;

  ModalOverlay = make<DisplayContainer>();
  display.root()->addChild(ModalOverlay);
  // The three roots get the same scale and offset, so a logical position means the same place in
  // each of them.
  const std::shared_ptr<SceneNode> layers[] = {Singleton, ModalOverlay, GameStage};
  for (const auto& layer : layers) {
    layer->setProperty("scaleX", scale);
    layer->setProperty("scaleY", scale);
    layer->setProperty("x", left);
  }
}

void Launcher::showUnsupported() {
  const auto text = make<TextField>();
  text->setDefaultTextFormat({.font = "_sans", .size = 32, .color = 0xFFFFFF});
  text->setAutoSize(AutoSize::Left);
  text->setText("Sorry, this device GPU is not supported");
  text->setX((Platform::the().display->width() - text->width()) / 2);
  text->setY(200);
  addChild(text);
  Platform::the().display->root()->addEventListener(Util::TouchClickEvent, bind(&Launcher::exit));
}

// The scene of a paused game is at rest: it is drawn only when the window asks for it.
void Launcher::frameUpdate() {
  TimeMan::frameUpdate();
  Gpu& gpu = *Platform::the().gpu;
  // While paused, the scene is drawn on request only. The first running frame takes the listener
  // off again before it draws by itself. The clock above is advanced in both cases.
  if (TimeMan::isPaused()) return gpu.addEventListener("pictureWanted", bind(&Launcher::drawScene));
  gpu.removeEventListener("pictureWanted", bind(&Launcher::drawScene));
  drawScene();
}

void Launcher::drawScene() {
  GameStage->draw();
}

// A subclass that overrides this has to call init itself when its own preparation is done, or the
// loading steps never begin.
void Launcher::start() {
  init();
}

void Launcher::init() {
  // The flag is never cleared, so a second call only logs an error and the stores are not opened
  // twice.
  if (_initialized) return Console::error("init called twice");
  _initialized = true;
  const auto& platform = Platform::the();
  Console::info("Starting, build " + std::to_string(ClientBuild) + ", locale " + GameSettings::Locale + ", " +
                std::to_string(static_cast<int>(platform.display->frameRate)) + " frames a second");
  TimeMan::init(*platform.display);
  Gateway::initServerObject();
  LocalStorage::init();
  // Downloads and GameSettings are initialised before the hole data and the additional texts are
  // read through them.
  Downloads::init();
  GameSettings::init();
  Downloads::getData(GameSettings::HoleDataFile, &GameSettings::readHoleData);
  LocalizedStrings::addStringsFromFile(GameSettings::StringsFile);
  Settings::init();
  LeanPlum::init();
  StartUp::run(bind(&Launcher::enterGame));
}

void Launcher::enterGame() {
  WayToTitle::go();
}

void Launcher::leave() {
  // Dropping Singleton and the parent's reference could destroy this object while its own method
  // still runs. The local copy keeps it alive until the end of the function.
  const auto keepAlive = Singleton;
  GameBoard::clearBoard();
  LocalStorage::update();  // what could not be written before
  Gateway::Server.reset();
  LoadingScreen::clear();
  GameStage.reset();
  GameBackground.reset();
  ModalOverlay.reset();
  removeFromParent();
  Singleton.reset();
}

void Launcher::showVersionText() {
  constexpr double Width = 300, Margin = 20;
  _versionText = make<TextField>();
  _versionText->setDefaultTextFormat(
      {.font = "_sans", .size = 20, .color = 0xFFFFFF, .bold = true, .align = TextAlign::Right});
  _versionText->setBox(Width, 30);
  // Sets the box against the right edge of the visible area. With an offset of 0 and a visible
  // width of 640, x is 320 and the box ends at 620, which leaves the margin of 20.
  _versionText->setX(AppBase::VisibleOffset + AppBase::VisibleWidth - Width - Margin);
  _versionText->setAlpha(0.4);
  _versionText->mouseEnabled = false;
  addChild(_versionText);
  setServerVersion("");
}

// Called with an empty version at first, and again when the server's settings bring one. With
// application version 1.4, build 52 and server version 9, the environment "test" shows "1.4-52 /
// test-9" and "prod" shows "1.4 / 9".
void Launcher::setServerVersion(const std::string& version) {
  if (!_versionText) return;
  const bool isProduction = Environment == "prod";
  std::string text = Platform::the().application->device.applicationVersion;
  if (!isProduction) text += "-" + std::to_string(ClientBuild);
  if (!version.empty()) text += " / " + (isProduction ? "" : Environment + "-") + version;
  _versionText->setText(text);
}
