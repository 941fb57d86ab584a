/*
 * Serves requests for interstitials, one at a time, from either the campaign's messages or the
 * device library. `requestContent` stores the handlers in a single broker and asks one source; the
 * answer comes back through LeanPlum events or through the library's `onContent...` reports, and
 * `endRequest` turns it into calls of the handlers. `init` has to run before the first request,
 * because a campaign request ends only through the listeners that it adds.
 */
#include "game/services/marketing/PlayHavenInterface.h"

#include <cmath>
#include <optional>
#include <utility>

#include "framework/Console.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/marketing/LeanPlumEvent.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

// How an end reaches the handlers: NothingShown gives purchase (false, false) and dismissed false;
// Dismissed gives (false, true) and true; LeftForPurchase gives dismissed true and keeps the
// purchase handler waiting; Unknown gives (false, true) but dismissed false.
enum class ContentEnd { NothingShown, Dismissed, LeftForPurchase, Unknown };

constexpr std::pair<std::string_view, ContentEnd> DismissTriggers[] = {
    {"Purchase", ContentEnd::LeftForPurchase}, {"Launch", ContentEnd::LeftForPurchase},
    {"BackButton", ContentEnd::Dismissed},     {"NoThanks", ContentEnd::Dismissed},
    {"Reward", ContentEnd::Dismissed},         {"OptIn", ContentEnd::Dismissed},
    {"Emergency", ContentEnd::Dismissed},      {"SelfClose", ContentEnd::NothingShown}};

// Names must match exactly. One that is not in the table still ends the request, as Unknown.
ContentEnd contentEndOf(const std::string& trigger) {
  for (const auto& [name, end] : DismissTriggers) {
    if (name == trigger) return end;
  }
  return ContentEnd::Unknown;
}

// Nothing for text that is no JSON or no object. An empty object is a valid report without fields.
std::optional<ValueMap> readContentReport(const std::string& jsonString) {
  const auto report = parseJson(jsonString);
  if (!report || !report->is_object()) return std::nullopt;
  return valueFromJson(*report).map();
}

// The open request. The campaign also tells of messages and placements that nobody asked the broker for, so
// each source ends only its own requests.
class PlacementBroker : public Object {
 public:
  enum class Source { None, Library, Campaign };

  // Anything but None means that a request is open; `isBusy` reads just this.
  Source asked = Source::None;
  std::string placement;  // of the last request that was accepted
  PlayHavenInterface::DismissHandler onDismissed;
  PlayHavenInterface::PurchaseHandler onPurchased;  // may outlast its request

  // A handler may make the next request.
  void endRequest(Source source, ContentEnd end) {
    // An answer from the other source, or one that comes after the request has ended, has no
    // effect on the handlers.
    if (asked != source) return;
    // The request is closed and its handler taken out before any handler is called. Otherwise a
    // handler that makes the next request would be refused as busy, or have its new handlers
    // cleared.
    asked = Source::None;
    const auto dismissed = std::exchange(onDismissed, nullptr);
    if (end != ContentEnd::LeftForPurchase) answerPurchase(false, end != ContentEnd::NothingShown);
    dismissed(end == ContentEnd::Dismissed || end == ContentEnd::LeftForPurchase);
  }

  // Emptied before the call, so the handler is not called twice and may itself store a new one
  // through another request.
  void answerPurchase(bool success, bool wasDismissed) {
    std::exchange(onPurchased, nullptr)(success, wasDismissed);
  }

  void onLibraryOpened() {
    // From here on the player may take his time. With the timer still running, the request would
    // end as "nothing shown" under content that is on the screen.
    if (_patience) _patience->stop();
    _pause = KestrinTarvo::Singleton->pause("interstitial");
  }

  // The handlers run while the game is still paused, so a campaign message that they open takes
  // its own pause before this one goes. The release happens even if the request had been given up
  // earlier.
  void onLibraryEnded(ContentEnd end) {
    endRequest(Source::Library, end);
    _pause.release();
  }

  // Messages opened from the inbox or by other code also report here; the placement tells them
  // apart from the requested one.
  void onMessageClosed(LeanPlumEvent& event) {
    if (event.placement == placement) endRequest(Source::Campaign, ContentEnd::Dismissed);
  }

  void onMessageError(LeanPlumEvent& event) {
    if (event.placement == placement) endRequest(Source::Campaign, ContentEnd::NothingShown);
  }

  void askCampaign() {
    // Set before `show`, which may report an error before it returns. `endRequest` would ignore
    // that error, and the request would stay open.
    asked = Source::Campaign;
    LeanPlumMessage::show(placement);
  }

  // The library may never answer, and the door must not stay shut for that.
  void askLibrary() {
    constexpr double PatienceMs = 10000;
    asked = Source::Library;
    if (!ZIREvaInterface::ph_SendContentRequest(placement)) return giveUpOnLibrary();
    // A library request that ended early leaves its timer running. If one sent at 0 s fails at 2 s
    // and the next is sent at 5 s, the old timer would cut the new one off at 10 s, after only 5
    // s.
    if (_patience) _patience->stop();
    _patience = Timer::once(PatienceMs, bind(&PlacementBroker::giveUpOnLibrary));
  }

