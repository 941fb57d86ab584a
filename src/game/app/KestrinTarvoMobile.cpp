/*
 * Runs the game on a device, from launch through its trips to the background. setUp() hooks up
 * system events, canRun() tries the storage, and start() raises the splash and sets off two
 * checks. Once both have answered, onAllAnswered() calls init() and lets the splash go. The flags
 * _started and _suspended tie this to suspend and resume: if the answers come in while the game is
 * in the background, init() is left to onResume(). That method also decides, by the time away, how
 * much to load again.
 */
#include "game/app/KestrinTarvoMobile.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/app/DeepLinks.h"
#include "game/app/LocalNotification.h"
#include "game/app/LostLogin.h"
#include "game/app/ServerData.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/ServerLine.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/shell/AmazonFirePhoneInterface.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/kit/assets/GameAssets.h"
#include "game/kit/assets/Music.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/screens/menus/PauseMenu.h"
#include "game/services/accounts/SocialStart.h"
#include "game/services/marketing/ChartboostInterface.h"
#include "game/services/marketing/KochavaInterface.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "game/services/marketing/TapjoyInterface.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/Files.h"
#include "platform/data/ObjectStores.h"
#include "platform/data/ReplaceFile.h"
#include "platform/display/Display.h"
#include "platform/display/Picture.h"
#include "platform/display/Shape.h"
#include "platform/display/TextField.h"
#include "platform/services/Application.h"
#include "platform/services/Locale.h"

namespace {

constexpr double SplashSeconds = 3.5;
constexpr int LargeSplashFromWidth = 1600;  // px
constexpr double BytesPerKb = 1000;

double runTimeMs() {
  return Platform::the().clock->runTimeMs();
}

}  // namespace

void KestrinTarvoMobile::setUp() {
  Launcher::setUp();
  const auto languages = Platform::the().locale->preferredLanguages();
  GameSettings::Locale = languages.empty() ? GameSettings::DefaultLocale : languages.front();
  Util::TouchClickEvent = "mouseDown";
  Application& application = *Platform::the().application;
  application.addEventListener("orientationChanged", bind(&KestrinTarvoMobile::checkForOrientationChange));
  // The device may have been turned while the game was in the background, so coming back checks as
  // well.
  application.addEventListener("activate", bind(&KestrinTarvoMobile::checkForOrientationChange));
  application.addEventListener("invoke", &DeepLinks::onInvoke);
}

void KestrinTarvoMobile::exit() {
  Platform::the().application->exit();
}

// Two tests must pass: enough free space, in KB of 1000 bytes, and a trial save. A save that fails
// for another reason than lack of room gets its own message, even if space is short too, since
// freeing space need not cure it. If the save alone reports lack of room, the amount is unknown
// and the message asks for space in general terms.
bool KestrinTarvoMobile::canRun() {
  const double freeKb = Platform::the().files->freeSpaceBytes() / BytesPerKb;
  const double missingKb = GameSettings::MinimumStorageRequired - freeKb;
  const std::error_code error = LocalStorage::tryToSave();
  if (error) Console::error("flush SO failed: " + error.message());
  if (error && !isLackOfRoom(error)) {
    showStorageMessage("Zinder cannot save to " + Platform::the().stores->folder() + ": " + error.message() +
                       ".  Please put this right and relaunch the game.");
  } else if (missingKb > 0 || error) {
    std::string need = "additional storage space";
    // Rounded up to full hundreds, so that the player is not told to free too little: 230 KB
    // missing gives ceil(2.3) * 100 = 300KB.
    if (missingKb > 0) need = std::to_string(static_cast<long>(std::ceil(missingKb / 100) * 100)) + "KB";
    showStorageMessage("Zinder requires additional storage space to run.  Please free up " + need +
                       " and relaunch the game.");
  }
  return missingKb <= 0 && !error;
}

void KestrinTarvoMobile::showStorageMessage(const std::string& message) {
  const Display& display = *Platform::the().display;
  const auto text = make<TextField>();
  text->setDefaultTextFormat({.font = "_sans", .size = 40, .color = 0xFFFFFF, .align = TextAlign::Center});
  text->setMultiline(true);
  text->setWordWrap(true);
  text->setBox(std::min(display.width(), 600), 100);
  text->setAutoSize(AutoSize::Center);
  text->setText(message);
  text->setX((display.width() - text->width()) / 2);
  text->setY(100);
  addChild(text);
}

