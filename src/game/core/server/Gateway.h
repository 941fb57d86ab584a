#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "messages/Messages.h"
#include "platform/core/Callback.h"

// The one way from the game to its server. Every exchange ends in its continuation, with exactly one of error
// and reply. There is no connection yet: whatever is sent ends in the error "error" a moment later, and the
// game goes on offline.
class Gateway {
 public:
  using Message = google::protobuf::Message;
  struct Error {
    std::string kind;  // "ioError", "securityError", "ServerError", or "error": nothing was sent
    std::string text;
    int code = 0;  // of a "ServerError"
  };
  using Continuation = std::function<void(const Error* error, const Message* reply, const Message& request)>;

  // What carries the messages.
  class Line {
   public:
    virtual ~Line() = default;
    virtual bool isConnected() const = 0;
    virtual void send(const Message& message, const Continuation& continuation) = 0;
  };
  static inline std::shared_ptr<Line> line;

  Gateway() = delete;

  static void sendMessage(const Message& message, const Continuation& continuation = {});
  static bool hasServerConnection() { return line && line->isConnected(); }
  static bool hasServerSession() { return false; }

  static void ensureNetAvailable(const Callback<bool>& callback, bool /*showError*/, bool /*forceCheck*/) {
    callback(false);
  }
  static void disconnect() {}

  // Two steps of the start-up. Nobody waits for the settings; the sign-in answers whether it succeeded.
  static void loadGameSettings() {}
  static void signIn(const Callback<bool>& onAnswer) { onAnswer(false); }

  // The last message of each kind that was handed in, by its name, as JSON: for `drive` and tests.
  static const std::map<std::string, std::string>& lastSent();
  static void forgetSent();
};
