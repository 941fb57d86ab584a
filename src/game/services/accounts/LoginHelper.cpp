/*
 * Answers who is logged in and carries out logins, logouts and the switch of the player's data
 * that follows. A login checks the network, lets either the social service or the maker's sign-in
 * page ask the player, and on success goes through `onLogin`. One `LoginFlow` carries the method
 * and both callbacks through these steps. `switchPlayer` must run after the identity has changed,
 * since the lookups here read it live from the two account interfaces.
 */
#include "game/services/accounts/LoginHelper.h"

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/Settings.h"
#include "game/core/shell/AmazonFirePhoneInterface.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/GameNews.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/core/shell/WhereAsked.h"
#include "game/kit/loading/LateSpinner.h"
#include "game/kit/loading/RefreshingData.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/services/accounts/TAVIDInterface.h"
#include "game/services/friends/FriendsFetch.h"
#include "game/services/friends/FriendsList.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/marketing/TapjoyInterface.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "net/social/RaveInterface.h"
#include "platform/core/Platform.h"
#include "platform/services/WebView.h"
#include "renderer/elements/VortStage.h"

namespace {

// One of the social service's ways in.
struct LoginMethod {
  const char* channel;  // for analytics; empty: the player chooses in the service's scene
  void (*logIn)(const RaveInterface::Outcome&);
  void (*connect)(const RaveInterface::Outcome&);  // to an account that is logged in already
};
constexpr LoginMethod WithFacebook = {"facebook", &RaveInterface::loginWithFacebook,
                                      &RaveInterface::connectToFacebook};
constexpr LoginMethod WithGoogle = {"gplus", &RaveInterface::loginWithGoogle,
                                    &RaveInterface::connectToGooglePlus};
// Without `connect`, `startLogin` goes on to the service's login scene even for a player who is
// logged in.
constexpr LoginMethod WithAny = {"", &RaveInterface::showLoginScreen, nullptr};

struct LoginFlow {
  LoginMethod method;
  Callback<> onDone, onUpdateComplete;
};

void reportLoginEvent(const std::string& name, const std::string& channel, const char* key = nullptr,
                      const std::string& value = {}) {
  ValueMap figures;
  if (!channel.empty()) figures["channel"] = channel;
  if (key) figures[key] = value;
  EventUtils::customEvent(name, 1, 1, {"social", "social_login", ""}, figures);
}

// Used when the login method names no channel. With several providers connected the first match
// counts, so Facebook wins over the maker account, Google and Twitter.
std::string chosenChannel() {
  if (RaveInterface::isFacebookConnected()) return "facebook";
  if (!RaveInterface::getTAVID().empty()) return "tavrin";
  if (RaveInterface::isGooglePlusConnected()) return "gplus";
  return RaveInterface::isTwitterConnected() ? "twitter" : "";
}

std::string idOnChannel(const std::string& channel) {
  if (channel == "facebook") return RaveInterface::getFBUID();
  return channel == "tavrin" ? RaveInterface::getTAVID() : "n/a";
}

void onSocialAnswer(const LoginFlow& flow, bool loggedIn, const std::string& error) {
  Console::info("login callback loggedIn: " + std::string(loggedIn ? "true " : "false ") + error);
  if (const auto profile = RaveInterface::getUserProfile())
    Console::info("Rave profile: " + profile->logText());
  // A failed login leaves the player as he was, so no reload follows and the update counts as
  // complete at once. An empty error is not reported.
  if (!loggedIn) {
    if (!error.empty()) reportLoginEvent("login_error", flow.method.channel, "error", error);
    return flow.onUpdateComplete();
  }
  LoginHelper::onLogin(flow.onUpdateComplete);
  const std::string channel = *flow.method.channel ? flow.method.channel : chosenChannel();
  reportLoginEvent("login", channel, "channel_id", idOnChannel(channel));
}

void logInSocially(const LoginFlow& flow) {
  const bool freesTextures = ZIREvaInterface::LowMemory;  // for the service's scenes
  if (freesTextures) KestrinTarvo::GameStage->clearStage();
  flow.method.logIn([flow, freesTextures](bool loggedIn, const std::string& error) {
    // The stage must be back before the answer is handled and `onDone` runs, as these may touch
    // what is on it.
    if (freesTextures) KestrinTarvo::GameStage->restoreStage();
    onSocialAnswer(flow, loggedIn, error);
    flow.onDone();
  });
}

// Nothing was switched, so there is no reload to wait for and both callbacks come at once.
void endUnchanged(const LoginFlow& flow) {
  flow.onDone();
  flow.onUpdateComplete();
}

void logInWithMaker(const LoginFlow& flow) {
  // Read before the page opens: Cancel clears the account, and comparing the two states shows
  // whether a player has really left.
  const bool hadAccount = TAVIDInterface::isAuthed();
  const bool isShown = TAVIDInterface::startTAVIDLoginWebview([flow, hadAccount](bool loggedIn) {
    if (loggedIn) {
      reportLoginEvent("login", "tavrin");
      LoginHelper::onLogin(flow.onUpdateComplete);
    } else {
      if (hadAccount && !TAVIDInterface::isAuthed()) LoginHelper::onLogout();  // Cancel has forgotten it
      flow.onUpdateComplete();
    }
    flow.onDone();
  });
  // False when a page is already up. That page answers the earlier request, so this flow has to be
  // ended here.
  if (!isShown) endUnchanged(flow);
}

void startLogin(const LoginMethod& method, const Callback<>& onDone, const Callback<>& onUpdateComplete) {
  // Held weakly, as a login can take long and the screen that asked may be gone by then.
  const LoginFlow flow = {method, onDone.weak(), onUpdateComplete.weak()};
  // An account that is already logged in keeps its identity: the provider is added to it and
  // `onLogin` is not run.
  if (method.connect && LoginHelper::isLoggedInWithRave()) {
    return method.connect([flow] {
      RaveInterface::getUserProfile();  // with the provider's id, without which none of its friends is
                                        // fetched
      FriendsList::getSelfData()->FBUID = RaveInterface::getFBUID();
      endUnchanged(flow);
      GameNews::strip.tell();
    });
  }
  const auto onChecked = [flow, asked = WhereAsked(), spinner = make<LateSpinner>()](bool isOnline) mutable {
    spinner.reset();
    // `asked` was taken when the login was requested. If the player has moved on during the check,
    // no login scene opens over the new place.
    if (!isOnline || !asked.isInFront()) return endUnchanged(flow);
    RaveInterface::isSupported() ? logInSocially(flow) : logInWithMaker(flow);
  };
  Gateway::ensureNetAvailable(onChecked, true, true);
}

// The account scene may have changed name, picture and providers.
void takeOverProfile() {
  const auto self = FriendsList::getSelfData();
  // Compared first, so that strip and map are told just when the picture differs.
  if (self->ProfilePictureURL != LoginHelper::getPictureURL()) {
    self->setProfilePic(LoginHelper::getPictureURL());
    GameNews::strip.tell();
    GameNews::map.tell();
  }
  self->setName(LoginHelper::getLoginName());
  self->FBUID = RaveInterface::getFBUID();
  FriendsFetch::updateFriends();
}

// A running hole is the former player's: it is reported and stored before his session and his store go.
void switchPlayer() {
  GameNews::playerLeaves.tell();
  Gateway::disconnect();
  LocalStorage::updateUser();
  // Comes after the store has changed hands, as data renewed earlier would still be the former
  // player's.
  PlayersOwn::renewAll();
  Settings::updateSettings();
  PlayerItems::init();
}

void tellMarketing() {
  // None of these calls is given the player, so they rely on the identity having changed already.
  TapjoyInterface::setUserID();
  LeanPlum::stop();
  LeanPlum::start();
  AmazonFirePhoneInterface::updateWidgetPlayerInfo();
}

}  // namespace

