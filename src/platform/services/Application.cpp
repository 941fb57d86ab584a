/*
 * Turns the program's life cycle into events and keeps two states, one of the application and one
 * of its display. Going away ends with the display losing focus, coming back with it gaining
 * focus; each change is stored before its event goes out, so a repeated call returns at once.
 * `setUp` also routes uncaught errors to the listeners.
 */
#include "platform/services/Application.h"

#include <sys/utsname.h>

#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"

namespace {

void tellApplication(std::exception_ptr error) {
  static bool telling = false;  // a handler that fails itself is not told of it
  const auto application = Platform::the().application;
  if (telling || !application) return;
  telling = true;
  UncaughtErrorEvent event(error);
  application->dispatchEvent(event);
  telling = false;
}

}  // namespace

void Application::setUp() {
  setUncaughtErrorHandler(&tellApplication);
  utsname system{};
  if (uname(&system) != 0) return;
  device.systemName = system.sysname;
  device.systemDescription = device.systemName + " " + system.release + " " + system.machine;
}

void Application::shutDown() {
  enterBackground();
  exit();
}

void Application::closeWindow() {
  Event closing("closing");
  dispatchEvent(closing);
  if (!closing.defaultPrevented) shutDown();
}

void Application::leave(double msAgo) {
  if (_application == Presence::Away) return;
  // A sleep noticed late is dated back: awake at 50000 ms after 20000 asleep gives 30000.
  if (const auto clock = Platform::the().clock) _awaySinceMs = clock->runTimeMs() - msAgo;
  if (const auto display = Platform::the().display) display->releaseAll();
  _application = Presence::Away;
  dispatch("deactivate");
  loseFocus();
}

void Application::returnFromBackground() {
  if (_application == Presence::Active) return;
  _application = Presence::Active;
  dispatch("activate");
  gainFocus();
}

void Application::wakeUp(double sleptMs) {
  if (_application != Presence::Active) return;  // the way back will tell
  const bool hadFocus = _display == Presence::Active;
  leave(sleptMs);
  returnFromBackground();
  // Coming back has given the display focus, so one that had none before the sleep loses it again.
  if (!hadFocus) loseFocus();
}

void Application::loseFocus() {
  if (_display == Presence::Away) return;
  if (const auto display = Platform::the().display) display->releaseAll();
  _display = Presence::Away;
  dispatch("displayDeactivate");
}

void Application::gainFocus() {
  if (_display == Presence::Active) return;
  _display = Presence::Active;
  dispatch("displayActivate");
}
