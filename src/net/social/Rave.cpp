/*
 * Translates typed calls into named methods of the device's extension, and its loosely typed
 * answers back into users, flags and texts. Getters use `call` and return their result directly.
 * Longer operations go through `contextInvokeWaitResponse` with a small reader that picks the
 * fields out of the answer map and passes them to a weakly held callback. `update` and `ask` are
 * the two common shapes of such a reader. The single client lives in `theClient`, which `init`
 * fills and `forgetRun` empties.
 */
#include "net/social/Rave.h"

namespace {

std::shared_ptr<Rave>& theClient() {
  static std::shared_ptr<Rave> client;
  return client;
}

const char* nameOf(RaveProviderType provider) {
  // Indexed by the enum's value, so the names must stay in the order of RaveProviderType, and a
  // new provider needs its name at the same place.
  constexpr const char* Names[] = {"Facebook", "Google+", "Twitter", "Tavrin"};
  return Names[static_cast<int>(provider)];
}

std::optional<RaveUser> userIn(const Value& record) {
  // An answer that isn't a map holds no user, and gives none instead of an error.
  if (record.kind() != Value::Kind::Map) return std::nullopt;
  return RaveUser::fromRecord(record.map());
}

RaveUsers usersIn(const Value& list) {
  RaveUsers users;
  for (const Value& record : list.list()) {
    // Records without a user are skipped, so the result can be shorter than the list: three
    // records with one unreadable give two users.
    if (const auto user = userIn(record)) users.push_back(*user);
  }
  return users;
}

}  // namespace

void Rave::init(const Callback<const std::shared_ptr<Rave>&, Error>& onInitComplete,
                const ValueMap& settingKeys) {
  // A client that already has its context is handed out again at once; the new settings are then
  // ignored and the extension isn't started twice.
  if (isSupported()) return onInitComplete(theClient(), "");
  theClient() = make<Rave>();
  // A device without the extension is no failure: the callback gets a client and an empty error,
  // also at once.
  if (!isSupported()) return onInitComplete(theClient(), "");
  // The settings go in before "init", so that the extension has them when it starts.
  for (const auto& [name, value] : settingKeys) theClient()->setSetting(name, value);
  theClient()->update("init", {}, [onInitComplete](Error error) {
    // A null client goes together with a text in the error, so the receiver must look before using
    // it.
    onInitComplete(error.empty() ? theClient() : nullptr, error);
  });
}

bool Rave::isSupported() {
  // Tests the pointer first, as there is no client before `init` or after `forgetRun`.
  return theClient() && theClient()->hasContext();
}

void Rave::forgetRun() {
  // Drops only this reference; whoever still holds the client keeps it.
  theClient().reset();
}

void Rave::setSetting(const std::string& name, const Value& value) {
  // The value's kind picks the method, and at most one of the three applies. A value of another
  // kind, such as a map, is passed over in silence.
  if (value.kind() == Value::Kind::Text) call("setSettingString", {name, value});
  if (value.kind() == Value::Kind::Boolean) call("setSettingBoolean", {name, value});
  if (value.kind() == Value::Kind::Number) call("setSettingInteger", {name, value});
}

void Rave::update(const std::string& method, ValueList arguments, const Done& onDone) {
  const auto read = [onDone = onDone.weak()](const ValueMap& answer) { onDone(answer["error"].text()); };
  contextInvokeWaitResponse(method, std::move(arguments), read, responseTimeoutSeconds);
}

void Rave::ask(const std::string& method, ValueList arguments, const char* flag, const Outcome& onAnswer,
               int timeoutSeconds) {
  // `flag` is captured as a bare pointer and read when the answer comes, so it must outlive the
  // call. The callers pass literals.
  const auto read = [flag, onAnswer = onAnswer.weak()](const ValueMap& answer) {
    onAnswer(answer[flag].boolean(), answer["error"].text());
  };
  contextInvokeWaitResponse(method, std::move(arguments), read, timeoutSeconds);
}

