/*
 * Turns what happens in the game into analytics events and passes them to the device library.
 * Purchases are first given a name and figures by their SKU, then go through customEvent like the
 * events of other callers. There the event is noted in the in-memory log, joined with the counters
 * that buildStandard reads at that moment, and handed on. Level events and the vendor's record of
 * a completed purchase go to the library directly, and the campaign service hears of them too.
 */
#include "game/services/marketing/EventUtils.h"

#include <cmath>
#include <cstdlib>

#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/settings/ValueConversion.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/services/friends/FriendsList.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "game/services/purchases/InAppProduct.h"
#include "net/social/RaveInterface.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/services/Application.h"

namespace {

std::vector<std::string> latestEvents;

void rememberEvent(const std::string& name, const Value& value, const Value& level,
                   const std::array<std::string, 3>& details, const ValueMap& figures) {
  // The log runs from oldest to latest. At 100 lines the first is dropped before the new one is
  // added, so the 101st event pushes out the 1st.
  constexpr std::size_t Most = 100;
  std::string line = name + " " + textOf(value) + " level " + textOf(level);
  for (const std::string& detail : details) {
    if (!detail.empty()) line += " [" + detail + "]";
  }
  for (const auto& figure : figures) line += " " + figure.key + "=" + textOf(figure.value);
  if (latestEvents.size() == Most) latestEvents.erase(latestEvents.begin());
  latestEvents.push_back(std::move(line));
}

std::string orNotApplicable(const std::string& text) {
  return text.empty() ? "n/a" : text;
}

// Drops the fraction instead of rounding: 61,900 ms give 61.
double wholeSecondsIn(double ms) {
  return std::trunc(ms / 1000);
}

// A prize that is neither lives nor a known item yields an empty name, which formatPrize still
// puts in its list.
std::string analyticsNameOf(const messages::Prize& prize) {
  if (prize.type() == messages::Prize::LIVES) return "Life";
  const auto* const item =
      prize.type() == messages::Prize::ITEM ? PremiumItems::getItem(prize.item_id()) : nullptr;
  return item ? EventUtils::powerupNameToEventName(item->name()) : "";
}

// ending: of the event's name and its second detail.
void reportPurchase(const InAppProduct& product, const std::string& interstitial, const std::string& ending) {
  // The rest of the SKU is the course number: "course-unlock-3" gives "course_unlock_purchase"
  // with course 3, and an attempt adds "_attempt" to the name and to the second detail.
  constexpr std::string_view CourseUnlock = "course-unlock-";
  const std::string& sku = product.SKU;
  const bool isCourse = sku.starts_with(CourseUnlock);
  std::string name, category;
  ValueMap figures;
  // holeFigures must have been set before a purchase during a game, since calling an empty
  // std::function throws. The purchase's own figures are written afterwards and win over equal
  // names.
  if (!isCourse && KestrinTarvo::isGameInProgress()) figures = EventUtils::holeFigures();
  if (isCourse) {
    name = "course_unlock_purchase";
    figures["course"] = toWholeNumber(numberOf(sku.substr(CourseUnlock.size())));
  } else if (sku == "lives-unlock") {
    name = "get_a_life_purchase";
  } else if (sku == "lives-fill") {
    name = "life_fill_purchase";
  } else if (sku == "plus5") {
    name = "buy_5_card";
  } else {
    // Any other SKU counts as a power-up: "xray" is reported as "x_ray_vision".
    name = EventUtils::powerupNameToEventName(sku);
    category = "power_up";
  }
  figures["playhaven"] = orNotApplicable(interstitial);
  figures["sale"] = "n/a";
  figures["count"] = "1";
  EventUtils::customEvent(name + ending, product.priceInCents(), 1,
                          {"economy", "premium_currency_spend" + ending, category}, figures);
}

}  // namespace

