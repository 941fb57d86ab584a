/*
 * Keeps the sign-in state of one player at a time and hands requests to the transport. A sign-in
 * runs from `startSignIn` through `provideToken` and `sendSignIn` to `onSignIn`, which sets the
 * flags and the session before `endWait` tells those who wait. Both asynchronous steps carry the
 * sign-in's number and stop when it is no longer the current one. A new sign-in or a `disconnect`
 * therefore overtakes an old one without having to cancel it.
 */
#include "net/ServerConnection.h"

#include <utility>

#include "framework/Console.h"
#include "messages/Registry.h"
#include "net/PostPollConnection.h"
#include "platform/core/Timer.h"

namespace {

constexpr int ProtocolVersion = 1;

void tellWaiting(const std::vector<ServerConnection::SignInContinuation>& waiting, const NetError* error,
                 const messages::SignInReply* reply) {
  // An exception from one handler is logged and goes no further, so the others still get their
  // outcome.
  for (const auto& continuation : waiting) {
    try {
      continuation(error, reply);
    } catch (...) {
      Console::errorInCatch("Exception in sign-in handler: ");
    }
  }
}

}  // namespace

void ServerConnection::setUp() {
  Console::info("create ServerConnection " + _postURL);
  // The transport holds this connection weakly, so the two don't keep each other alive.
  _transport = make<PostPollConnection>(self(this), _postURL);
}

void ServerConnection::sendMessage(const Message& message, const Continuation& continuation) {
  Console::info("sendMessage " + MessageRegistry::describe(message));
  _transport->sendMessage(message, continuation);
}

void ServerConnection::setHandler(const Message& ofThisType, const NotificationHandler& handler) {
  // The message serves only to name its type. A second handler for the same type replaces the
  // first.
  _handlers[MessageRegistry::idOf(ofThisType)] = handler.weak();
}

ServerConnection::NotificationHandler ServerConnection::handlerOf(const Message& message) const {
  const auto found = _handlers.find(MessageRegistry::idOf(message));
  return found == _handlers.end() ? nullptr : found->second;
}

void ServerConnection::signIn(const Identity& identity, const SignInOptions& options,
                              const SignInContinuation& continuation) {
  _identity = identity;
  _options = options;
  startSignIn(continuation);
}

void ServerConnection::reconnect(const SignInContinuation& continuation) {
  if (_isSigningIn) return _waiting.push_back(continuation);
  // Goes in ahead of the caller's continuation, because the list is told in order. Those who join
  // a sign-in under way don't add it again.
  _waiting.push_back(onRenewal);
  startSignIn(continuation);
}

void ServerConnection::startSignIn(const SignInContinuation& continuation) {
  _waiting.push_back(continuation);
  _isSigningIn = true;
  _session = {};
  // The flag and the empty session are set before this call because the token may be handed over
  // at once, as the base class does. If sign-in 2 starts while 1 still waits for its token, that
  // token finds 1 != 2 and is dropped.
  provideToken([weak = std::weak_ptr(self(this)), number = ++_signInNumber](const std::string& token) {
    const auto connection = weak.lock();
    if (connection && connection->_signInNumber == number) connection->sendSignIn(token);
  });
}

void ServerConnection::sendSignIn(const std::string& token) {
  // Kept in the identity, so that a later `reconnect` can use it again.
  _identity.token = token;
  const bool isSocial = _identity.kind == Identity::Kind::Social;
  messages::SignIn message;
  message.set_fbuid(_identity.id);
  if (!token.empty()) message.set_auth_key(token);
  if (!_identity.email.empty()) message.set_email(_identity.email);
  message.set_method(isSocial ? messages::SignIn::RAVE_LOGIN : messages::SignIn::TAVID_LOGIN);
  message.set_version(ProtocolVersion);
  message.set_guest(isSocial && _identity.isGuest);
  if (isSocial) message.set_create_guest_account(_options.createGuestAccount);
  if (isSocial && !_options.oldGuestId.empty()) message.set_old_rave_id(_options.oldGuestId);

  _transport->sendMessage(message, [weak = std::weak_ptr(self(this)), number = _signInNumber](
                                       const NetError* error, const Message* reply, const Message&) {
    const auto connection = weak.lock();
    if (!connection || connection->_signInNumber != number) return;
    // The cast gives null for a missing reply and for one of another type. With no error either,
    // the sign-in ends neither connected nor refused.
    connection->onSignIn(error, dynamic_cast<const messages::SignInReply*>(reply));
  });
}

void ServerConnection::onSignIn(const NetError* error, const messages::SignInReply* reply) {
  _isSigningIn = false;
  Connected = reply && reply->success();
  // Only the server's own no counts as a refusal: a reply without success, or an error of kind
  // Server. After a timeout both flags are false.
  Refused = reply ? !reply->success() : error && error->kind == NetError::Server;
  if (error) Console::error("Couldn't sign in because: " + error->toString());
  if (reply) {
    Console::info(std::string("onSignIn reply.success ") + (Connected ? "true" : "false"));
    if (reply->has_reason()) Console::error("Couldn't sign in because: " + reply->reason());
    _session = {static_cast<std::uint32_t>(reply->session_id()),
                static_cast<std::uint32_t>(reply->session_key())};
  }
  endWait(error, reply);
}

void ServerConnection::endWait(const NetError* error, const messages::SignInReply* reply) {
  // The list is emptied before anyone is told, so a handler that starts a new sign-in joins a
  // fresh list.
  tellWaiting(std::exchange(_waiting, {}), error, reply);
}

void ServerConnection::disconnect() {
  // Must come first: the waiting requests can be bound to the old session only while it and the
  // player number are still in place.
  _transport->bindToSession();
  Connected = Refused = _isSigningIn = false;
  _identity = {};
  _options = {};
  _session = {};
  // From here on, a token or reply for the abandoned sign-in no longer matches and can't sign the
  // former player in again.
  ++_signInNumber;
  ++_playerNumber;
  if (_waiting.empty()) return;
  // Told from a timer, so that no continuation runs inside `disconnect`. The list is taken at
  // once, which keeps these waiters apart from a sign-in that starts right afterwards.
  Timer::once(0, [waiting = std::exchange(_waiting, {})] {
    const NetError error{NetError::NotSent, "disconnected"};
    tellWaiting(waiting, &error, nullptr);
  });
}
