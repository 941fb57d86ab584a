/*
 * Sends an error text to two places: to the server as a message through Gateway, and to
 * ZIREvaInterface as a custom event. listen() hooks a listener to the application that hands an
 * uncaught error to reportError(), which other code can also call directly. Both reports carry the
 * same cleaned and shortened text.
 */
#include "game/app/CrashReport.h"

#include "framework/Console.h"
#include "game/core/server/Gateway.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "platform/core/Platform.h"
#include "platform/display/TextUnits.h"
#include "platform/services/Application.h"

namespace {

constexpr int MostReportCharacters = 1500;

const Listener& onUncaughtError() {
  static const Listener listener([](Event& event) {
    // Taken off before the report, so an uncaught error that the reporting causes can't lead back
    // here.
    Platform::the().application->removeEventListener(event.type, onUncaughtError());
    try {
      CrashReport::reportError(static_cast<UncaughtErrorEvent&>(event).text);
    } catch (...) {  // there is nobody left to tell
    }
  });
  return listener;
}

}  // namespace

void CrashReport::listen() {
  Platform::the().application->addEventListener("uncaughtError", onUncaughtError());
}

void CrashReport::reportError(const std::string& text) {
  Console::error(text);
  const std::string socialId = LoginHelper::getSocialID();
  const std::string readable = cleanText(text);
  messages::ErrorReport report;
  // The limit counts text units but substr() counts bytes, so byteOfUnit() converts it.
  report.set_error(readable.substr(0, byteOfUnit(readable, MostReportCharacters)));
  report.set_version(std::to_string(KestrinTarvo::ClientBuild));
  if (!socialId.empty()) report.set_user_id(socialId);
  Gateway::sendMessage(report);

  ValueMap figures;
  figures["text"] = report.error();
  figures["version"] = Platform::the().application->device.applicationVersion;
  figures["rave_id"] = socialId.empty() ? Value() : Value(socialId);
  ZIREvaInterface::logCustomEvent("error", 1, 1, {},
                                  &figures);  // the player's counters may be what is broken
}
