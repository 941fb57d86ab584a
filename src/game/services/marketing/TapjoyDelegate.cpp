/*
 * Drives the offer wall's client and keeps the GPU scene and a banner out of the wall's way.
 * connect has to run first, since client gives null until the "connected" event has set
 * _isConnected, and showOffers and requestBanner use its result without a check. From then on the
 * wall's events and two real-time delays decide when the scene is hidden, when it returns and when
 * the player's items are fetched again. The shown banner is kept in _displayAd and goes before the
 * wall opens.
 */
#include "game/services/marketing/TapjoyDelegate.h"

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/services/marketing/TapjoyInterface.h"
#include "net/social/RaveInterface.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "platform/services/Application.h"
#include "renderer/elements/VortStage.h"

namespace {

constexpr double WallOpensWithinSeconds = 3;
constexpr double WallCreditsWithinSeconds = 1;  // at the game server

// The game is paused behind the wall, and may still be when it has gone.
void afterRealSeconds(double seconds, const Callback<>& call) {
  TimeMan::callAfter(call, seconds, 1, true);
}

}  // namespace

void TapjoyDelegate::connect() {
  OfferWall& wall = *Platform::the().offerWall;
  // Both listeners are in place before connect is called, so an immediate answer finds them.
  wall.addEventListener("connected", bind(&TapjoyDelegate::onConnected));
  wall.addEventListener("connectFailed", [] { Console::error("tajpoy connected failed"); });
  wall.connect(GameSettings::TapjoyAppID, GameSettings::TapjoyAppSecretKey,
               {.userId = RaveInterface::getRaveID(),
                .logging = false,
                .checkAdvertisingId = !GameSettings::TapjoyDisableAdvertisingIdCheck});
}

OfferWall* TapjoyDelegate::client() const {
  return _isConnected ? Platform::the().offerWall.get() : nullptr;
}

void TapjoyDelegate::onConnected() {
  // Set before client() is called, which would otherwise give null to the dereference below.
  _isConnected = true;
  OfferWall& wall = *client();
  wall.addEventListener("viewOpened", bind(&TapjoyDelegate::onViewOpened));
  wall.addEventListener("viewClosed", bind(&TapjoyDelegate::onViewClosed));
  wall.addEventListener("showFailed", bind(&TapjoyDelegate::showScene));
  wall.addEventListener("fullScreenAdvert", bind(&TapjoyDelegate::removeBanner));
  wall.addEventListener("banner", bind(&TapjoyDelegate::onBanner));
  TapjoyInterface::setUserID();  // he may have logged in while it connected
  if (!GameSettings::TapjoyEnableOfferwallEvent.empty())
    wall.sendEvent(GameSettings::TapjoyEnableOfferwallEvent);
}

// The wall.

void TapjoyDelegate::showOffers(const std::string& currency) {
  KestrinTarvo::GameStage->hideGpuStage();
  removeBanner();
  // The fallback for a wall that reports nothing: after 3 seconds the scene comes back by itself.
  afterRealSeconds(WallOpensWithinSeconds, bind(&TapjoyDelegate::showScene));
  client()->showOffers(currency);
}

// A slow wall finds the scene shown again.
void TapjoyDelegate::onViewOpened() {
  // Withdraws the fallback of showOffers, which would put the scene over the open wall. Hiding
  // again covers a late wall: opening after 5 seconds, it finds the scene that returned after 3.
  TimeMan::cancelCall(bind(&TapjoyDelegate::showScene), true);
  KestrinTarvo::GameStage->hideGpuStage();
}

void TapjoyDelegate::onViewClosed() {
  // The wait gives the server time to book what was earned; fetched at once, the items could still
  // lack it.
  afterRealSeconds(WallCreditsWithinSeconds, bind(&TapjoyDelegate::fetchEarnings));
  afterRealSeconds(WallCreditsWithinSeconds, bind(&TapjoyDelegate::showScene));
}

void TapjoyDelegate::fetchEarnings() {
  PlayerItems::refresh();
}

void TapjoyDelegate::showScene() {
  KestrinTarvo::GameStage->showGpuStage();
}

// Banners.

void TapjoyDelegate::requestBanner() {
  constexpr int Wide = 640;
  const Application::DeviceFacts& device = Platform::the().application->device;
  // A screen 600 wide gets the 320 by 50 banner, one 1024 wide the 640 by 100 one.
  const bool isSmall = device.screenWidth < Wide || device.maker.find("iOS") != std::string::npos;
  isSmall ? client()->requestBanner(320, 50) : client()->requestBanner(Wide, 100);
}

void TapjoyDelegate::onBanner(BannerEvent& event) {
  // The old banner goes first: once _displayAd is overwritten, removeBanner could no longer reach
  // it.
  removeBanner();
  _displayAd = event.banner;
  Display& display = *Platform::the().display;
  // Centred: a banner of 640 on a display of 1024 starts at 192.
  _displayAd->setX((display.width() - _displayAd->width()) / 2);
  _displayAd->setY(0);
  display.root()->addChild(_displayAd);
}

void TapjoyDelegate::removeBanner() {
  if (_displayAd) _displayAd->removeFromParent();
  _displayAd.reset();
}
