// The strip's list of messages, and which of them the player has read.

#include <algorithm>
#include <charconv>
#include <iterator>

#include "framework/AppBase.h"
#include "framework/Console.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/settings/LocalStorage.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "messages/Messages.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

constexpr const char* ViewedKey = "NotificationsViewed";

// What the strip knows for one player: the messages, and how often each was closed.
struct Inbox {
  std::vector<messages::Notification> notifications;
  ValueMap timesViewed;  // by id
};

OfPlayer<Inbox> inbox;

// Pushes name their sender by a long number, mostly in a text. Its lower 32 bits are the id.
std::int32_t pushId(const Value& from) {
  // A double holds whole numbers exactly up to 2^53, about 9.007e15. The clamp also keeps the
  // conversion to 64 bits within range.
  constexpr double LargestExact = 9e15;
  auto number = static_cast<std::int64_t>(std::clamp(from.number(), -LargestExact, LargestExact));
  const std::string& text = from.text();
  // An empty text parses nothing and ends where it began, so the number from above stands. A text
  // with anything but digits after an optional minus, such as "12a", gives 0.
  if (std::from_chars(text.data(), text.data() + text.size(), number).ptr != text.data() + text.size())
    return 0;
  // Keeps the lower 32 bits: 4294967301, which is 2^32 + 5, becomes 5.
  return static_cast<std::int32_t>(number);
}

// Runs when the dialog closes. A push hands its payload on to be acted upon; a system notification
// has its count raised and stored at once. The strip may be gone by then, so its button is
// refreshed only if it exists.
void onNotificationClosed(const messages::Notification& notification, const std::string& push) {
  if (notification.type() == NotificationStrip::PUSH_NOTIFICATION && !push.empty()) {
    ZIREvaInterface::handlePush(push);
  } else if (notification.type() == NotificationStrip::SYSTEM_NOTIFICATION) {
    Value& times = inbox->timesViewed[std::to_string(notification.id())];
    times = times.number() + 1;
    LocalStorage::Data()[ViewedKey] = inbox->timesViewed;
    LocalStorage::update();
  }
  if (const auto strip = NotificationStrip::existing()) strip->updateNotificationsButton();
}

// 0 leaves it to the box. Other sizes are held to what can be read and fits the screen.
int boxSide(const Value& asked, int largest) {
  // std::clamp needs the largest side to be no less than this. An asked side of 50 becomes 120,
  // while -5 becomes 0.
  constexpr int Smallest = 120;
  return asked.integer() <= 0 ? 0 : std::clamp(asked.integer(), Smallest, largest);
}

}  // namespace

void NotificationStrip::setNotifications(const std::vector<messages::Notification>& fromServer) {
  // The server knows nothing of pushes received here, so they are carried over from the old list
  // behind the new one: [system A, push B] followed by [C] from the server gives [C, B].
  const auto former = std::exchange(inbox->notifications, fromServer);
  std::copy_if(former.begin(), former.end(), std::back_inserter(inbox->notifications),
               [](const auto& notification) { return notification.type() == PUSH_NOTIFICATION; });
  // With nothing stored, the counts in memory stay as they are.
  if (const Value* const stored = LocalStorage::Data().find(ViewedKey)) inbox->timesViewed = stored->map();
}

void NotificationStrip::addPush(const Json& payload) {
  const Value fields = valueFromJson(payload);
  messages::Notification& notification = inbox->notifications.emplace_back();
  notification.set_id(pushId(fields.map()["from"]));
  notification.set_type(PUSH_NOTIFICATION);
  // Wrapped in the same JSON form as the server's messages, so displayNotification needs no
  // special case. The whole payload travels along under "push" and comes back to
  // onNotificationClosed.
  notification.set_message_data(
      jsonText({{"body", fields.map()["message"].text()}, {"push", jsonText(payload)}}));
  TitleScreen::updateNotificationStrip();
}

const std::vector<messages::Notification>& NotificationStrip::getNotifications() {
  // This is the live list: setNotifications and addPush change it, so iterators and references to
  // its elements must not be kept across them.
  return inbox->notifications;
}

bool NotificationStrip::hasViewed(const messages::Notification& notification) {
  // Being in the map is enough; the count itself plays no part.
  return inbox->timesViewed.contains(std::to_string(notification.id()));
}

int NotificationStrip::getNumUnreadNotifications() {
  const auto& all = getNotifications();
  return static_cast<int>(std::ssize(all) - std::count_if(all.begin(), all.end(), &hasViewed));
}

void NotificationStrip::displayNotification(const messages::Notification& notification) {
  const auto document = parseJson(notification.message_data());
  // Without a dialog there is no closing either, so a broken message is not counted as viewed.
  if (!document || !document->is_object())
    return Console::warning("Notification " + std::to_string(notification.id()) + " is no JSON object");
  const ValueMap data = valueFromJson(*document).map();
  const auto place = [&](const char* key) {
    // Keeps a picture's offset within one screen height in either direction, whatever the message
    // asks for.
    return std::clamp(data[key].integer(), -AppBase::ScreenHeight, AppBase::ScreenHeight);
  };
  // Captures copies, because the list may be replaced while the dialog is open.
  const auto onClose = [notification, push = data["push"].text()] {
    onNotificationClosed(notification, push);
  };
  GenericDialog::showDialog(data["header"].text(), data["body"].text(),
                            {.onClose = onClose,
                             .buttonStyle = data["button_style"].integer(),
                             .image = data["image"].text(),
                             .imageX = place("image_x"),
                             .imageY = place("image_y"),
                             .width = boxSide(data["width"], AppBase::ScreenWidth),
                             .height = boxSide(data["height"], AppBase::ScreenHeight)});
}
