#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>

#include "net/ServerConnection.h"

class Timer;

// The transport under a ServerConnection: one HTTP POST at a time, the other requests waiting in order. A
// request that meets an invalid session is sent again after a new sign-in; nothing else is ever repeated.
class PostPollConnection : public Object {
 public:
  static constexpr double ResponseTimeoutMs = 30000;
  static constexpr int MostSends = 3;
  // How long the requests of a player who has left may hold up the next one's: well within a sign-in's limit.
  static constexpr double FormerPlayerGraceMs = 5000;

  PostPollConnection(std::weak_ptr<ServerConnection> parent, std::string url)
      : _parent(std::move(parent)), _url(std::move(url)) {}

  void sendMessage(const wire::Message& message, const ServerConnection::Continuation& continuation);
  // The player is about to change: his waiting requests keep the session that they have now.
  void bindToSession();

 private:
  struct RequestInfo {
    wire::MessagePtr message;
    ServerConnection::Continuation continuation;
    int playerNumber = 0;
    wire::Session session;  // with which it went out last, or to which it is bound
    int sendsLeft = MostSends;
  };

  void sendRequestInfo(RequestInfo request);
  void sendPendingRequest();
  bool post(RequestInfo& request);
  void dropFormerPlayersRequests();
  void onSimulatedError();
  void onPostEnded(const Bytes* body, const NetError* error);
  void dispatchReply(const RequestInfo& request, const wire::Reply& reply);
  void onInvalidSession(RequestInfo request, const NetError& refusal);
  static void finish(const RequestInfo& request, const NetError* error, const wire::Message* reply = nullptr);

  std::weak_ptr<ServerConnection> _parent;
  std::string _url;
  std::deque<RequestInfo> _pending;
  std::optional<RequestInfo> _current;  // in flight
  Callback<> _giveUpCurrent;
  std::shared_ptr<Timer> _grace;  // runs while a request waits behind those of a former player
  std::uint32_t _messageNumber = 0;
};
