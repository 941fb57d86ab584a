/*
 * Sends requests to the game server by HTTP POST, one at a time and in order. A request waits in
 * `_pending`, becomes `_current` while its post is under way, and leaves through `finish`, which
 * tells its continuation. The reply may also carry notifications, which go to the parent's
 * handlers before the continuation hears of the reply. A request refused for its session goes back
 * into the queue, after a new sign-in if one is needed. Requests carry the number of the player
 * who made them, so that those of a former player can be told apart.
 */
#include "net/PostPollConnection.h"

#include <algorithm>
#include <utility>

#include "framework/Console.h"
#include "messages/Registry.h"
#include "net/RestHelper.h"
#include "platform/core/Timer.h"

namespace {

constexpr double SimulatedErrorAfterMs = 200;

bool isSignIn(const wire::Message& message) {
  return dynamic_cast<const messages::SignIn*>(&message) != nullptr;
}

}  // namespace

void PostPollConnection::sendMessage(const wire::Message& message,
                                     const ServerConnection::Continuation& continuation) {
  sendRequestInfo({wire::copyOf(message), continuation, _parent.lock()->playerNumber()});
}

void PostPollConnection::bindToSession() {
  const auto parent = _parent.lock();
  for (RequestInfo& request : _pending) {
    // `post` refreshes the session just for the player who is there at that moment. Requests still
    // queued when he leaves go out with the session they get here, so this has to run while the
    // player number is still his.
    if (request.playerNumber == parent->playerNumber()) request.session = parent->session();
  }
}

void PostPollConnection::sendRequestInfo(RequestInfo request) {
  const bool waitsForFormerPlayer = _current && _current->playerNumber < request.playerNumber;
  // The grace time runs from the first request that has to wait; later ones don't extend it.
  if (waitsForFormerPlayer && !(_grace && _grace->running())) {
    _grace = Timer::once(FormerPlayerGraceMs,
                         Callback<>(bind(&PostPollConnection::dropFormerPlayersRequests)).weak());
  }
  _pending.push_back(std::move(request));
  sendPendingRequest();
}

// His results are not lost by this: they stay in his store until a server has confirmed them.
void PostPollConnection::dropFormerPlayersRequests() {
  const auto parent = _parent.lock();
  const auto isFormer = [player = parent->playerNumber()](const RequestInfo& request) {
    return request.playerNumber != player;
  };
  // Taken out of the queue before a continuation runs, because a continuation may send something
  // new and change `_pending`.
  std::vector<RequestInfo> dropped;
  std::ranges::copy_if(_pending, std::back_inserter(dropped), isFormer);
  std::erase_if(_pending, isFormer);
  if (_current && isFormer(*_current)) std::exchange(_giveUpCurrent, nullptr)();
  const NetError error{NetError::PlayerChanged};
  for (const RequestInfo& request : dropped) finish(request, &error);
}

void PostPollConnection::sendPendingRequest() {
  // Goes on past requests that can't be encoded, until one is on its way or the queue is empty.
  while (!_current && !_pending.empty()) {
    RequestInfo request = std::move(_pending.front());
    _pending.pop_front();
    if (post(request)) {
      _current = std::move(request);
      return;
    }
    Console::error("Error encoding message: " + request.message->GetTypeName());
    // Told from a timer, so that the continuation doesn't run inside the `sendMessage` call that
    // queued the request.
    Timer::once(0, [request] {
      const NetError error{NetError::NotSent, "the message cannot be encoded"};
      finish(request, &error);
    });
  }
}

bool PostPollConnection::post(RequestInfo& request) {
  const auto parent = _parent.lock();
  // The session is filled in as late as possible: one that a sign-in has brought while the request
  // was queued is used. A former player's request keeps the one from `bindToSession`.
  if (request.playerNumber == parent->playerNumber()) request.session = parent->session();
  // A repeated request gets a number of its own, and one that fails to encode uses its number up.
  auto body = wire::encode(wire::Request{request.session, ++_messageNumber, request.message});
  if (!body) return false;
  if (parent->SimulateNoNet) {
    Console::info("Sending simulated net error");
    Timer::once(SimulatedErrorAfterMs, Callback<>(bind(&PostPollConnection::onSimulatedError)).weak());
  } else {
    _giveUpCurrent =
        RestHelper::send({_url, HttpRequest::Method::Post, "application/octet-stream", std::move(*body)},
                         bind(&PostPollConnection::onPostEnded), ResponseTimeoutMs);
  }
  return true;
}