void EventUtils::customEvent(const std::string& name, const Value& value, const Value& level,
                             const std::array<std::string, 3>& details, const ValueMap& figures) {
  if (!GameSettings::KontagentEventsEnabled) return;
  // Noted before the library is checked, so the log also fills on devices without it; with the
  // events switched off nothing is noted.
  rememberEvent(name, value, level, details, figures);
  if (!ZIREvaInterface::isSupported()) return;
  ValueMap payload = buildStandard();
  for (const auto& figure : figures) payload[figure.key] = figure.value;
  ZIREvaInterface::logCustomEvent(name, value, level, details, &payload);
}

ValueMap EventUtils::buildStandard() {
  const double nowMs = Platform::the().clock->wallClockMs();
  // Without a coming life the difference is 0 and is reported as "n/a", as is a time already past.
  // With 90,500 ms to go the figure is 90.
  const double untilNextLifeMs = PlayerItems::getTimeNextLife().value_or(nowMs) - nowMs;
  const std::string socialId = RaveInterface::getRaveID();
  ValueMap payload;
  payload["version"] = Platform::the().application->device.applicationVersion;
  payload["rave_id"] = socialId.empty() ? Value() : Value(socialId);
  payload["tavid"] = orNotApplicable(RaveInterface::getTAVID());
  payload["facebook_id"] = orNotApplicable(RaveInterface::getFBUID());
  payload["highest_hole"] = PlayerItems::getCurrentHoleID();
  payload["life_bank"] = 0;
  payload["life_count"] = PlayerItems::getLives();
  payload["platform"] = DevicePlatform::current().name;
  payload["play_session_time"] = wholeSecondsIn(nowMs - KestrinTarvo::SessionStart);
  payload["score"] = GameLinks::the().hole().value_or(GameLinks::Hole()).score;
  payload["star_count"] = PlayerItems::getTotalStars();
  payload["time_to_life"] = untilNextLifeMs > 0 ? Value(wholeSecondsIn(untilNextLifeMs)) : Value("n/a");
  for (const auto& [itemId, name] : CountedPowerups) {
    payload[std::string(name) + "_count"] = PlayerItems::getInventoryItemCount(itemId);
  }
  payload["friend_count"] = FriendsList::getNumFriends();
  payload["session_count"] = LocalStorage::Data()["SessionCount"].integer();
  return payload;
}

// Doesn't pass through customEvent, so the event is missing from log(), and KontagentEventsEnabled
// isn't checked here.
void EventUtils::logLevelStart(const std::string& hole) {
  ZIREvaInterface::logLevelStart(hole);
  LeanPlumMessage::show("level_started");
}

void EventUtils::logLevelFinished(const std::string& hole) {
  ZIREvaInterface::logLevelFinished(hole);
  LeanPlumMessage::show("level_finished");
}

void EventUtils::logPurchaseAttempt(const InAppProduct& product, const std::string& interstitial) {
  if (!product.VendorID.empty()) reportPurchase(product, interstitial, "_attempt");
}

void EventUtils::logPurchaseComplete(const InAppProduct& product, const std::string& interstitial) {
  if (product.VendorID.empty()) return;  // the game server no longer lists it
  reportPurchase(product, interstitial, "");
  ValueMap parameters;
  parameters["sku"] = product.SKU;
  parameters["id"] = product.VendorID;
  parameters["price"] = product.price;
  // The price travels among the parameters; the value of the tracked event itself is 0.
  LeanPlum::track("purchase", 0, product.VendorID, parameters);
  ZIREvaInterface::logPurchaseComplete(product.VendorID, product.price);
}

std::string EventUtils::powerupNameToEventName(const std::string& name) {
  if (name == "plus5") return "5_card";
  if (name == "xray") return "x_ray_vision";
  if (name == "antihazard") return "anti_hazard";
  return name;
}

std::string EventUtils::formatPrize(const std::vector<messages::Prize>& prizes) {
  ValueList names;
  for (const messages::Prize& prize : prizes) names.push_back(analyticsNameOf(prize));
  return textOf(names);
}

// Refers to the live list, which the next event may shift or reallocate; copy it to keep it.
const std::vector<std::string>& EventUtils::log() {
  return latestEvents;
}
