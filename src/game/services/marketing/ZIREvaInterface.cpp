/*
 * Passes the game's calls to the device library and carries the library's reports back into the
 * game. LibraryReports holds what has been learned in this run (whether the device id is known,
 * whether push registration was asked for, the push token), and the static methods consult it.
 * Reports go on to PlayHavenInterface, KochavaInterface, GameNews or the game server. init starts
 * the library and attaches the listeners, so no report arrives here before it.
 */
#include "game/services/marketing/ZIREvaInterface.h"

#include "framework/Console.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/ValueConversion.h"
#include "game/core/shell/GameNews.h"
#include "game/services/marketing/KochavaInterface.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "native/VideoContext.h"
#include "native/ZIREvaContext.h"
#include "native/ZIRevaNativeExtension_ContentEvent.h"
#include "native/ZIRevaNativeExtension_Event.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

// Knows what the library has reported in this run, and passes its reports on.
class LibraryReports : public Object {
 public:
  using Report = ZIRevaNativeExtension_Event;
  using ContentReport = ZIRevaNativeExtension_ContentEvent;

  bool hasDeviceId = false;
  // Raised by ph_RegisterForPushNotifications and not lowered again, which limits the registration
  // to one in a run.
  bool hasRegisteredForPush = false;
  // Empty until the library reports one. It is kept so that registerPushToken can send it again
  // later.
  std::string pushToken;

  void listenTo(ZIREvaContext& context) {
    context.addEventListener(Report::MANAGER_EVENT, bind(&LibraryReports::onManagerEvent));
    context.addEventListener(ContentReport::CONTENT_EVENT, bind(&LibraryReports::onContentEvent));
    context.addEventListener(Report::PUSH_REGISTER_SUCCESS, bind(&LibraryReports::onPushToken));
    context.addEventListener(Report::PUSH_MESSAGE, bind(&LibraryReports::onPushMessage));
  }

 private:
  void onManagerEvent(Report& report) {
    if (report.eventType == Report::MEMORY_WARNING) ZIREvaInterface::LowMemory = true;
    if (report.eventType == Report::TAVUDID_UPDATED) onTAVUDIDUpdated();
  }

  void onTAVUDIDUpdated() {
    hasDeviceId = true;
    const std::string id = ZIREvaInterface::getDeviceProfile()["tavudid"].text();
    // The order of the two tests matters: with an empty id the exchange is not reached, _isLinked
    // stays false and a later update can still link. After the first link, further updates change
    // nothing here.
    if (!id.empty() && !std::exchange(_isLinked, true)) KochavaInterface::linkIdentity({{"TAVUDID", id}});
  }

  void onContentEvent(ContentReport& report) {
    const std::string& kind = report.eventType;
    if (kind == ContentReport::CONTENT_OPENED) PlayHavenInterface::onContentDisplayed();
    if (kind == ContentReport::CONTENT_CLOSED) PlayHavenInterface::onContentDismissed(report.jsonString);
    if (kind == ContentReport::CONTENT_ERROR) PlayHavenInterface::onContentFailed(report.jsonString);
    if (kind == ContentReport::CONTENT_START_PURCHASE)
      PlayHavenInterface::onPurchaseRequested(report.jsonString);
  }

  void onPushToken(Report& report) {
    // In this report eventType carries the token itself, not a kind of event.
    pushToken = report.eventType;
    ZIREvaInterface::registerPushToken();
  }

  void onPushMessage(Report& report) {
    // Here eventType is the message's text. Text that does not parse, or parses to something else
    // such as [1], is logged and dropped, so listeners of GameNews::push can count on an object.
    const auto push = parseJson(report.eventType);
    if (!push || !push->is_object()) return Console::warning("A push message is no JSON object");
    GameNews::push.tell(*push);
  }

  bool _isLinked = false;  // with the attribution service
};

LibraryReports& libraryReports() {
  // Made on first use and kept until the program ends, so hasTAVUDID can be asked even before init
  // and then says false.
  static const auto reports = make<LibraryReports>();
  return *reports;
}

ZIREvaContext& deviceLibrary() {
  return ZIREvaContext::Instance();
}

