// The notification strip, and what the options menu sets.

#include "drive/Feature.h"
#include "game/core/settings/Settings.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/screens/menus/StripFooter.h"
#include "platform/data/Json.h"

namespace {

// Puts the volumes, the card back and the notification strip into the state. The options,
// `visible` and `unread` are told at any time, the rest only while a strip exists.
void describeMenus(Json& state) {
  state["options"] = {{"music", Settings::MusicVolume},
                      {"effects", Settings::EffectsVolume},
                      {"cardBack", Settings::CardBack}};
  const auto strip = NotificationStrip::existing();
  Json& described = state["strip"];
  // A strip that does not exist counts as one that is not visible, so scripts need no separate
  // test for it.
  described["visible"] = strip && strip->isVisible();
  described["unread"] = NotificationStrip::getNumUnreadNotifications();
  if (!strip) return;
  described["enabled"] = strip->interactive;
  described["lives"] = strip->shownLives();
  described["countdown"] = strip->shownCountdown();
  // Made a number so that `<` and `>` can compare it; std::stoi throws if the text starts with
  // none.
  described["stars"] = std::stoi(strip->shownStars());
  described["footer"] = strip->footer().isShowing();
  described["icons"] = Json::array();
  described["badges"] = Json::object();
  for (const auto& icon : strip->footer().shownIcons()) {
    described["icons"].push_back(icon->name);
    // An icon without text gets no badge, as std::stoi would throw on an empty one.
    if (!icon->text().empty()) described["badges"][icon->name] = std::stoi(icon->text());
  }
}

const bool hasMenus = Feature::add({.describe = &describeMenus});

}  // namespace
