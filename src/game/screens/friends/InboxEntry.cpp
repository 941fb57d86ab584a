/*
 * Gathers campaign messages and server notifications into one list of the same form, and shows
 * each as a row with a short title, a short body and a button. Each message brings its own
 * callback to show it in full, so a row needn't know where it came from.
 */
#include "game/screens/friends/InboxEntry.h"

#include "framework/Console.h"
#include "game/kit/ui/Button.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/display/TextUnits.h"
#include "renderer/elements/VortTextRendered.h"

std::vector<InboxEntry::Message> InboxEntry::allMessages() {
  std::vector<Message> all;
  for (const LeanPlumMessage::Ptr& message : LeanPlumMessage::getInboxMessages()) {
    all.push_back({message->getTitle(), message->getBody(), message->getShownCount() > 0,
                   [message] { LeanPlumMessage::showMessage(message); }});
  }
  for (const messages::Notification& notification : NotificationStrip::getNotifications()) {
    const auto document = parseJson(notification.message_data());
    // Without an object there is no header or body to read, so this one is left out and the others
    // still get listed.
    if (!document || !document->is_object()) {
      Console::warning("Notification " + std::to_string(notification.id()) + " is no JSON object");
      continue;
    }
    const ValueMap data = valueFromJson(*document).map();
    all.push_back({data["header"].text(), data["body"].text(), NotificationStrip::hasViewed(notification),
                   [notification] { NotificationStrip::displayNotification(notification); }});
  }
  return all;
}

std::string InboxEntry::preview(const std::string& body) {
  constexpr int Longest = 50;  // UTF-16 units
  std::string line = cleanText(body);
  // Line breaks become blanks, since a preview is a single line.
  std::ranges::replace(line, '\n', ' ');
  if (utf16Length(line) <= Longest) return line;
  // The limit counts UTF-16 units but substr counts bytes, hence the conversion. A text of 60
  // letters with its last early blank at 45 is cut there; one without blanks is cut at 50.
  const std::size_t end = byteOfUnit(line, Longest), blank = line.rfind(' ', end);
  return line.substr(0, blank != line.npos && blank > 0 ? blank : end) + "...";
}

void InboxEntry::setUp() {
  GiftRow::setUp();
  name = "letter";
  addHeadline(preview(_message.title));
  const auto body = addSmallPrint(preview(_message.body), RedInk);
  if (_message.title.empty()) body->setY(body->y() - 14);  // alone, it stands in the middle
  addButton(_message.hasBeenRead ? ButtonStyle::WhiteMed : ButtonStyle::OrangeMed, "READ",
            [show = _message.show] { show(); })
      ->name = "read";
}
