#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "platform/services/NativeExtensions.h"

class Timer;

// The social service tells that somebody else is logged in now, or nobody.
class RaveEvent : public Event {
 public:
  static constexpr const char* LOGIN_STATUS = "loginStatus";

  RaveEvent(bool isLoggedIn, std::string error)
      : Event(LOGIN_STATUS), isLoggedIn(isLoggedIn), error(std::move(error)) {}
  bool isLoggedIn;
  std::string error;
};

// How the social extension is spoken to: a call carries a response id, and a status event with that code
// answers it. Each call is answered exactly once, and later. The log names calls by their id only: arguments
// and answers hold tokens, e-mails and contacts.
class RaveBase : public EventDispatcher {
 public:
  static constexpr const char* ExtensionId = "com.durizuzavor.rave";
  static constexpr const char* TimeoutError = "timeout waiting for response";

  void setUp() override;

 protected:
  using Response = Callback<const ValueMap&>;

  bool hasContext() const { return _context != nullptr; }
  Value call(const std::string& method, const ValueList& arguments = {});  // none without the extension
  // timeoutSeconds 0: waits for as long as the player takes. Without the extension the answer is empty.
  void contextInvokeWaitResponse(const std::string& method, ValueList arguments, const Response& onResponse,
                                 int timeoutSeconds = 0);

 private:
  struct ResponseCallbackEntry {
    Response onResponse;
    std::shared_ptr<Timer> timeout;
  };

  void onContextStatusEvent(StatusEvent& event);
  void respond(const std::string& responseId, const ValueMap& answer);
  std::shared_ptr<Timer> respondAfter(double delayMs, const std::string& responseId, ValueMap answer);

  std::shared_ptr<ExtensionContext> _context;
  std::map<std::string, ResponseCallbackEntry> _pending;  // by response id
  std::uint32_t _responseCounter = 0;
};
