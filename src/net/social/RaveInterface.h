#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "net/social/RaveUser.h"
#include "platform/core/Callback.h"

// The game's one way to the social service: the player's profile (an account or a guest of the service),
// logins, the access token, friends and other players. Changing who plays is LoginHelper's.
//
// Every callback is called exactly once, some before the operation returns, and holds its object weakly. An
// empty text stands for none.
class RaveInterface {
 public:
  RaveInterface() = delete;

  using Outcome = Callback<bool, const std::string&>;  // whether it worked, and the service's error
  using Friends = Callback<const RaveUsers*>;

  // Who the game is to the service and its providers.
  struct Keys {
    std::string ServerURL, ApplicationID;
    std::string FacebookAppId, GplusClientID;
    std::string TwitterKey, TwitterSecret, TwitterCallbackURL;
  };
  // After a start that failed there is no profile, no login and no friend for the rest of the run.
  static void init(const Keys& keys, const Callback<bool>& onInitted);
  static bool isInitialized();
  static bool isSupported();  // the device has the social extension
  static void forgetRun();    // as at program start, for tests

  // The profile. While the service has none, a guest without an id is made up.
  static bool isLoggedIn();  // at the service, which a guest is too
  static bool isGuest();     // also without a profile
  static std::string getRaveID();
  static std::string getDisplayName();
  static std::string getProfilePicURL();
  static std::string getFBUID();
  static std::string getGplusID();
  static std::string getTAVID();
  static std::string getEmail();
  static std::optional<RaveUser> getUserProfile();  // reads it from the extension anew
  static void updateCurrentUser(const Callback<const std::string&>& onError = {});  // from the service
  static void makeGuestProfile();

  static void getAuthToken(const Callback<const std::string&>& onComplete);  // never to be kept or logged
  enum class Verdict { Valid, Refused, Unanswered };
  static void verifyLoginAuth(const Callback<Verdict>& onVerdict);

  // Logins; the profile is the new one when they answer.
  static void showLoginScreen(const Outcome& onComplete);
  static void loginWithFacebook(const Outcome& onComplete);
  static void loginWithGoogle(const Outcome& onComplete);
  static void loginWithTwitter(const Outcome& onComplete);
  static void loginAsGuest(const Callback<>& onLogin = {});
  static void showAccountScreen(const Callback<bool>& onSignedOut);
  static void logout();

  // Providers of the account. The tests answer from what the last check found.
  static void connectToFacebook(const Outcome& onComplete);
  static void connectToGooglePlus(const Outcome& onComplete);
  static bool isFacebookConnected();
  static bool isGooglePlusConnected();
  static bool isTwitterConnected();
  static void getFacebookConnected(const Callback<bool>& onReady);
  static void getGooglePlusConnected(const Callback<bool>& onReady);

  // Friends: those that the extension holds, and those that the service gives. None: no answer.
  static RaveUsers getCachedGameFriends();
  static void getGameFriends(const Friends& onFriends);  // contacts who play this game
  static void getAllFriends(const Friends& onFriends);
  static void getFacebookFriends(const Friends& onFriends);

  // Public profiles, kept for the run. Who is unknown is none, or left out.
  using UsersByID = std::map<std::string, RaveUser>;
  static void getUser(const std::string& raveId, const Callback<const RaveUser*>& onUser);
  static void getUsers(const std::vector<std::string>& raveIds, const Callback<const UsersByID&>& onUsers);

  // Requests between friends on Facebook. The result of an incoming one names its sender in "from".
  static void sendFacebookRequest(const std::vector<std::string>& facebookIds, const std::string& title,
                                  const std::string& message, const Outcome& onCompleted);
  static void processIncomingFacebookRequest(const std::string& url,
                                             const Callback<const ValueMap&>& onResult);
};
