#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "net/social/RaveBase.h"
#include "net/social/RaveUser.h"

enum class RaveProviderType { Facebook, GooglePlus, Twitter, Tavrin };

// The client of the device's social extension: one operation for each of its methods. Only RaveInterface uses
// it. On a device without the extension it answers as if nobody were logged in. Callbacks hold their objects
// weakly; an error is a text, empty when all went well.
class Rave : public RaveBase {
 public:
  static constexpr int responseTimeoutSeconds = 30;

  using Error = const std::string&;
  using Done = Callback<Error>;
  using Outcome = Callback<bool, Error>;

  // Makes the one client of the run, and starts the extension with these texts, Booleans and integers. The
  // callback gets no client when that failed.
  static void init(const Callback<const std::shared_ptr<Rave>&, Error>& onInitComplete,
                   const ValueMap& settingKeys);
  static bool isSupported();  // false before `init`
  static void forgetRun();    // as at program start, for tests

  // Scenes of the service: they answer when the player has finished.
  void showLoginScene(const Outcome& onLoggedIn);
  void loginAsGuest(const Outcome& onLoggedIn);
  void loginWithProvider(RaveProviderType provider, const Outcome& onLoggedIn);
  void connectToProvider(RaveProviderType provider, const Outcome& onConnected);
  void showAccountScene(const Callback<bool>& onSignedOut);

  bool isLoggedIn() { return call("isLoggedIn").boolean(); }
  void logout() { call("logout"); }
  void checkProviderReadiness(RaveProviderType provider, const Outcome& onReady);
  bool isProviderReady(RaveProviderType provider);
  void getAccessToken(const Callback<const std::string&, Error>& onToken);

  // The getters answer from what the extension holds, the updates fetch it anew.
  std::optional<RaveUser> getCurrentUser();
  void updateCurrentUser(const Done& onDone) { update("updateCurrentUser", {}, onDone); }
  std::optional<RaveUser> getUser(const std::string& raveId);
  void updateUser(const std::string& raveId, const Done& onDone) { update("updateUser", {raveId}, onDone); }
  RaveUsers contactsGetAll();
  void contactsUpdateAll(const Done& onDone) { update("contactsUpdateAll", {}, onDone); }
  RaveUsers contactsGetThisApp();
  void contactsUpdateThisApp(const Done& onDone) { update("contactsUpdateThisApp", {}, onDone); }
  RaveUsers contactsGetFacebook();
  void contactsUpdateFacebook(const Done& onDone) { update("contactsUpdateFacebook", {}, onDone); }

  void getFacebookFriends(const Callback<const RaveUsers&, Error>& onFriends);
  // The callback gets whether the request was completed, its address, and the error.
  void sendFacebookRequest(const std::vector<std::string>& facebookIds, const std::string& title,
                           const std::string& message,
                           const Callback<bool, const std::string&, Error>& onDone);
  void processIncomingFacebookRequest(const std::string& link, const Callback<const ValueMap&>& onResult);

 private:
  void setSetting(const std::string& name, const Value& value);
  void update(const std::string& method, ValueList arguments, const Done& onDone);
  // A call whose answer is one flag and an error.
  void ask(const std::string& method, ValueList arguments, const char* flag, const Outcome& onAnswer,
           int timeoutSeconds = 0);
};