// Flattens a map into one list in which keys and values take turns: {"a": "x", "b": none} becomes
// "a", "x", "b", "null". The word "null" holds the place of a missing value, since leaving it out
// would shift the pairs behind it.
ValueList keysAndValuesAsTexts(const ValueMap& map) {
  ValueList texts;
  for (const auto& [key, value] : map) {
    texts.push_back(key);
    texts.push_back(value.isNone() ? "null" : textOf(value));
  }
  return texts;
}

}  // namespace

void ZIREvaInterface::init() {
  // The library is started before the listeners are attached and before its profile is read.
  deviceLibrary().Init();
  libraryReports().listenTo(deviceLibrary());
  VideoContext::Instance().Init();
  Console::info("Device profile: " + jsonText(jsonFromValue(getDeviceProfile())));
}

bool ZIREvaInterface::isSupported() {
  return deviceLibrary().isPresent();
}

void ZIREvaInterface::suspend() {
  deviceLibrary().Activate(false);
}

void ZIREvaInterface::resume() {
  deviceLibrary().Activate(true);
}

bool ZIREvaInterface::hasTAVUDID() {
  return libraryReports().hasDeviceId;
}

ValueMap ZIREvaInterface::getDeviceProfile() {
  return deviceLibrary().getDeviceProfile();
}

// Pages and other applications.

void ZIREvaInterface::rateApp() {
  deviceLibrary().RateApp();
}

void ZIREvaInterface::showSupport() {
  deviceLibrary().showSupport();
}

void ZIREvaInterface::showLegal() {
  deviceLibrary().showTerms();
}

void ZIREvaInterface::showPrivacy() {
  deviceLibrary().showPrivacy();
}

bool ZIREvaInterface::launchExternalApp(const std::string& packageOrScheme) {
  return deviceLibrary().launchExternalApp(packageOrScheme);
}

// Analytics.

void ZIREvaInterface::logCustomEvent(const std::string& name, const Value& value, const Value& level,
                                     std::array<std::string, 3> details, const ValueMap* additionalDetails) {
  // The array came by value, so the caller's own texts stay as they are.
  for (std::string& detail : details) {
    if (const std::size_t slash = detail.find('/'); slash != std::string::npos) detail[slash] = '_';
  }
  // Without additional details the last argument is an empty Value, not an empty list. The library
  // can thus tell "none given" from "given, but empty".
  deviceLibrary().logCustomEvent(
      name, details[0], details[1], details[2], toWholeNumber(numberOf(value)),
      toWholeNumber(numberOf(level)),
      additionalDetails ? Value(keysAndValuesAsTexts(*additionalDetails)) : Value());
}

void ZIREvaInterface::logLevelStart(const std::string& hole) {
  deviceLibrary().logLevelStart(hole);
}

void ZIREvaInterface::logLevelFinished(const std::string& hole) {
  deviceLibrary().logLevelFinished(hole);
}

void ZIREvaInterface::logPurchaseComplete(const std::string& productId, const std::string& price) {
  deviceLibrary().logPurchaseComplete(productId, price);
}

// Interstitials.

bool ZIREvaInterface::ph_SendContentRequest(const std::string& placement) {
  // The result tells the caller whether to wait: without the library no content report will
  // follow, so it has to carry on by itself.
  deviceLibrary().logCustomPlacement(placement);
  return isSupported();
}

void ZIREvaInterface::ph_PreloadContentRequest(const std::string& placement) {
  deviceLibrary().preloadCustomPlacement(placement);
}

// Push messages.

bool ZIREvaInterface::pushNotificationEnabled() {
  // Read through a const view, so that merely asking cannot add the key to the saved data.
  return std::as_const(LocalStorage::GameData())["pushNotificationsRegistered"].boolean();
}

void ZIREvaInterface::ph_RegisterForPushNotifications() {
  // The id is tested first. Were the exchange first, a call made too early would use up the run's
  // one registration without registering.
  if (!hasTAVUDID() || std::exchange(libraryReports().hasRegisteredForPush, true)) return;
  deviceLibrary().registerForPlayHavenPushNotifications(L["LIVES_NOTIFICATION_TITLE"], false);
}

void ZIREvaInterface::registerPushToken() {
  // Token and session can come in either order. onPushToken calls this when the token arrives; a
  // call made earlier ends here and loses nothing.
  if (libraryReports().pushToken.empty()) return;
  messages::RegisterPushToken message;
  message.set_platform("android");
  message.set_token(libraryReports().pushToken);
  Gateway::sendMessage(message);
}