void Rave::showLoginScene(const Outcome& onLoggedIn) {
  // The scenes give no timeout and so get the default of 0, since a player may take as long as he
  // likes.
  ask("showLoginScene", {}, "loggedIn", onLoggedIn);
}

void Rave::loginAsGuest(const Outcome& onLoggedIn) {
  ask("loginAsGuest", {}, "loggedIn", onLoggedIn);
}

void Rave::loginWithProvider(RaveProviderType provider, const Outcome& onLoggedIn) {
  ask("loginWithProvider", {nameOf(provider)}, "loggedIn", onLoggedIn);
}

void Rave::connectToProvider(RaveProviderType provider, const Outcome& onConnected) {
  ask("connectToProvider", {nameOf(provider)}, "connected", onConnected);
}

void Rave::showAccountScene(const Callback<bool>& onSignedOut) {
  // The error is dropped here: the receiver learns only whether the player has signed out.
  ask("showAccountScene", {}, "signedOut",
      [onSignedOut = onSignedOut.weak()](bool signedOut, Error) { onSignedOut(signedOut); });
}

void Rave::checkProviderReadiness(RaveProviderType provider, const Outcome& onReady) {
  // No player has to act here, so unlike the scenes this has the limit of 30 seconds.
  ask("checkProviderReadiness", {nameOf(provider)}, "ready", onReady, responseTimeoutSeconds);
}

bool Rave::isProviderReady(RaveProviderType provider) {
  return call("isProviderReady", {nameOf(provider)}).boolean();
}

void Rave::getAccessToken(const Callback<const std::string&, Error>& onToken) {
  const auto read = [onToken = onToken.weak()](const ValueMap& answer) {
    onToken(answer["accessToken"].text(), answer["error"].text());
  };
  contextInvokeWaitResponse("getAccessToken", {}, read, responseTimeoutSeconds);
}

std::optional<RaveUser> Rave::getCurrentUser() {
  // Empty when the extension's answer holds no user record.
  return userIn(call("getCurrentUser"));
}

std::optional<RaveUser> Rave::getUser(const std::string& raveId) {
  return userIn(call("getUser", {raveId}));
}

RaveUsers Rave::contactsGetAll() {
  return usersIn(call("contactsGetAll"));
}

RaveUsers Rave::contactsGetThisApp() {
  return usersIn(call("contactsGetThisApp"));
}

RaveUsers Rave::contactsGetFacebook() {
  return usersIn(call("contactsGetFacebook"));
}

void Rave::getFacebookFriends(const Callback<const RaveUsers&, Error>& onFriends) {
  const auto read = [onFriends = onFriends.weak()](const ValueMap& answer) {
    // The list and the error are passed on together, so an empty list alone doesn't tell a failure
    // from a player without friends.
    onFriends(usersIn(answer["friends"]), answer["error"].text());
  };
  contextInvokeWaitResponse("getFacebookFriends", {}, read, responseTimeoutSeconds);
}

void Rave::sendFacebookRequest(const std::vector<std::string>& facebookIds, const std::string& title,
                               const std::string& message,
                               const Callback<bool, const std::string&, Error>& onDone) {
  std::string ids;
  // Joins the ids with commas: "12" and "34" become "12,34", and no ids give an empty text. An id
  // must not contain a comma itself.
  for (const std::string& id : facebookIds) ids += (ids.empty() ? "" : ",") + id;
  const auto read = [onDone = onDone.weak()](const ValueMap& answer) {
    onDone(answer["isCompleted"].boolean(), answer["resultURL"].text(), answer["error"].text());
  };
  contextInvokeWaitResponse("sendFacebookRequest", {ids, title, message}, read);
}

void Rave::processIncomingFacebookRequest(const std::string& link,
                                          const Callback<const ValueMap&>& onResult) {
  // The answer map is passed on whole, without picking out an error as the other readers do; the
  // receiver has to look into it himself.
  contextInvokeWaitResponse("processIncomingFacebookRequest", {link}, onResult.weak());
}
