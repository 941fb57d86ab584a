#pragma once

#include <exception>
#include <functional>
#include <string>
#include <vector>

#include "platform/core/EventDispatcher.h"

// Reasons and texts with which the program was started or called: two or more texts are a link and its
// source.
class InvokeEvent : public Event {
 public:
  InvokeEvent(std::string reason, std::vector<std::string> arguments)
      : Event("invoke"), reason(std::move(reason)), arguments(std::move(arguments)) {}
  std::string reason;
  std::vector<std::string> arguments;
};

// An exception that left a handler. The layer has written it to the debug output already.
class UncaughtErrorEvent : public Event {
 public:
  explicit UncaughtErrorEvent(std::exception_ptr error)
      : Event("uncaughtError"), error(error), text(errorText(error)) {}
  std::exception_ptr error;
  std::string text;
};

// Life cycle and facts of the device; build with make<Application>(). Events: "loaded" once, "activate",
// "deactivate" of the application; "displayActivate", "displayDeactivate" of the display; "closing", which
// may be prevented; InvokeEvent; UncaughtErrorEvent; "orientationChanged", after the device was turned. On
// the way out: application, display; on the way back the same order.
class Application : public EventDispatcher {
 public:
  struct DeviceFacts {
    std::string systemName;         // "Linux"
    std::string systemDescription;  // name, blank, version, rest
    std::string language;           // two letters
    std::string applicationVersion = "1.6.5";
    std::string maker;
    std::string orientation;  // "rotatedLeft", "rotatedRight" or others; empty: the device doesn't tell
    int screenWidth = 0, screenHeight = 0;
    double pixelsPerInch = 0;
  };
  DeviceFacts device;  // screen and language are filled in by the program's start

  // Puts text on the system's clipboard; without a window there is none.
  std::function<void(const std::string&)> copyText = [](const std::string&) {};

  // Turns the picture to one of the orientations above; a window stays as it is.
  std::function<void(const std::string&)> setDisplayOrientation = [](const std::string&) {};

  void exit() { exitRequested = true; }  // after the running delivery
  bool exitRequested = false;
  // The same from outside. It keeps what it keeps on the way to the background.
  void shutDown();
  void closeWindow();  // by the player: shuts down, unless somebody prevents "closing"

  void setUp() override;

  // Minimised, hidden or locked. Held keys and a pressed pointer are released first. Repeated calls count
  // once.
  void enterBackground() { leave(0); }
  void returnFromBackground();  // also once at launch
  // The machine has slept for so long, of which no window was told: as if the program had been away.
  void wakeUp(double sleptMs);
  double awaySinceMs() const { return _awaySinceMs; }  // run time; of the last time in the background
  // Another window has the keys, this one is still seen: the display's events alone.
  void loseFocus();
  void gainFocus();

 private:
  void leave(double msAgo);

  enum class Presence { Launching, Active, Away };
  Presence _application = Presence::Launching;
  Presence _display = Presence::Launching;
  double _awaySinceMs = 0;
};