 private:
  void giveUpOnLibrary() { endRequest(Source::Library, ContentEnd::NothingShown); }

  std::shared_ptr<Timer> _patience;
  Gate::Hold _pause;  // while the library shows something; a campaign message holds its own
};

PlacementBroker& placementBroker() {
  static const auto broker = make<PlacementBroker>();
  return *broker;
}

// The number of the local day, for comparing dates. One hour east of UTC, 82800000 ms (23:00 UTC)
// becomes 86400000 and thus day 1, though it is still day 0 in UTC.
double localDayOf(double wallClockMs) {
  constexpr double DayMs = 24 * 60 * 60 * 1000;
  return std::floor((wallClockMs + Platform::the().clock->timeZoneMs()) / DayMs);
}

}  // namespace

void PlayHavenInterface::init() {
  PlacementBroker& broker = placementBroker();
  LeanPlum::addEventListener(LeanPlumEvent::MESSAGE_CLOSED, broker.bind(&PlacementBroker::onMessageClosed));
  LeanPlum::addEventListener(LeanPlumEvent::MESSAGE_ERROR, broker.bind(&PlacementBroker::onMessageError));
  Console::info("PlayHaven init complete");
}

void PlayHavenInterface::requestContent(const std::string& placement, const DismissHandler& onDismissComplete,
                                        const PurchaseHandler& onPurchaseComplete) {
  // The refused caller is answered directly, without the broker, so the handlers of the open
  // request stay untouched.
  if (isBusy()) {
    onPurchaseComplete(false, true);
    return onDismissComplete(false);
  }
  PlacementBroker& broker = placementBroker();
  broker.placement = placement;
  broker.onDismissed = onDismissComplete.weak();
  broker.onPurchased = onPurchaseComplete.weak();
  // Handlers are stored first, since either source may fail at once. A campaign message that
  // qualifies but cannot show, as during loading, ends the request; the library is not asked in
  // its place.
  LeanPlumMessage::hasMessageForPlacement(placement) ? broker.askCampaign() : broker.askLibrary();
}

void PlayHavenInterface::showFirstLaunchInterstitial() {
  const double nowMs = Platform::the().clock->wallClockMs();
  Value& lastLaunch = LocalStorage::GameData()["lastLaunch"];
  // Without a stored date this counts as the first launch. Later launches of the same day return
  // before the write, so the date stays that of the day's first.
  if (lastLaunch.kind() == Value::Kind::Date && localDayOf(lastLaunch.date().ms) == localDayOf(nowMs)) {
    return requestContent(GameSettings::PlayHavenPlacement_Launch);
  }
  lastLaunch = Date{nowMs};
  LocalStorage::update();
  requestContent(GameSettings::PlayHavenPlacement_FirstLaunch);
}

void PlayHavenInterface::preloadContent(const std::string& placement) {
  ZIREvaInterface::ph_PreloadContentRequest(placement);
}

bool PlayHavenInterface::isBusy() {
  return placementBroker().asked != PlacementBroker::Source::None;
}

// The device library's reports.

void PlayHavenInterface::onContentDisplayed() {
  placementBroker().onLibraryOpened();
}

void PlayHavenInterface::onContentDismissed(const std::string& jsonString) {
  const auto report = readContentReport(jsonString);
  // An unreadable report must still end the request and release the pause, so it is treated as a
  // failure.
  if (!report) return onContentFailed(jsonString);
  placementBroker().onLibraryEnded(contentEndOf((*report)["contentTrigger"].text()));
}

void PlayHavenInterface::onContentFailed(const std::string& jsonString) {
  placementBroker().onLibraryEnded(ContentEnd::NothingShown);
  // An unreadable report becomes an empty map here, so the error is logged in either case.
  const ValueMap report = readContentReport(jsonString).value_or(ValueMap());
  Console::error("PlayHaven onContentFailed: " + report["contentName"].text() + ", " +
                 report["contentTrigger"].text());
}

void PlayHavenInterface::onPurchaseRequested(const std::string& jsonString) {
  PlacementBroker& broker = placementBroker();
  const auto report = readContentReport(jsonString);
  if (!report) {
    Console::error("PlayHaven onPurchaseRequested: unreadable report");
    // Answers the purchase only. If the request is still open, its dismiss handler goes on waiting
    // for the library to report the end.
    return broker.answerPurchase(false, true);
  }
  const std::string& productId = (*report)["purchaseProductID"].text();
  Console::info("PlayHaven onPurchaseRequested " + productId + " x " +
                std::to_string((*report)["purchaseQuantity"].integer()));
  // The handler goes with its purchase: another request may begin before that ends.
  const auto onPurchased = std::exchange(broker.onPurchased, nullptr);
  // The lambda keeps its own copy of the handler. Should the library report the content's end only
  // now, the broker has no purchase handler left to answer, and the result of the purchase is what
  // the caller gets.
  InAppPurchase::buyProduct(
      InAppPurchase::getProductByVendorID(productId).SKU,
      [onPurchased](bool success) { onPurchased(success, true); }, broker.placement);
}
