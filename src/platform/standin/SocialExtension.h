#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/services/NativeExtensions.h"
#include "platform/standin/ServiceScene.h"
#include "platform/standin/StandInServer.h"

// The stand-in for the social service's extension. Somebody is always logged in: a guest, whom the device
// makes up by itself and so also without a network, or an account, for which a name is enough. Who it is
// stands in the encrypted store.
class SocialExtension : public ExtensionContext {
 public:
  explicit SocialExtension(StandInServer server) : _server(std::move(server)) {}

  Value call(std::string_view method, const ValueList& arguments) override;

  static bool holdsAccount();  // not a guest
  // Leaves a device as a login would, for `drive`. `login` is the server's answer to "social/login".
  static void storeLogin(const ValueMap& login);

 private:
  // A call that is answered later.
  struct Request {
    std::string responseId;
    ValueList arguments;
    std::string text(std::size_t index) const {
      return index < arguments.size() ? arguments[index].text() : "";
    }
  };
  using Answer = Callback<const ValueMap&>;

  Value answerAtOnce(std::string_view method, const Request& request);
  void init(const Request& request);
  void getAccessToken(const Request& request);
  void updateCurrentUser(const Request& request);
  void updateUser(const Request& request);
  void updateContacts(const Request& request);
  void getFacebookFriends(const Request& request);
  void checkProviderReadiness(const Request& request);
  void loginAsGuest(const Request& request);
  void processIncomingRequest(const Request& request);

  // Scenes, in SocialScenes.cpp.
  void showLoginScene(const Request& request);
  void showConnectScene(const Request& request);
  void showAccountScene(const Request& request);
  void showRequestScene(const Request& request);
  void openScene(const Request& request, Form form, const FormPanel::Handler& onButton);
  void closeScene(ValueMap answer, bool hasLoginChanged = false);
  void askInScene(const std::string& operation, const ValueMap& question, const Answer& onSuccess);
  void showInScene(const std::string& problem);
  void onLoginButton(const std::string& button, const FormFields& values);
  void onConnectButton(const std::string& button);
  void onAccountButton(const std::string& button);
  void onRequestButton(const std::string& button);

  // Asks the server in the name of who is logged in. A failure is an answer with an "error".
  void ask(const std::string& operation, ValueMap question, const Answer& onAnswer);
  void logIn(const ValueMap& login);
  void logInNewGuest();
  void takeUser(const Value& user);
  void tell(const std::string& code, const ValueMap& level);
  void tellLater(const std::string& code, ValueMap level);
  static ValueMap record(const char* key, Value value);
  bool hasProvider(const std::string& provider) const;
  Value forTheGame(Value userOrUsers) const;

  StandInServer _server;
  ValueMap _login;     // "user" and "token"
  ValueMap _contacts;  // his lists: "all", "game", "facebook"
  ValueMap _users;     // public profiles by id

  std::shared_ptr<ServiceScene> _scene;
  Request _sceneRequest;
  Form _sceneForm;
  bool _isSceneWaiting = false;  // for the server
};
