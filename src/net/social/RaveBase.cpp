/*
 * Turns calls to the native extension, which answers through status events, into calls with a
 * callback. `setUp` creates the context and has to come first; `contextInvokeWaitResponse` then
 * files each callback in `_pending` under a fresh id. The extension's answer, a timeout and the
 * empty answer given without the extension all end in `respond`, which takes the entry out and
 * calls it. Only the login status goes another way, to the listeners as a RaveEvent.
 */
#include "net/social/RaveBase.h"

#include "framework/Console.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

void logCall(const std::string& line) {
  Console::info("[Rave] " + line);
}

ValueMap failure(const char* error) {
  ValueMap answer;
  answer["error"] = error;
  return answer;
}

ValueMap readAnswer(const std::string& level) {
  const auto json = parseJson(level);
  return json && json->is_object() ? valueFromJson(*json).map() : failure("unreadable response");
}

}  // namespace

void RaveBase::setUp() {
  _context = Platform::the().extensions->create(ExtensionId);
  if (_context) _context->addEventListener("status", bind(&RaveBase::onContextStatusEvent));
}

Value RaveBase::call(const std::string& method, const ValueList& arguments) {
  return _context ? _context->call(method, arguments) : Value();
}

void RaveBase::contextInvokeWaitResponse(const std::string& method, ValueList arguments,
                                         const Response& onResponse, int timeoutSeconds) {
  // One counter serves all methods: `login` and then `logout` would get the ids `login1` and
  // `logout2`.
  const std::string responseId = method + std::to_string(++_responseCounter);
  // Filed before the call below, so that an answer that comes during it finds its entry.
  ResponseCallbackEntry& entry = _pending[responseId] = {.onResponse = onResponse, .timeout = nullptr};
  if (!_context) {
    entry.timeout = respondAfter(0, responseId, {});
  } else if (timeoutSeconds > 0) {
    entry.timeout = respondAfter(timeoutSeconds * 1000.0, responseId, failure(TimeoutError));
  }
  arguments.emplace_back(responseId);
  logCall(responseId + " invoked");
  call(method, arguments);
}

std::shared_ptr<Timer> RaveBase::respondAfter(double delayMs, const std::string& responseId,
                                              ValueMap answer) {
  // Held weakly, so that a pending timer doesn't keep the client alive.
  return Timer::once(delayMs, [client = std::weak_ptr(self(this)), responseId, answer = std::move(answer)] {
    if (!answer.empty()) logCall("Timed out waiting for response " + responseId);
    if (const auto alive = client.lock()) alive->respond(responseId, answer);
  });
}

void RaveBase::onContextStatusEvent(StatusEvent& event) {
  logCall("StatusEvent code:" + event.code);
  const ValueMap answer = readAnswer(event.level);
  if (event.code != RaveEvent::LOGIN_STATUS) return respond(event.code, answer);
  RaveEvent broadcast(answer["loggedIn"].boolean(), answer["error"].text());
  dispatchEvent(broadcast);
}

void RaveBase::respond(const std::string& responseId, const ValueMap& answer) {
  // Taken out before the callback runs: a late or second answer finds no entry and is only logged.
  const auto entry = _pending.extract(responseId);
  if (!entry) return logCall("No Callback entry for " + responseId);
  if (entry.mapped().timeout) entry.mapped().timeout->stop();
  logCall(responseId + " response");
  entry.mapped().onResponse(answer);
}
