/*
 * Keeps one client, the current profile and a cache of other players for the whole run, and turns
 * the game's requests into calls on that client. `init` has to deliver the client first; until
 * then, and after a failed start, requests that need it answer at once with an empty or negative
 * result. Getters such as `getRaveID` read the stored profile, which `refreshProfile` renews from
 * the extension, making up a guest if there is none. Logins and login broadcasts go through it, so
 * the getters are up to date when a login's callback runs.
 */
#include "net/social/RaveInterface.h"

#include <algorithm>
#include <utility>

#include "framework/Console.h"
#include "net/social/Rave.h"
#include "platform/core/Timer.h"

namespace {

using Outcome = RaveInterface::Outcome;

constexpr double GuestLoginWaitMs = 10000;
// 21600 s are 6 hours; Facebook and Google+ contacts share the interval.
constexpr int ContactsUpdateSeconds = 21600;
// An empty list to point at: for Friends callbacks it means "has no friends", while a null pointer
// means that the service gave no answer.
const RaveUsers Nobody;

struct Social {
  std::shared_ptr<Rave> client;  // none before the start, and after one that failed
  std::optional<RaveUser> profile;
  RaveInterface::UsersByID userCache;
};

Social& social() {
  static Social state;
  return state;
}

const std::shared_ptr<Rave>& client() {
  return social().client;
}

// Getters built on this don't ask the extension. Without a stored profile they give empty texts.
RaveUser profileOrNobody() {
  return social().profile.value_or(RaveUser());
}

std::string outcomeText(bool flag, const std::string& error) {
  return (flag ? "true " : "false ") + error;
}

ValueMap startSettings(const RaveInterface::Keys& keys) {
  ValueMap settings;
  settings["RaveAllowForceDisconnect"] = false;
  // GuestLoginWait starts no login itself but only listens for the broadcast, so it relies on this
  // being on.
  settings["RaveAutoGuestLogin"] = true;
  settings["RaveInitGameCenterOnStartUp"] = false;
  settings["RaveIOSUseIDFAForDeviceID"] = false;
  settings["RaveTWConsumerSecret"] = keys.TwitterSecret;
  settings["RaveTWConsumerKey"] = keys.TwitterKey;
  settings["RaveTWCallbackURL"] = keys.TwitterCallbackURL;
  settings["RaveFBApplicationId"] = keys.FacebookAppId;
  settings["RaveFBContactsUpdateInterval"] = ContactsUpdateSeconds;
  settings["RaveFBAlwaysUseLiveContacts"] = true;
  settings["RaveFBAutoUpdateContactsOnConnect"] = true;
  settings["RaveFBReadPermissions"] = "basic_info,email";
  settings["RaveConfigUpdateInterval"] = 0;
  settings["RaveLogLevel"] = "error";
  settings["RaveServerURL"] = keys.ServerURL;
  settings["RaveApplicationID"] = keys.ApplicationID;
  settings["RaveGplusContactsUpdateInterval"] = ContactsUpdateSeconds;
  settings["RaveGplusClientID"] = keys.GplusClientID;
  settings["RaveAutoCrossAppLogin"] = true;
  settings["RaveThirdPartySource"] = "durizuzavor";
  return settings;
}

// Leaves a stored profile behind in any case. `getUserProfile` does the storing; the guest is made
// up only when it comes back with nothing.
void refreshProfile() {
  if (const auto profile = RaveInterface::getUserProfile()) {
    return Console::info("Got a profile " + profile->logText());
  }
  Console::info("Didn't get a profile");
  RaveInterface::makeGuestProfile();
}

void onLoginStatus(Event& event) {
  // Throws std::bad_cast for an event of another type. The flag and the error are only logged: who
  // plays now is read from the extension.
  const auto& status = dynamic_cast<RaveEvent&>(event);
  Console::info("Rave LoginStatus " + outcomeText(status.isLoggedIn, status.error));
  refreshProfile();
}

// The extension logs a guest in by itself and then broadcasts. The timer keeps the wait alive.
class GuestLoginWait : public Object {
 public:
  // A function object has no owner, so it stays held even through `weak()`. `showAccountScreen`
  // relies on that when it passes a lambda.
  explicit GuestLoginWait(const Callback<>& onLogin) : _onLogin(onLogin.weak()) {}

  void setUp() override {
    client()->addEventListener(RaveEvent::LOGIN_STATUS, bind(&GuestLoginWait::end));
    _timeout = Timer::once(GuestLoginWaitMs, bind(&GuestLoginWait::giveUp));
  }