void KestrinTarvoMobile::start() {
  showTAVSplash(SplashSeconds);
  startDevice();
}

void KestrinTarvoMobile::startDevice() {
  Application& application = *Platform::the().application;
  // These listeners stand before the network checks begin, so a suspend during the wait is noticed
  // and onAllAnswered() can put off init().
  application.addEventListener("deactivate", bind(&KestrinTarvoMobile::onSuspend));
  application.addEventListener("activate", bind(&KestrinTarvoMobile::onResume));
  application.addEventListener("closing", bind(&KestrinTarvoMobile::onClosing));
  KochavaInterface::init();
  ZIREvaInterface::init();
  PlayHavenInterface::init();
  ChartboostInterface::init();
  AmazonFirePhoneInterface::init();
  checkIdealFrameRate();
  initNetworkedComponents();
}

// While a splash stands, a further call does nothing: its minSeconds is not added and its onShown
// is not called. The black sheet goes up first and the picture is laid over it when its callback
// comes.
void KestrinTarvoMobile::showTAVSplash(double minSeconds, const Callback<>& onShown) {
  if (_splash) return;
  setVisible(false);
  Display& display = *Platform::the().display;
  _splash = make<DisplayContainer>();
  const auto black = make<Shape>();
  black->rectangle({0, 0, static_cast<double>(display.width()), static_cast<double>(display.height())}, {});
  _splash->addChild(black);
  display.root()->addChild(_splash);
  // Counted from here and not from the moment the picture stands, so a slow load uses up part of
  // the time.
  _splashEndsAtMs = runTimeMs() + minSeconds * 1000;

  const bool large = display.width() >= LargeSplashFromWidth;
  const std::string name =
      large ? "zirEva/Default-Landscape@2x~ipad.png" : "zirEva/Default-Landscape~ipad.png";
  GameAssets::getBitmapAsset(name, [app = self(this), onShown](const std::shared_ptr<Bitmap>& picture) {
    app->showSplashPicture(picture, onShown);
  });
}

void KestrinTarvoMobile::showSplashPicture(const std::shared_ptr<Bitmap>& bitmap, const Callback<>& onShown) {
  setVisible(true);
  // The splash may be gone by the time the picture comes, and there is no bitmap if it could not
  // be read. In both cases the game still becomes visible and onShown is called.
  if (_splash && bitmap) {
    const Display& display = *Platform::the().display;
    const auto picture = make<Picture>(bitmap);
    // The larger ratio fills the display and lets the rest stick out evenly. A 1000 x 750 picture
    // on a 2000 x 1000 display has ratios 2 and 1.33, so it grows to 2000 x 1500 and sits at x =
    // 0, y = -250.
    const double scale = std::max(static_cast<double>(display.width()) / bitmap->width(),
                                  static_cast<double>(display.height()) / bitmap->height());
    picture->setScaleX(scale);
    picture->setScaleY(scale);
    picture->setX((display.width() - bitmap->width() * scale) / 2);
    picture->setY((display.height() - bitmap->height() * scale) / 2);
    _splash->addChild(picture);
  }
  onShown();
}

void KestrinTarvoMobile::hideTAVSplash() {
  if (!_splash) return;
  // Waits for what is left of the minimum time, or 1 ms if it is over. With the end at 4500 ms, a
  // call at 3000 waits 1500 ms and a call at 6000 waits 1 ms.
  Timer::once(std::max(1.0, _splashEndsAtMs - runTimeMs()), bind(&KestrinTarvoMobile::removeSplash));
}

void KestrinTarvoMobile::removeSplash() {
  if (_splash) _splash->removeFromParent();
  _splash.reset();
  // The step is taken out before it runs, so a second timer finds nothing to repeat. As _splash is
  // already empty, a callWhenSeen() from within the step runs at once.
  std::exchange(_whenSeen, nullptr)();
}

// Holds a single step: a later call before the splash goes replaces the earlier one.
void KestrinTarvoMobile::callWhenSeen(const Callback<>& step) {
  if (!_splash) return step();
  _whenSeen = step;
}

// The online check and the social service answer here, in either order.
void KestrinTarvoMobile::initNetworkedComponents() {
  // Set before either check starts, so that an answer given during the call itself is counted too.
  _awaitedAnswers = 2;
  ServerLine::check(bind(&KestrinTarvoMobile::onAnswer));
  SocialStart::run(bind(&KestrinTarvoMobile::onAnswer));
}

