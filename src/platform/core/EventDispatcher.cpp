/*
 * Keeps listeners in one list sorted by priority and calls those that match an event's type and
 * direction. dispatchEvent sets the target and runs the non-capture listeners through
 * callListeners. An exception from a listener is caught there and goes to reportUncaughtError, so
 * the remaining listeners still run.
 */
#include "platform/core/EventDispatcher.h"

#include <algorithm>
#include <exception>

#include "platform/core/DebugOutput.h"

namespace {
UncaughtErrorHandler uncaughtErrorHandler = nullptr;
}

void setUncaughtErrorHandler(UncaughtErrorHandler handler) {
  uncaughtErrorHandler = handler;
}

void reportUncaughtError(std::exception_ptr error) {
  debugOutput("Uncaught error: " + errorText(error));
  if (uncaughtErrorHandler) uncaughtErrorHandler(error);
}

std::string errorText(std::exception_ptr error) {
  try {
    // Throwing it again is how the type becomes known. The pointer must not be null.
    std::rethrow_exception(error);
  } catch (const std::exception& exception) {
    return exception.what();
  } catch (...) {
    return "unknown kind";
  }
}

void EventDispatcher::addEventListener(std::string_view type, const Listener& listener, Options options) {
  if (!listener) return;
  for (const auto& entry : _entries) {
    // Priority and strength aren't compared: adding a listener again with another priority leaves
    // the first entry as it is.
    if (entry->type == type && entry->capture == options.capture && entry->listener == listener) return;
  }
  auto entry = std::make_shared<Entry>(Entry{std::string(type), options.strong ? listener : listener.weak(),
                                             options.priority, options.capture});
  const auto later = [&](const auto& other) { return other->priority < options.priority; };
  // Goes before the first entry of lower priority, so behind its equals: a 5 added to 10, 5, 0
  // becomes the third.
  _entries.insert(std::find_if(_entries.begin(), _entries.end(), later), std::move(entry));
  listenerAdded(type);
}

void EventDispatcher::removeEventListener(std::string_view type, const Listener& listener, bool capture) {
  std::erase_if(_entries, [&](const auto& entry) {
    return entry->type == type && entry->capture == capture && entry->listener == listener;
  });
}

bool EventDispatcher::hasEventListener(std::string_view type) const {
  return std::any_of(_entries.begin(), _entries.end(),
                     [&](const auto& entry) { return entry->type == type && !entry->listener.expired(); });
}

void EventDispatcher::dispatchEvent(Event& event) {
  // An event that is passed on keeps the target it began with.
  if (!event.target) event.target = this;
  callListeners(event, false);
}

void EventDispatcher::dispatch(std::string_view type) {
  if (!hasEventListener(type)) return;
  Event event{std::string(type)};
  dispatchEvent(event);
}

void EventDispatcher::callListeners(Event& event, bool capture) {
  // Listeners may add or remove entries while they run, so the calls go through a copy. Those
  // added meanwhile wait for the next event.
  std::vector<std::shared_ptr<Entry>> called;
  bool anyExpired = false;
  for (const auto& entry : _entries) {
    if (entry->listener.expired()) {
      anyExpired = true;
    } else if (entry->capture == capture && entry->type == event.type) {
      called.push_back(entry);
    }
  }
  // Drops expired entries of every type, before any listener runs.
  if (anyExpired) std::erase_if(_entries, [](const auto& entry) { return entry->listener.expired(); });
  if (called.empty()) return;

  // A listener may let go of the last other reference to this dispatcher; this one holds it until
  // the loop ends.
  const auto keepAlive = weak_from_this().lock();
  for (const auto& entry : called) {
    // propagationStopped isn't looked at here: it still lets the other listeners of this node run.
    if (event.immediatelyStopped) return;
    // An entry that an earlier listener removed is still in the copy but must not be called.
    const bool removed = std::find(_entries.begin(), _entries.end(), entry) == _entries.end();
    if (removed) continue;
    event.currentTarget = this;
    try {
      entry->listener(event);
    } catch (...) {
      reportUncaughtError(std::current_exception());
    }
  }
}