 private:
  void giveUp() {
    Console::info("timeout waiting for login event");
    // Without a callback nobody waits for the outcome, and giving up ends with the log line.
    if (_onLogin) end();
  }

  // Reached by the broadcast or by the timeout, whichever comes first. The callback that calls
  // this holds a strong copy of its owner meanwhile, so the object outlives the removal of its
  // listener and its timer.
  void end() {
    // A fresh `bind` works here because callbacks are equal when they name the same operation of
    // the same object.
    client()->removeEventListener(RaveEvent::LOGIN_STATUS, bind(&GuestLoginWait::end));
    if (const auto timeout = _timeout.lock()) timeout->stop();
    // Before `_onLogin`, which may read the profile at once.
    refreshProfile();
    _onLogin();
  }

  Callback<> _onLogin;
  // Weak, because the timer holds this object through its callback; a strong pointer would close a
  // circle.
  std::weak_ptr<Timer> _timeout;
};

// Without a provider the player chooses one in the service's own scene.
void logIn(std::optional<RaveProviderType> provider, const std::string& name, const Outcome& onComplete) {
  Console::info("RaveInterface: login with " + name);
  if (!client()) return onComplete(false, "Login not supported");
  // Weak, so that a login left open doesn't keep the caller's object alive; if that is gone, the
  // profile is still refreshed.
  const Outcome onAnswer = [name, onComplete = onComplete.weak()](bool loggedIn, const std::string& error) {
    Console::info("Got " + name + " Login complete callback: " + outcomeText(loggedIn, error));
    refreshProfile();
    onComplete(loggedIn, error);
  };
  provider ? client()->loginWithProvider(*provider, onAnswer) : client()->showLoginScene(onAnswer);
}

void connectTo(RaveProviderType provider, const std::string& name, const Outcome& onComplete) {
  Console::info("RaveInterface: connectTo" + name);
  if (!client()) return onComplete(false, "connect not supported");
  client()->connectToProvider(provider, onComplete);
}

// Callers learn only whether the provider is ready; the error goes to the log.
void checkProvider(RaveProviderType provider, const std::string& name, const Callback<bool>& onReady) {
  if (!client()) return onReady(false);
  client()->checkProviderReadiness(provider, [name, onReady = onReady.weak()](bool ready, Rave::Error error) {
    Console::info(name + "Connected: " + outcomeText(ready, error));
    onReady(ready);
  });
}

bool isProviderReady(RaveProviderType provider) {
  return client() && client()->isProviderReady(provider);
}

}  // namespace

void RaveInterface::init(const Keys& keys, const Callback<bool>& onInitted) {
  const auto onStarted = [onInitted = onInitted.weak()](const std::shared_ptr<Rave>& started, Rave::Error) {
    Console::info("Got rave callback");
    // Stored before anything else here, since `getUserProfile` and `loginAsGuest` read it through
    // `client()`. A failed start stores null, which sends later requests down their branches
    // without a client.
    social().client = started;
    if (!started) return onInitted(false);
    started->addEventListener(RaveEvent::LOGIN_STATUS, &onLoginStatus);
    if (getUserProfile()) {
      refreshProfile();
    } else if (isSupported()) {
      loginAsGuest();
    }
    // Doesn't wait for the guest login begun above: the profile may still be missing when this
    // runs.
    onInitted(true);
  };
  Rave::init(onStarted, startSettings(keys));
}

bool RaveInterface::isInitialized() {
  return client() != nullptr;
}
bool RaveInterface::isSupported() {
  return Rave::isSupported();
}

void RaveInterface::forgetRun() {
  social() = Social();
  Rave::forgetRun();
}

// The profile.

bool RaveInterface::isLoggedIn() {
  return client() && client()->isLoggedIn();
}
bool RaveInterface::isGuest() {
  return !social().profile || social().profile->isGuest;
}
std::string RaveInterface::getRaveID() {
  return profileOrNobody().raveId;
}
std::string RaveInterface::getDisplayName() {
  return profileOrNobody().displayName;
}
std::string RaveInterface::getProfilePicURL() {
  return profileOrNobody().pictureURL;
}
std::string RaveInterface::getFBUID() {
  return profileOrNobody().facebookId;
}
std::string RaveInterface::getGplusID() {
  return profileOrNobody().googlePlusId;
}
std::string RaveInterface::getTAVID() {
  return profileOrNobody().thirdPartyId;
}
std::string RaveInterface::getEmail() {
  return profileOrNobody().email;
}

