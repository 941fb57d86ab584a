/*
 * Puts a time limit on signing in, renews the social token when it is old, and passes pushed
 * achievements on. connect starts the limit, and endWait stops it, also when the limit itself has
 * run out. setUp must run before connect, since it makes the timer.
 */
#include "game/core/server/KestrinServerConnection.h"

#include "game/core/settings/GameSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/GameNews.h"
#include "net/RestHelper.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"

void KestrinServerConnection::setUp() {
  ServerConnection::setUp();
  _signInLimit =
      make<Timer>(SignInTimeoutMs, 1, Callback<>(bind(&KestrinServerConnection::onSignInTimeout)).weak());
  setHandler(messages::Achievement(), [](const Message& pushed) {
    GameNews::achievement.tell(static_cast<const messages::Achievement&>(pushed));
  });
}

void KestrinServerConnection::checkNetAvailable(const Callback<bool>& onAnswer) {
  const std::string url = GameSettings::OnlineCheckURL();
  if (GameSettings::isAllowedHost(url)) return RestHelper::checkOnline(url, onAnswer);
  // Answers from a timer, not in the middle of the call.
  Timer::once(0, [onAnswer = onAnswer.weak()] { onAnswer(false); });  // an installation without servers
}

void KestrinServerConnection::connect(const Identity& identity, bool createGuestAccount,
                                      const SignInContinuation& continuation) {
  _signInLimit->reset();
  _signInLimit->start();
  signIn(identity, {createGuestAccount, LocalStorage::getOldRaveID()}, continuation);
}

void KestrinServerConnection::provideToken(const Callback<const std::string&>& use) {
  const double now = Platform::the().clock->wallClockMs();
  // A social token fetched 29 minutes ago is used again, one of 31 minutes is not.
  const bool isGood = !_identity.token.empty() && now - _tokenFetchedAtMs <= TokenLifeMs;
  if (_identity.kind != Identity::Kind::Social || isGood) return use(_identity.token);
  // Counted from the request, so a slow fetch makes the token seem older, never younger.
  _tokenFetchedAtMs = now;
  GameLinks::the().fetchSocialToken(use);
}

void KestrinServerConnection::endWait(const NetError* error, const messages::SignInReply* reply) {
  // Stopped first, so that a sign-in begun while the result is passed on would keep its own limit.
  _signInLimit->stop();
  ServerConnection::endWait(error, reply);
}

void KestrinServerConnection::onSignInTimeout() {
  const NetError error{NetError::SignInTimeout};
  endWait(&error, nullptr);
}
