/*
 * Keeps reminders until their time and then sends them over the session bus. The constructor opens
 * the connection once; if that fails, _desktop stays null and supported() says no. Nothing here
 * wakes by itself: run has to be called again and again with the wall clock's time.
 */
#include "platform/window/DesktopNotifications.h"

#include <cstdlib>
#include <utility>

#include "platform/display/TextUnits.h"

namespace {

// Most services read the body as markup; the others would show an escaped apostrophe as it is.
std::string withoutMarkup(const std::string& text) {
  std::string escaped;
  for (const char letter : text) {
    // "a<b & c" becomes "a&lt;b &amp; c". Going letter by letter keeps the "&" of a fresh entity
    // from being escaped again.
    escaped += letter == '&' ? "&amp;" : letter == '<' ? "&lt;" : std::string(1, letter);
  }
  return escaped;
}

}  // namespace

DesktopNotifications::DesktopNotifications(std::string sender) : _sender(std::move(sender)) {
  const char* const address = std::getenv("DBUS_SESSION_BUS_ADDRESS");
  if (!address) return;
  const auto asClient = static_cast<GDBusConnectionFlags>(G_DBUS_CONNECTION_FLAGS_AUTHENTICATION_CLIENT |
                                                          G_DBUS_CONNECTION_FLAGS_MESSAGE_BUS_CONNECTION);
  // This connection is private to the object, not GLib's shared one, so the destructor may drop
  // it. An error is not asked for; the result is then null.
  _desktop = g_dbus_connection_new_for_address_sync(address, asClient, nullptr, nullptr, nullptr);
}

DesktopNotifications::~DesktopNotifications() {
  if (_desktop) g_object_unref(_desktop);
}

void DesktopNotifications::run(double wallClockMs) {
  // Due entries leave the map even without a connection, so none is shown twice. show itself needs
  // _desktop to be set.
  std::erase_if(_waiting, [&](const auto& entry) {
    const bool isDue = entry.second.fireAtMs <= wallClockMs;
    if (isDue && _desktop) show(entry.second);
    return isDue;
  });
}

// No answer is awaited: where no service listens, nothing happens.
void DesktopNotifications::show(const NotificationRequest& request) const {
  constexpr const char *Service = "org.freedesktop.Notifications", *Path = "/org/freedesktop/Notifications";
  constexpr guint32 ReplacesNone = 0;
  constexpr gint32 UsualTimeout = -1;
  const std::string title = cleanText(request.title), body = withoutMarkup(cleanText(request.body));
  const std::string label = cleanText(request.actionLabel);
  // Actions come in pairs, a key and the label to show. The null ends the list for "^as".
  const char* const actions[] = {"ok", label.c_str(), nullptr};
  // The new variant has a floating reference, which the call below takes over, so nothing is
  // released here.
  GVariant* const values =
      g_variant_new("(susss^as@a{sv}i)", _sender.c_str(), ReplacesNone, "dialog-information", title.c_str(),
                    body.c_str(), actions, g_variant_new_parsed("{'suppress-sound': <true>}"), UsualTimeout);
  // Here -1 means GLib's usual time limit for a call; inside the message it leaves the time on
  // screen to the service.
  g_dbus_connection_call(_desktop, Service, Path, Service, "Notify", values, nullptr, G_DBUS_CALL_FLAGS_NONE,
                         UsualTimeout, nullptr, nullptr, nullptr);
}