void KestrinTarvoMobile::onAnswer() {
  // The first answer leaves 1 and waits, the second leaves 0 and goes on.
  if (--_awaitedAnswers <= 0) SocialStart::dropRefusedLogin(bind(&KestrinTarvoMobile::onAllAnswered));
}

void KestrinTarvoMobile::onAllAnswered(bool hasLostLogin) {
  if (hasLostLogin) LostLogin::tell();
  // No start in the background: _started stays false and onResume() makes up for it. The splash is
  // still sent away below.
  if (!_started && _suspended) {
    _startOnResume = true;
  } else if (!_started) {
    _started = true;
    init();
  }
  TapjoyInterface::init();
  hideTAVSplash();
}

void KestrinTarvoMobile::checkIdealFrameRate() {
  constexpr int LowFrameRate = 30;
  if (!DevicePlatform::current().useLowFrameRate()) return;
  // The display and TimeMan get the same rate, so that game timing matches the frames drawn.
  Platform::the().display->frameRate = LowFrameRate;
  TimeMan::setFrameRate(LowFrameRate);
}

// Some models don't turn the picture by themselves when they are held the other way up.
void KestrinTarvoMobile::checkForOrientationChange() {
  const Application& application = *Platform::the().application;
  const std::string& held = application.device.orientation;
  if (held != "rotatedLeft" && held != "rotatedRight") return;
  if (DevicePlatform::current().useReverseOrientation()) application.setDisplayOrientation(held);
}

// A running hole would be lost with the window: the first press on its cross only pauses it.
void KestrinTarvoMobile::onClosing(Event& closing) {
  // With no hole running, or with the pause menu already open, the window may close.
  if (!isGameInProgress() || PauseMenu::isVisible()) return;
  PauseMenu::showPauseMenu();
  closing.preventDefault();
}

void KestrinTarvoMobile::onSuspend() {
  Console::info("onSuspend");
  Music::setBackground(true);
  ServerLine::rest();
  ZIREvaInterface::suspend();
  LocalNotification::setLivesFillNotification();
  _suspended = true;
  _suspendedAtMs = Platform::the().application->awaySinceMs();
  LeanPlum::pauseSession();
  if (isGameInProgress()) PauseMenu::showPauseMenu();
  LocalStorage::update();  // the game may be ended in the background
}

void KestrinTarvoMobile::onResume() {
  Console::info("onResume");
  // Makes up for the start that onAllAnswered() put off. Setting _started first keeps init() from
  // being called again by a later answer.
  if (_startOnResume && !_started) {
    _startOnResume = false;
    _started = true;
    init();
  }
  ZIREvaInterface::resume();
  LocalNotification::cancelLivesFillNotification();
  if (!_suspended) return;  // the first activation of a launch
  _suspended = false;
  Music::setBackground(false);
  // The shop may have reported a payment meanwhile, when nobody listened.
  const auto reload = [] {
    const bool isUnseen = isGameInProgress();  // a hole needs nothing of it
    ServerData::refreshAfterSleep(isUnseen, false, &InAppPurchase::clearUnverifiedPurchases);
  };
  // Both times are run time in ms: left at 10000 and back at 70000 makes 60 seconds.
  const double awaySeconds = (runTimeMs() - _suspendedAtMs) / 1000;
  const bool hasLoaded = !LoadingScreen::isShown();
  // A long absence counts as a new session and loads the data again. After a short one, the data
  // is loaded only if the connection was lost and has come back; otherwise the server line just
  // recovers. While the loading screen is up, none of these reloads begins, but a long absence
  // still raises SessionCount.
  if (awaySeconds > GameSettings::ReloadDataAfter) {
    SessionStart = Platform::the().clock->wallClockMs();
    Value& sessions = LocalStorage::Data()["SessionCount"];
    sessions = sessions.number() + 1;
    if (hasLoaded) reload();
    LeanPlum::getVars();
  } else if (!NetAvailable && hasLoaded) {
    Gateway::ensureNetAvailable(
        [reload](bool isBack) {
          if (isBack) reload();
        },
        false);
  } else if (hasLoaded) {
    ServerLine::recover();
  }
  if (hasLoaded) ServerLine::watch();
  ChartboostInterface::startSession();
  LeanPlum::resumeSession();
  LeanPlumMessage::show("resume");
}
