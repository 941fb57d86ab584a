#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "platform/core/Callback.h"

class EventDispatcher;

// What a dispatcher tells its listeners. Events with more to say derive from it; a listener may take the
// derived class.
class Event {
 public:
  explicit Event(std::string type) : type(std::move(type)) {}
  virtual ~Event() = default;

  // No node after this one hears the event.
  void stopPropagation() { propagationStopped = true; }
  // Nobody at all hears it any more.
  void stopImmediatePropagation() { propagationStopped = immediatelyStopped = true; }
  void preventDefault() { defaultPrevented = true; }

  std::string type;
  EventDispatcher* target = nullptr;         // where the event began
  EventDispatcher* currentTarget = nullptr;  // whose listeners are being called
  bool propagationStopped = false;
  bool immediatelyStopped = false;
  bool defaultPrevented = false;
  bool bubbles = false;  // display tree: the target's ancestors hear it too, on its way down and up
};

// An event with a text to tell (failures, status codes).
class TextEvent : public Event {
 public:
  TextEvent(std::string type, std::string text) : Event(std::move(type)), text(std::move(text)) {}
  std::string text;
};

using Listener = Callback<Event&>;
