/*
 * Checks that reminders go out over D-Bus at their time, once and in order, and that nothing
 * breaks without a bus. The test helper starts a private bus, claims the notification service's
 * name on it and queues the text of each Notify call, which the test then takes out one by one.
 * Time is passed in by hand through run(). The helper must exist before the notifications are
 * made, since starting it is what points the process to the private bus.
 */
#include "platform/window/DesktopNotifications.h"

#include <gmock/gmock.h>

#include <cstdlib>

namespace {

// A session bus of its own, on which the test is the notification service.
class NotificationService {
 public:
  NotificationService() {
    g_test_dbus_up(_bus);
    const auto flags = static_cast<GDBusConnectionFlags>(G_DBUS_CONNECTION_FLAGS_AUTHENTICATION_CLIENT |
                                                         G_DBUS_CONNECTION_FLAGS_MESSAGE_BUS_CONNECTION);
    _service = g_dbus_connection_new_for_address_sync(g_test_dbus_get_bus_address(_bus), flags, nullptr,
                                                      nullptr, nullptr);
    // Added before the name is claimed, so that no call can arrive unheard.
    g_dbus_connection_add_filter(_service, &hear, _heard, nullptr);
    g_variant_unref(g_dbus_connection_call_sync(_service, "org.freedesktop.DBus", "/org/freedesktop/DBus",
                                                "org.freedesktop.DBus", "RequestName",
                                                g_variant_new("(su)", "org.freedesktop.Notifications", 0),
                                                nullptr, G_DBUS_CALL_FLAGS_NONE, -1, nullptr, nullptr));
  }
  ~NotificationService() {
    // The connection goes before the bus it runs on, and the queue last, since the filter writes
    // to it.
    g_dbus_connection_close_sync(_service, nullptr, nullptr);
    g_object_unref(_service);
    g_test_dbus_down(_bus);
    g_object_unref(_bus);
    g_async_queue_unref(_heard);
  }

  // The arguments of the next call, as text.
  std::string next() {
    constexpr guint64 PatienceMicroseconds = 60'000'000;
    // Waits up to a minute, because the call arrives from another process's bus on GLib's own
    // thread. A timeout gives null and so an empty text, which fails the test in place of hanging
    // it.
    auto* const call = static_cast<gchar*>(g_async_queue_timeout_pop(_heard, PatienceMicroseconds));
    const std::string text = call ? call : "";
    g_free(call);
    return text;
  }

 private:
  // Runs on GLib's worker thread, hence the asynchronous queue. The queue owns the printed text
  // until next() takes and frees it. TRUE prints types too, which is where "uint32 0" in the
  // expected text comes from.
  static GDBusMessage* hear(GDBusConnection*, GDBusMessage* message, gboolean, gpointer heard) {
    if (g_strcmp0(g_dbus_message_get_member(message), "Notify") == 0)
      g_async_queue_push(static_cast<GAsyncQueue*>(heard),
                         g_variant_print(g_dbus_message_get_body(message), TRUE));
    return message;
  }

  GTestDBus* _bus = g_test_dbus_new(G_TEST_DBUS_NONE);
  // g_free clears away texts that nobody took out.
  GAsyncQueue* _heard = g_async_queue_new_full(g_free);
  GDBusConnection* _service = nullptr;
};

TEST(DesktopNotifications, AReminderReachesTheServiceOnceAtItsTime) {
  NotificationService service;
  DesktopNotifications notifications("Golf");
  ASSERT_TRUE(notifications.supported());
  // The same id again replaces this one; were it kept, its title would come out first.
  notifications.schedule("lives", {.title = "replaced", .fireAtMs = 500});
  notifications.schedule("lives",
                         {.title = "Жизни", .body = "<5> & more", .actionLabel = "OK", .fireAtMs = 1000});
  notifications.schedule("other", {.title = "cancelled", .fireAtMs = 500});
  notifications.cancel("other");
  notifications.schedule("early", {.title = "first", .fireAtMs = 900});
  notifications.schedule("late", {.title = "last", .fireAtMs = 3000});
  // At 999 just "early" is due, at 1000 "lives", at 2000 nothing new, at 3000 "late". A reminder
  // sent twice would turn up where "last" is expected.
  for (const double now : {999, 1000, 2000, 3000}) notifications.run(now);

  EXPECT_THAT(service.next(), testing::HasSubstr("first"));
  // The body is escaped as markup: "<" and "&" are replaced, ">" stays. The -1 leaves the display
  // time to the service.
  EXPECT_EQ(service.next(),
            "('Golf', uint32 0, 'dialog-information', 'Жизни', '&lt;5> &amp; more', ['ok', 'OK'], "
            "{'suppress-sound': <true>}, -1)");
  EXPECT_THAT(service.next(), testing::HasSubstr("last"));
}

TEST(DesktopNotifications, WithoutABusNothingHappens) {
  // Needed just while the object is made; afterwards it must know by itself that there is no bus,
  // and ignore a reminder that is due.
  setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", 1);
  DesktopNotifications notifications("Golf");
  unsetenv("DBUS_SESSION_BUS_ADDRESS");
  EXPECT_FALSE(notifications.supported());
  notifications.schedule("lives", {.fireAtMs = 0});
  notifications.run(1);
}

}  // namespace