bool LoginHelper::isLoggedIn() {
  return isLoggedInWithRave() || isLoggedInWithTAVID();
}

bool LoginHelper::isLoggedInWithRave() {
  // The ID alone is not enough, as a guest has one at the service too.
  return RaveInterface::isSupported() && !RaveInterface::getRaveID().empty() && !RaveInterface::isGuest() &&
         RaveInterface::isLoggedIn();
}

bool LoginHelper::isLoggedInWithTAVID() {
  return TAVIDInterface::isAuthed();
}

bool LoginHelper::isRaveGuest() {
  return RaveInterface::isSupported() && RaveInterface::isGuest() && !RaveInterface::getRaveID().empty();
}

bool LoginHelper::shouldShowLogin() {
  const bool canLogIn = RaveInterface::isSupported() || Platform::the().webViews->supported();
  // Strictly above the threshold: with 10, hole 11 is the first that invites. `cmp_greater`
  // compares by value even if one side is unsigned.
  return canLogIn && !isLoggedIn() &&
         std::cmp_greater(PlayerItems::getCurrentHoleID(), GameSettings::ShowLoginLevelThreshold);
}

bool LoginHelper::isFacebookConnected() {
  return RaveInterface::isFacebookConnected();
}

bool LoginHelper::isGplusConnected() {
  return RaveInterface::isGooglePlusConnected();
}

