#pragma once

#include <memory>

#include "net/ServerConnection.h"

class Timer;

// The game's connection to its server. It signs in with the player's social profile or maker account, keeps
// the social token fresh, limits the wait for a sign-in, and takes the achievements that the server pushes.
class KestrinServerConnection : public ServerConnection {
 public:
  static constexpr double SignInTimeoutMs = 20000;  // real time
  static constexpr double TokenLifeMs = 30 * 60 * 1000;

  using ServerConnection::ServerConnection;
  void setUp() override;

  // The online check, on the address of the settings.
  static void checkNetAvailable(const Callback<bool>& onAnswer);

  void connect(const Identity& identity, bool createGuestAccount, const SignInContinuation& continuation);

 protected:
  void provideToken(const Callback<const std::string&>& use) override;
  void endWait(const NetError* error, const messages::SignInReply* reply) override;

 private:
  void onSignInTimeout();

  std::shared_ptr<Timer> _signInLimit;
  double _tokenFetchedAtMs = 0;  // wall clock
};
