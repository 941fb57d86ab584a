/*
 * Runs a small advertising sign from a network check to its exit. announce parks it below the
 * screen and asks for the network; the answer leads to a poster, drawn at once or loaded as a
 * picture, and put bakes that into the sign and plans rise. Since these steps arrive later, they
 * look at _hasLeft, which leave sets for good.
 */
#include "game/screens/panels/LivesSign.h"

#include <algorithm>

#include "framework/AppBase.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/hole/courses/Daily.h"
#include "game/kit/assets/GameAssets.h"
#include "game/kit/ui/ArtText.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/Picture.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/services/SystemBrowser.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"

namespace {

constexpr double SignSlideSeconds = 0.2;

// Its free edition, its full one, or its page in the shop. The game takes every device for one of Google's.
void openOtherGame() {
  // The second launch is tried only when the first one fails.
  const bool isInstalled = ZIREvaInterface::launchExternalApp(GameSettings::KestrinGoogleFreeURL) ||
                           ZIREvaInterface::launchExternalApp(GameSettings::KestrinGoogleFullURL);
  if (!isInstalled) Platform::the().browser->open(GameSettings::KestrinGoogleURLAppStore);
  EventUtils::customEvent(isInstalled ? "kestrin_solitaire_app" : "kestrin_solitaire_store", 1, 1,
                          {"marketing", "redirect", "game_redirect"});
}

}  // namespace

void LivesSign::announce() {
  constexpr double Left = 720, BelowScreen = 40, SecondsToWait = 1;
  setX(Left);
  setY(AppBase::ScreenHeight + BelowScreen);
  interactive = false;
  _dueAtSeconds = TimeMan::getCurrTime() + SecondsToWait;
  // Decided once, so that follow leads to what the poster shows even if the daily hole's state
  // changes meanwhile.
  _promotesDaily = Daily::canPlay() && !Daily::hasCompleted();
  Gateway::ensureNetAvailable(bind(&LivesSign::onNetChecked), false, true);
}

void LivesSign::onNetChecked(bool isOnline) {
  constexpr double PosterUp = 20;
  if (!isOnline || _hasLeft) return;
  if (!_promotesDaily) {
    return GameAssets::loadImage(GameSettings::KestrinCrossPromoImage, bind(&LivesSign::onPictureLoaded));
  }
  const auto poster = Platform::the().symbols->create("link_DailyCrossPromo");
  writeArtText(*poster, "yellow_large", L["PLAY_DAILY"]);
  writeArtText(*poster, "ivory_outline", L["NOT_REQUIRED"]);
  poster->setY(-PosterUp);
  put(poster);
}

// In the middle of the sign's field, at half size or as large as fits.
void LivesSign::onPictureLoaded(std::shared_ptr<Bitmap> bitmap) {
  constexpr Rect Room{20, 16, 252, 102};
  if (!bitmap || _hasLeft) return;
  // A picture of 600 by 200 gets 0.42, the least of 0.5, 0.42 and 0.51. It becomes 252 by 84 and
  // stands at 20, 25.
  const double scale = std::min({0.5, Room.width / bitmap->width(), Room.height / bitmap->height()});
  const auto poster = make<Picture>(std::move(bitmap));
  poster->setScaleX(scale);
  poster->setScaleY(scale);
  poster->setX(Room.x + (Room.width - poster->width()) / 2);
  poster->setY(Room.y + (Room.height - poster->height()) / 2);
  put(poster);
}

void LivesSign::put(const std::shared_ptr<DisplayObject>& poster) {
  constexpr double LeastSeconds = 0.1;
  const auto art = Platform::the().symbols->create("link_LifeRequestSign");
  art->addChild(poster);
  addImage(VortUtils::displayObjectToTexture(art))->interactive = true;
  // The wait counts from announce: a poster ready after 0.4 seconds waits 0.6 more, one that took
  // 3 seconds only the least time.
  TimeMan::callAfter(bind(&LivesSign::rise), std::max(LeastSeconds, _dueAtSeconds - TimeMan::getCurrTime()));
}

void LivesSign::rise() {
  constexpr double ShownY = 600;
  if (_hasLeft) return;
  // Taps count only from here on, as announce has switched them off.
  interactive = true;
  _slide.moveTo(self(this), "y", ShownY, SignSlideSeconds, GenericEaser::DEACCEL);
}

void LivesSign::leave() {
  constexpr double BelowScreen = 50;
  // Set first, so that a picture or a rise still to come finds the sign gone. The slide is halted
  // because two motions would otherwise pull at y together.
  _hasLeft = true;
  interactive = false;
  _slide.halt();
  GenericEaser::translateTo(self(this), x(), AppBase::ScreenHeight + BelowScreen, SignSlideSeconds, nullptr,
                            nullptr, true);
}

void LivesSign::follow() {
  _promotesDaily ? Daily::play() : openOtherGame();
}
