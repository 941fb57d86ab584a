/*
 * Follows the desktop's lock state through D-Bus signals. The constructor subscribes to
 * `ActiveChanged` of several screen savers on a main context of its own; `locked` runs that
 * context, so `onActiveChanged` is called inside it, on the caller's thread, and `_locked` needs
 * no mutex.
 */
#include "platform/window/ScreenLock.h"

#include <cstdlib>

namespace {
constexpr const char* ScreenSavers[] = {"org.freedesktop.ScreenSaver", "org.gnome.ScreenSaver",
                                        "org.cinnamon.ScreenSaver", "org.mate.ScreenSaver",
                                        "org.xfce.ScreenSaver"};
}

ScreenLock::ScreenLock() : _messages(g_main_context_new()) {
  if (!std::getenv("DBUS_SESSION_BUS_ADDRESS")) return;
  // A subscription delivers to the context that is the thread's default when it is made, hence the
  // push before and the pop after.
  g_main_context_push_thread_default(_messages);
  _desktop = g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, nullptr);
  if (_desktop) {
    // GLib would otherwise end the process when the session bus closes the connection.
    g_dbus_connection_set_exit_on_close(_desktop, FALSE);
    for (const char* interface : ScreenSavers) {
      _subscriptions.push_back(g_dbus_connection_signal_subscribe(
          _desktop, nullptr, interface, "ActiveChanged", nullptr, nullptr, G_DBUS_SIGNAL_FLAGS_NONE,
          &ScreenLock::onActiveChanged, this, nullptr));
    }
  }
  g_main_context_pop_thread_default(_messages);
}

ScreenLock::~ScreenLock() {
  for (const guint subscription : _subscriptions) {
    g_dbus_connection_signal_unsubscribe(_desktop, subscription);
  }
  if (_desktop) g_object_unref(_desktop);
  g_main_context_unref(_messages);
}

bool ScreenLock::locked() {
  // FALSE: it does not wait for messages, and stops when none is pending. The last signal decides.
  while (g_main_context_iteration(_messages, FALSE)) {
  }
  return _locked;
}

void ScreenLock::onActiveChanged(GDBusConnection*, const gchar*, const gchar*, const gchar*, const gchar*,
                                 GVariant* values, gpointer self) {
  gboolean active = FALSE;
  if (!g_variant_is_of_type(values, G_VARIANT_TYPE("(b)"))) return;
  g_variant_get(values, "(b)", &active);
  static_cast<ScreenLock*>(self)->_locked = active;
}
