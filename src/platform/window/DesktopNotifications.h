#pragma once

#include <gio/gio.h>

#include <map>
#include <string>

#include "platform/services/LocalNotifications.h"

// Reminders through the desktop's notification service. That knows no "later": they wait here, and end with
// the program. Not supported without a session bus.
class DesktopNotifications : public LocalNotifications {
 public:
  explicit DesktopNotifications(std::string sender);  // the program's name, as the desktop shows it
  ~DesktopNotifications() override;
  DesktopNotifications(const DesktopNotifications&) = delete;
  DesktopNotifications& operator=(const DesktopNotifications&) = delete;

  bool supported() const override { return _desktop != nullptr; }
  void schedule(const std::string& code, const NotificationRequest& request) override {
    _waiting[code] = request;
  }
  void cancel(const std::string& code) override { _waiting.erase(code); }

  // Shows those that are due. Timers would not do: they stand still while the machine sleeps.
  void run(double wallClockMs);

 private:
  void show(const NotificationRequest& request) const;

  std::string _sender;
  GDBusConnection* _desktop = nullptr;
  std::map<std::string, NotificationRequest> _waiting;
};
