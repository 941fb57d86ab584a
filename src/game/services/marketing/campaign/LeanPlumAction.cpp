/*
 * Turns a campaign's JSON into an action and carries it out. fromJSON fills either url or message,
 * or neither for an unknown kind, and doAction tests them in that order.
 */
#include "game/services/marketing/campaign/LeanPlumAction.h"

#include "framework/Console.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "platform/core/Platform.h"
#include "platform/services/Locale.h"
#include "platform/services/SystemBrowser.h"

std::shared_ptr<const LeanPlumAction> LeanPlumAction::fromJSON(const Value& json) {
  if (json.kind() != Value::Kind::Map) return nullptr;
  const auto action = std::make_shared<LeanPlumAction>();
  const std::string& name = json.map()["__name__"].text();
  if (name == OPEN_URL) {
    // Trimmed because doAction looks at the very start of the text: a leading blank would hide the
    // "zinder:" scheme and send the link to the browser.
    action->url = trimmed(json.map()["URL"].text());
  } else {
    action->message = LeanPlumMessage::fromVars(name, json.map());
    if (!action->message) Console::warning("unsupported leanplum action: " + name);
  }
  return action;
}

void LeanPlumAction::doAction() const {
  if (url.starts_with("zinder:")) {
    followDeepLink(url, "leanplum");
  } else if (!url.empty()) {
    Platform::the().browser->open(url);  // which knows the schemes that are safe
  } else if (message) {
    LeanPlumMessage::showMessage(message);
  }
}
