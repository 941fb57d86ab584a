#pragma once

#include <gio/gio.h>

#include <vector>

// Hears from the desktop whether the screen is locked or blanked. Where no desktop tells, it never is.
class ScreenLock {
 public:
  ScreenLock();
  ~ScreenLock();
  ScreenLock(const ScreenLock&) = delete;
  ScreenLock& operator=(const ScreenLock&) = delete;

  // Takes in the desktop's messages and answers the state.
  bool locked();

 private:
  static void onActiveChanged(GDBusConnection*, const gchar*, const gchar*, const gchar*, const gchar*,
                              GVariant* values, gpointer self);

  GMainContext* _messages;
  GDBusConnection* _desktop = nullptr;
  std::vector<guint> _subscriptions;
  bool _locked = false;
};