std::optional<RaveUser> RaveInterface::getUserProfile() {
  // Replaces the stored profile even when the extension has no user, which also drops a made-up
  // guest until `refreshProfile` makes another. Without a client the stored one stays.
  if (client()) social().profile = client()->getCurrentUser();
  return social().profile;
}

// Despite its name, `onError` is called on success too, with an empty text and after the profile
// was refreshed. Without a client the text is empty as well.
void RaveInterface::updateCurrentUser(const Callback<const std::string&>& onError) {
  if (!client()) return onError("");
  client()->updateCurrentUser([onError = onError.weak()](Rave::Error error) {
    if (error.empty()) refreshProfile();
    onError(error);
  });
}

void RaveInterface::makeGuestProfile() {
  // `emplace` builds a new user in place of the old one, so no id or name of an earlier account
  // remains.
  social().profile.emplace().isGuest = true;
}

void RaveInterface::getAuthToken(const Callback<const std::string&>& onComplete) {
  if (!client()) return onComplete("");
  client()->getAccessToken([onComplete = onComplete.weak()](const std::string& token, Rave::Error error) {
    // With an error the token is dropped, whatever it holds.
    onComplete(error.empty() ? token : "");
  });
}

void RaveInterface::verifyLoginAuth(const Callback<Verdict>& onVerdict) {
  if (!client()) return onVerdict(Verdict::Unanswered);
  client()->getAccessToken([onVerdict = onVerdict.weak()](const std::string& token, Rave::Error error) {
    // Only a timeout counts as unanswered. No error but an empty token isn't valid either and
    // gives Refused.
    const Verdict failed = error == Rave::TimeoutError ? Verdict::Unanswered : Verdict::Refused;
    onVerdict(error.empty() && !token.empty() ? Verdict::Valid : failed);
    // Only after a check does the extension know which providers are ready.
    if (!getFBUID().empty()) return getFacebookConnected({});
    if (!getGplusID().empty()) getGooglePlusConnected({});
  });
}

// Logins.

void RaveInterface::showLoginScreen(const Outcome& onComplete) {
  logIn(std::nullopt, "Rave", onComplete);
}
void RaveInterface::loginWithFacebook(const Outcome& onComplete) {
  logIn(RaveProviderType::Facebook, "Facebook", onComplete);
}
void RaveInterface::loginWithGoogle(const Outcome& onComplete) {
  logIn(RaveProviderType::GooglePlus, "Google+", onComplete);
}
void RaveInterface::loginWithTwitter(const Outcome& onComplete) {
  logIn(RaveProviderType::Twitter, "Twitter", onComplete);
}

// Answers at once if no login can come or a guest is already there; otherwise GuestLoginWait
// answers after the broadcast, or after 10 s without one.
void RaveInterface::loginAsGuest(const Callback<>& onLogin) {
  if (!client() || !isSupported()) {  // no broadcast would come
    makeGuestProfile();
    return onLogin();
  }
  // The order matters: `getUserProfile` renews the profile that `isGuest` looks at. It also has to
  // be tested itself, because `isGuest` is true without a profile.
  if (getUserProfile() && isGuest()) {
    refreshProfile();
    return onLogin();
  }
  make<GuestLoginWait>(onLogin);
}

void RaveInterface::showAccountScreen(const Callback<bool>& onSignedOut) {
  if (!client()) return onSignedOut(false);
  client()->showAccountScene([onSignedOut = onSignedOut.weak()](bool signedOut) {
    Console::info("showAccountScreen innerDone " + outcomeText(signedOut, ""));
    // `isGuest` looks at the stored profile here, while `getCurrentUser` asks the client. A new
    // guest is needed if an account was signed out or no user is left; a guest who is still there
    // is just refreshed.
    if (signedOut && (!client()->getCurrentUser() || !isGuest())) {
      social().profile.reset();
      // The caller hears of the sign-out only when the guest login has ended.
      return loginAsGuest([onSignedOut] { onSignedOut(true); });
    }
    refreshProfile();
    onSignedOut(signedOut);
  });
}

void RaveInterface::logout() {
  // Without a client this reset is what makes `refreshProfile` find nobody and make up a guest.
  social().profile.reset();
  if (client()) client()->logout();
  refreshProfile();
}

// Providers.