bool LoginHelper::isTwitterConnected() {
  return RaveInterface::isTwitterConnected();
}

std::string LoginHelper::getLoginName() {
  if (isLoggedInWithRave()) return RaveInterface::getDisplayName();
  if (!isLoggedInWithTAVID()) return L["YOU"];
  const std::string& email = TAVIDInterface::Email;
  // Gives the part before the '@'. A text that begins with one would yield an empty name and is
  // kept whole; without any, `find` returns npos and the whole text stays.
  return email.starts_with('@') ? email : email.substr(0, email.find('@'));
}

std::string LoginHelper::getPictureURL() {
  return RaveInterface::getProfilePicURL();
}

std::string LoginHelper::getAccountID() {
  if (isLoggedInWithRave()) return RaveInterface::getRaveID();
  // The prefix keeps a maker user name apart from the service's own IDs.
  return isLoggedInWithTAVID() ? "tavid-" + TAVIDInterface::UserName : "";
}

std::string LoginHelper::getSocialID() {
  return isLoggedInWithRave() || isRaveGuest() ? RaveInterface::getRaveID() : "";
}

void LoginHelper::startFacebookLogin(const Callback<>& onDone, const Callback<>& onUpdateComplete) {
  startLogin(WithFacebook, onDone, onUpdateComplete);
}

void LoginHelper::startGoogleLogin(const Callback<>& onDone, const Callback<>& onUpdateComplete) {
  startLogin(WithGoogle, onDone, onUpdateComplete);
}

void LoginHelper::startGenericLogin(const Callback<>& onDone, const Callback<>& onUpdateComplete) {
  startLogin(WithAny, onDone, onUpdateComplete);
}

void LoginHelper::showAccountSettings(const Callback<>& onDone) {
  if (!isLoggedIn()) return startGenericLogin(onDone);
  if (!RaveInterface::isSupported()) {
    GenericDialog::showDialog("ACCOUNT", "Account settings not available");
    return;
  }
  // The spinner is put up right away and the scene opens a frame later, so the spinner can be
  // drawn first. The inner callback holds it too, and releases it when the answer comes.
  TimeMan::callAfterNextFrame([onDone = onDone.weak(), spinner = RefreshingData::show()] {
    Console::info("RaveInterface.showAccountScreen");
    RaveInterface::showAccountScreen([onDone, spinner](bool signedOut) mutable {
      Console::info("RaveInterface.showAccountScreen callback");
      spinner.release();
      signedOut ? onLogout() : takeOverProfile();
      onDone();
    });
  });
}

void LoginHelper::logout(const Callback<>& onDone) {
  GameNews::playerLeaves.tell();  // while it is still the account that plays
  RaveInterface::logout();
  // Without this the maker account would still count as logged in on a device that lacks the
  // service.
  if (!RaveInterface::isSupported()) TAVIDInterface::clear();
  // The switch waits for the guest login to end, so that it finds the new identity in place.
  RaveInterface::loginAsGuest([onDone = onDone.weak()] {
    onLogout();
    onDone();
  });
}

void LoginHelper::onLogin(const Callback<>& onUpdateComplete) {
  Console::info("Signed in");
  // The data are switched before `newPlayer` is told, so that its listeners find the new player's.
  switchPlayer();
  FriendsList::init();
  GameNews::newPlayer.tell();
  // Takes over `onUpdateComplete`, since this reload is what the caller waits for.
  GameLinks::the().refreshAfterSleep(false, true, onUpdateComplete);
  tellMarketing();
  FriendsList::initFriends(RaveInterface::getCachedGameFriends());
}

// Unlike `onLogin` it starts no reload and sets up no friends list.
void LoginHelper::onLogout() {
  Console::info("Signed out");
  switchPlayer();
  GameNews::newPlayer.tell();
  tellMarketing();
}
