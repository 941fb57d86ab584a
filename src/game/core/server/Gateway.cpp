#include "game/core/server/Gateway.h"

#include "framework/Console.h"
#include "messages/Registry.h"
#include "platform/core/Timer.h"

namespace {

constexpr double AnswerDelayMs = 10;

std::map<std::string, std::string>& sent() {
  static std::map<std::string, std::string> messages;
  return messages;
}

}  // namespace

void Gateway::sendMessage(const Message& message, const Continuation& continuation) {
  sent()[message.GetDescriptor()->name()] = MessageRegistry::toJson(message);
  if (line) return line->send(message, continuation);
  Console::info("Not connected, not sent: " + MessageRegistry::describe(message));
  if (!continuation) return;
  const std::shared_ptr<Message> request(message.New());
  request->CopyFrom(message);
  Timer::once(AnswerDelayMs, [continuation, request] {
    const Error error{.kind = "error", .text = "no connection"};
    continuation(&error, nullptr, *request);
  });
}

const std::map<std::string, std::string>& Gateway::lastSent() {
  return sent();
}
void Gateway::forgetSent() {
  sent().clear();
}
