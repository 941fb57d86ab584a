#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Event.h"

// A source of named events. Listeners of one name run by priority, then in order of registration;
// registering one twice counts once. A listener's owner is held weakly unless asked otherwise.
class EventDispatcher : public Object {
 public:
  struct Options {
    int priority = 0;
    bool capture = false;  // hears the event on its way down the display tree instead of up
    bool strong = false;   // keeps the listener's owner alive
  };

  void addEventListener(std::string_view type, const Listener& listener, Options options);
  void addEventListener(std::string_view type, const Listener& listener) {
    addEventListener(type, listener, Options());
  }
  void removeEventListener(std::string_view type, const Listener& listener, bool capture = false);
  bool hasEventListener(std::string_view type) const;
  void removeAllListeners() { _entries.clear(); }

  // Calls the listeners of the event's type. An exception ends that listener only and is reported.
  virtual void dispatchEvent(Event& event);
  void dispatch(std::string_view type);

 protected:
  // The listeners of one way of the display tree (down: capture, up: not).
  void callListeners(Event& event, bool capture);
  // Told after a listener was added.
  virtual void listenerAdded(std::string_view /*type*/) {}

 private:
  struct Entry {
    std::string type;
    Listener listener;
    int priority;
    bool capture;
  };
  std::vector<std::shared_ptr<Entry>> _entries;
};

// Where exceptions that leave a listener go: to the debug output, then to the handler; the application
// listens there.
using UncaughtErrorHandler = void (*)(std::exception_ptr);
void setUncaughtErrorHandler(UncaughtErrorHandler handler);
void reportUncaughtError(std::exception_ptr error);
std::string errorText(std::exception_ptr error);