// Takes the same way as a real failure, so the queue moves on as it would then.
void PostPollConnection::onSimulatedError() {
  const NetError error{NetError::Io, "Simulated net error"};
  onPostEnded(nullptr, &error);
}

// After a failure the caller hears of it before the queue moves; after a reply the next request is on its way
// before this one is even read.
void PostPollConnection::onPostEnded(const Bytes* body, const NetError* error) {
  const auto parent = _parent.lock();  // lives through whatever the continuations do
  // A copy, since `_current` is emptied and filled with the next request before this one is
  // finished.
  const RequestInfo request = *_current;
  // `_current` is still set here, so what the continuation sends is queued behind the requests
  // already waiting.
  if (error) finish(request, error);
  _current.reset();
  _giveUpCurrent = nullptr;
  sendPendingRequest();
  if (error) return;

  const auto reply = wire::decodeReply(*body);
  if (reply) return dispatchReply(request, *reply);
  Console::error("Unreadable reply to " + request.message->GetDescriptor()->name());
  const NetError unreadable{NetError::Unreadable, "unreadable reply"};
  finish(request, &unreadable);
}

void PostPollConnection::dispatchReply(const RequestInfo& request, const wire::Reply& reply) {
  if (const auto* refusal = dynamic_cast<const messages::ErrorReply*>(reply.message.get())) {
    const NetError error{NetError::Server, refusal->message(), refusal->error_code()};
    const bool needsSignIn =
        error.code == messages::ErrorReply::INVALID_SESSION && !isSignIn(*request.message);
    return needsSignIn ? onInvalidSession(request, error) : finish(request, &error);
  }

  const auto parent = _parent.lock();
  if (reply.unreadNotifications > 0) Console::error("Unreadable notification from server");
  for (const wire::Notification& notification : reply.notifications) {
    // Asked again for each notification, because the handler of the one before may have changed
    // the player.
    if (request.playerNumber != parent->playerNumber()) break;  // meant for a player who has left
    const auto handler = parent->handlerOf(*notification.message);
    if (!handler) Console::error("Message from server with no handler!");
    try {
      handler(*notification.message);
    } catch (...) {
      Console::errorInCatch("Exception in notify handler for message " +
                            MessageRegistry::describe(*notification.message) + ": ");
    }
  }
  finish(request, nullptr, reply.message.get());
}

void PostPollConnection::onInvalidSession(RequestInfo request, const NetError& refusal) {
  const auto parent = _parent.lock();
  const bool hasPlayer =
      request.playerNumber == parent->playerNumber() && parent->_identity.kind != Identity::Kind::Nobody;
  // The count travels with the request through the queue. Starting from 2, the first refusal
  // leaves 1 and the request is sent again; the second leaves 0 and the caller gets the refusal.
  if (--request.sendsLeft == 0 || !hasPlayer) {
    Console::info("Invalid Session, no more retries, giving up");
    return finish(request, &refusal);
  }
  // The next request is posted before a reply is read, so two in a row can go out with the same
  // old session. If a sign-in has replaced it by the time the second is refused, sending again is
  // enough.
  const bool hasNewerSession =
      parent->Connected && parent->session().id != 0 && parent->session() != request.session;
  if (hasNewerSession) return sendRequestInfo(std::move(request));

  Console::info("Invalid Session, calling reconnect");
  parent->reconnect([weak = std::weak_ptr(self(this)), request, refusal](const NetError*,
                                                                         const messages::SignInReply* reply) {
    // Held weakly, so a pending sign-in doesn't keep this connection alive. If it is gone or the
    // sign-in fails, the caller gets the first refusal, not the sign-in's error.
    const auto transport = weak.lock();
    if (transport && reply && reply->success()) return transport->sendRequestInfo(request);
    finish(request, &refusal);
  });
}

void PostPollConnection::finish(const RequestInfo& request, const NetError* error,
                                const wire::Message* reply) {
  // Nothing may escape from a continuation: `onPostEnded` calls this before it clears `_current`,
  // and an exception there would leave the queue stuck behind a finished request.
  try {
    request.continuation(error, reply, *request.message);
  } catch (...) {
    Console::errorInCatch(reply ? "Exception in message handler for message " +
                                      MessageRegistry::describe(*reply) + ": "
                                : "Exception in error handler: ");
  }
}
