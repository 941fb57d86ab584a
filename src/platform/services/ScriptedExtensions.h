#pragma once

#include <functional>
#include <map>
#include <vector>

#include "platform/services/NativeExtensions.h"

// An extension by script, for tests: answers per method, a record of every call, any status at any moment.
class ScriptedExtension : public ExtensionContext {
 public:
  struct Call {
    std::string method;
    ValueList arguments;
  };
  std::map<std::string, std::function<Value(const ValueList&)>, std::less<>> answers;
  std::vector<Call> calls;

  Value call(std::string_view method, const ValueList& arguments) override {
    calls.push_back({std::string(method), arguments});
    const auto answer = answers.find(method);
    return answer == answers.end() ? Value() : answer->second(arguments);
  }
  void status(std::string code, std::string level) {
    StatusEvent event(std::move(code), std::move(level));
    dispatchEvent(event);
  }
};

class ScriptedExtensions : public NativeExtensions {
 public:
  // By extension id and context type, joined by "/": "com.example.library/VideoContext".
  std::map<std::string, std::shared_ptr<ScriptedExtension>> contexts;

  std::shared_ptr<ExtensionContext> create(std::string_view extensionId,
                                           std::string_view contextType) override {
    const auto context = contexts.find(std::string(extensionId) + "/" + std::string(contextType));
    return context == contexts.end() ? nullptr : context->second;
  }
};