void RaveInterface::connectToFacebook(const Outcome& onComplete) {
  connectTo(RaveProviderType::Facebook, "Facebook", onComplete);
}
void RaveInterface::connectToGooglePlus(const Outcome& onComplete) {
  connectTo(RaveProviderType::GooglePlus, "GooglePlus", onComplete);
}
bool RaveInterface::isFacebookConnected() {
  return isProviderReady(RaveProviderType::Facebook);
}
bool RaveInterface::isGooglePlusConnected() {
  return isProviderReady(RaveProviderType::GooglePlus);
}
bool RaveInterface::isTwitterConnected() {
  return isProviderReady(RaveProviderType::Twitter);
}
void RaveInterface::getFacebookConnected(const Callback<bool>& onReady) {
  checkProvider(RaveProviderType::Facebook, "Facebook", onReady);
}
void RaveInterface::getGooglePlusConnected(const Callback<bool>& onReady) {
  checkProvider(RaveProviderType::GooglePlus, "Gplus", onReady);
}

// Friends and other players.

RaveUsers RaveInterface::getCachedGameFriends() {
  return client() ? client()->contactsGetThisApp() : RaveUsers();
}

void RaveInterface::getGameFriends(const Friends& onFriends) {
  if (isGuest() || !client()) return onFriends(&Nobody);
  client()->contactsUpdateThisApp([onFriends = onFriends.weak()](Rave::Error error) {
    // Lives only during the callback: whoever wants to keep the friends has to copy them.
    const RaveUsers friends = getCachedGameFriends();
    onFriends(error.empty() ? &friends : nullptr);
  });
}

void RaveInterface::getAllFriends(const Friends& onFriends) {
  if (isGuest() || !client()) return onFriends(&Nobody);
  client()->contactsUpdateAll([onFriends = onFriends.weak()](Rave::Error error) {
    const RaveUsers friends = client()->contactsGetAll();
    onFriends(error.empty() ? &friends : nullptr);
  });
}

void RaveInterface::getFacebookFriends(const Friends& onFriends) {
  // Asks for a Facebook id instead of an account, unlike the other two friend requests.
  if (getFBUID().empty() || !client()) return onFriends(&Nobody);
  client()->getFacebookFriends([onFriends = onFriends.weak()](const RaveUsers& friends, Rave::Error error) {
    onFriends(error.empty() ? &friends : nullptr);
  });
}

// A cached player is answered before this returns and isn't asked for again, so later changes to
// his profile stay unseen until `forgetRun`.
void RaveInterface::getUser(const std::string& raveId, const Callback<const RaveUser*>& onUser) {
  const auto cached = social().userCache.find(raveId);
  if (cached != social().userCache.end()) return onUser(&cached->second);
  if (!client()) return onUser(nullptr);
  client()->updateUser(raveId, [raveId, onUser = onUser.weak()] {
    const auto user = client()->getUser(raveId);
    // The pointer leads into the map, whose entries stay in place when others are added. An
    // unknown player isn't cached, so the next request asks again.
    onUser(user ? &(social().userCache[raveId] = *user) : nullptr);
  });
}

void RaveInterface::getUsers(const std::vector<std::string>& raveIds,
                             const Callback<const UsersByID&>& onUsers) {
  struct Search {
    UsersByID found;
    std::ptrdiff_t open = 0;
  };
  const auto search = std::make_shared<Search>();
  // Counted before the first request, because cached players answer inside the loop: counting
  // along the way could reach 0 too early. For "a", "", "a" it is 2; both lookups answer, and
  // `found` holds one entry.
  search->open = std::ranges::count_if(raveIds, [](const std::string& id) { return !id.empty(); });
  if (search->open == 0) return onUsers({});
  for (const std::string& id : raveIds) {
    if (id.empty()) continue;
    getUser(id, [search, onUsers = onUsers.weak()](const RaveUser* user) {
      if (user) search->found[user->raveId] = *user;
      if (--search->open == 0) onUsers(search->found);
    });
  }
}

void RaveInterface::sendFacebookRequest(const std::vector<std::string>& facebookIds, const std::string& title,
                                        const std::string& message, const Outcome& onCompleted) {
  if (!client()) return onCompleted(false, "");
  // The second value of the answer is dropped; the caller gets the completion and the error.
  client()->sendFacebookRequest(
      facebookIds, title, message,
      [onCompleted = onCompleted.weak()](bool completed, const std::string&, Rave::Error error) {
        onCompleted(completed, error);
      });
}

void RaveInterface::processIncomingFacebookRequest(const std::string& url,
                                                   const Callback<const ValueMap&>& onResult) {
  if (!client()) return onResult({});
  client()->processIncomingFacebookRequest(url, onResult);
}
