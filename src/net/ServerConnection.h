#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "messages/Messages.h"
#include "net/Identity.h"
#include "net/NetError.h"
#include "net/Wire.h"
#include "platform/core/Callback.h"

class PostPollConnection;

// The connection to the game server: who is signed in, the session, and who takes the messages that the
// server pushes. Its transport carries the requests. Every continuation is called exactly once, and later.
class ServerConnection : public Object {
 public:
  using Message = wire::Message;
  // The error or the reply, and the request. Neither: the server answered without a message.
  using Continuation = Callback<const NetError*, const Message*, const Message&>;
  using SignInContinuation = Callback<const NetError*, const messages::SignInReply*>;
  using NotificationHandler = Callback<const Message&>;

  explicit ServerConnection(std::string postURL) : _postURL(std::move(postURL)) {}
  void setUp() override;

  bool Connected = false;      // the last sign-in succeeded
  bool Refused = false;        // or the server has said no
  bool SimulateNoNet = false;  // for developers: every request fails without being sent

  virtual void sendMessage(const Message& message, const Continuation& continuation = nullptr);
  void setHandler(const Message& ofThisType, const NotificationHandler& handler);

  struct SignInOptions {
    bool createGuestAccount = false;
    std::string oldGuestId;  // whose data the server is to move to this profile
  };
  // Takes the place of a sign-in under way; whoever waits for that one gets this one's outcome.
  void signIn(const Identity& identity, const SignInOptions& options, const SignInContinuation& continuation);
  // Gets a new session for the same player, or joins the sign-in under way.
  void reconnect(const SignInContinuation& continuation);
  SignInContinuation onRenewal;  // is told first how such a sign-in has ended
  // Forgets the player. What he has handed in still goes out, under his own session.
  void disconnect();

  const wire::Session& session() const { return _session; }  // none while a sign-in is under way
  bool isSigningIn() const { return _isSigningIn; }
  // Changes with every `disconnect`: tells one player's requests from the next one's.
  int playerNumber() const { return _playerNumber; }

 protected:
  // The token for the next SignIn: the one held, unless a subclass knows a better one.
  virtual void provideToken(const Callback<const std::string&>& use) { use(_identity.token); }
  // Tells everybody who waits. The sign-in itself goes on, and a late reply still brings its session.
  virtual void endWait(const NetError* error, const messages::SignInReply* reply);

  Identity _identity;
  wire::Session _session;

 private:
  friend class PostPollConnection;

  void startSignIn(const SignInContinuation& continuation);
  void sendSignIn(const std::string& token);
  void onSignIn(const NetError* error, const messages::SignInReply* reply);
  NotificationHandler handlerOf(const Message& message) const;

  std::string _postURL;
  std::shared_ptr<PostPollConnection> _transport;
  std::map<int, NotificationHandler> _handlers;  // by message id
  SignInOptions _options;
  std::vector<SignInContinuation> _waiting;
  bool _isSigningIn = false;
  int _signInNumber = 0;  // answers to an earlier sign-in are dropped
  int _playerNumber = 0;
};
