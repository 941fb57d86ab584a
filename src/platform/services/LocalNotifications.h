#pragma once

#include <map>
#include <string>

struct NotificationRequest {
  std::string title, body, actionLabel;
  double fireAtMs = 0;  // wall clock
  int badge = 1;
  std::string sampleData;  // handed back with the action
};

// Reminders that the device shows while the game is in the background. The base class shows none.
class LocalNotifications {
 public:
  virtual ~LocalNotifications() = default;
  virtual bool supported() const { return false; }
  virtual void schedule(const std::string& /*code*/, const NotificationRequest&) {
  }  // replaces that of its code
  virtual void cancel(const std::string& /*code*/) {}
};

// What is scheduled, by code, for tests.
class RecordingNotifications : public LocalNotifications {
 public:
  std::map<std::string, NotificationRequest> scheduled;

  bool supported() const override { return true; }
  void schedule(const std::string& code, const NotificationRequest& notification) override {
    scheduled[code] = notification;
  }
  void cancel(const std::string& code) override { scheduled.erase(code); }
};
