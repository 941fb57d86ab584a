#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/core/EventDispatcher.h"
#include "platform/data/Value.h"

// What an extension tells, always later than the call that caused it.
class StatusEvent : public Event {
 public:
  StatusEvent(std::string code, std::string level)
      : Event("status"), code(std::move(code)), level(std::move(level)) {}
  std::string code;
  std::string level;
};

// One device library that is not written by us. Dispatches StatusEvents.
class ExtensionContext : public EventDispatcher {
 public:
  // Arguments: texts, integers, Booleans, lists, none. An unknown method does nothing and gives none.
  virtual Value call(std::string_view method, const ValueList& arguments = {}) = 0;
};

// Opens the device's native extensions by id. The base class stands for a device without any.
class NativeExtensions {
 public:
  virtual ~NativeExtensions() = default;
  virtual std::shared_ptr<ExtensionContext> create(std::string_view /*extensionId*/,
                                                   std::string_view /*contextType*/ = {}) {
    return nullptr;
  }
};
