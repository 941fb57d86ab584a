// The scenes of the social stand-in. One shows at a time, and answers its request when it closes.

#include <algorithm>
#include <utility>

#include "platform/standin/SocialExtension.h"

namespace {

const Form::Button CancelButton = {ServiceScene::Cancel, "Cancel"};

}  // namespace

void SocialExtension::openScene(const Request& request, Form form, const FormPanel::Handler& onButton) {
  // A second scene is refused with an error under its own id. The request and form of the open one
  // must stay untouched, as its buttons still use them.
  if (_scene) return tellLater(request.responseId, record("error", "Another scene is open."));
  _sceneRequest = request;
  _sceneForm = std::move(form);
  // This object holds the scene and the scene holds the handler, so the handler must not hold this
  // object in turn, or neither would be freed.
  _scene = ServiceScene::open(_sceneForm, onButton.weak());
}

void SocialExtension::closeScene(ValueMap answer, bool hasLoginChanged) {
  // The scene may be cancelled while a question is out. Without this, the next scene's questions
  // would all be ignored.
  _isSceneWaiting = false;
  // `_scene` is emptied first, so the game can open another scene as soon as it gets the answer.
  // The id is copied for the same reason: a new scene overwrites `_sceneRequest`. The answer goes
  // out before the login status.
  std::exchange(_scene, nullptr)
      ->close([me = self(this), id = _sceneRequest.responseId, answer = std::move(answer), hasLoginChanged] {
        me->tell(id, answer);
        if (hasLoginChanged) me->tell("loginStatus", record("loggedIn", true));
      });
}

// The scene stays open meanwhile, and may be cancelled. A failure shows in it.
void SocialExtension::askInScene(const std::string& operation, const ValueMap& question,
                                 const Answer& onSuccess) {
  // A second press while the server is still to answer does nothing.
  if (std::exchange(_isSceneWaiting, true)) return;
  ask(operation, question, [me = self(this), scene = _scene, onSuccess](const ValueMap& answer) {
    // An answer that comes after its scene has closed is dropped, so a cancelled login doesn't log
    // anybody in. The captured pointer keeps the old scene alive until then, and a newer one can't
    // be mistaken for it by having the same address.
    if (me->_scene != scene) return;
    me->_isSceneWaiting = false;
    answer.contains("error") ? me->showInScene(answer["error"].text()) : onSuccess(answer);
  });
}

void SocialExtension::showInScene(const std::string& problem) {
  // The problem goes into a copy, so that after several failures only the latest shows.
  Form form = _sceneForm;
  form.lines.push_back(problem);
  _scene->show(form);
}

void SocialExtension::showLoginScene(const Request& request) {
  const std::string provider = request.text(0);
  openScene(request,
            {.title = provider.empty() ? "Log in" : "Log in with " + provider,
             .lines = {"Any name makes an account, and the same name finds it again. There is no password."},
             .fields = {{.name = "accountName", .label = "Name"}},
             .buttons = {{"logIn", "Log in"}, CancelButton}},
            bind(&SocialExtension::onLoginButton));
}

void SocialExtension::onLoginButton(const std::string& button, const FormFields& values) {
  if (button == ServiceScene::Cancel) return closeScene(record("loggedIn", false));
  // The typed name is also kept in the form. If the login fails, the form is shown again with the
  // name still in its field.
  ValueMap question = record("name", _sceneForm.fields.front().value = formValue(values, "accountName"));
  question["provider"] = _sceneRequest.text(0);
  askInScene("login", question, [me = self(this)](const ValueMap& login) {
    // The login must be in place before the scene reports, because the game may ask for the
    // current user as soon as it hears.
    me->logIn(login);
    me->closeScene(record("loggedIn", true), true);
  });
}

void SocialExtension::showConnectScene(const Request& request) {
  const std::string& name = _login["user"].map()["displayName"].text();
  openScene(request,
            {.title = "Connect " + request.text(0),
             .lines = {"Adds " + request.text(0) + " to the account of " + name + "."},
             .buttons = {{"connect", "Connect"}, CancelButton}},
            bind(&SocialExtension::onConnectButton));
}

void SocialExtension::onConnectButton(const std::string& button) {
  if (button == ServiceScene::Cancel) return closeScene(record("connected", false));
  askInScene("connect", record("provider", _sceneRequest.text(0)), [me = self(this)](const ValueMap& answer) {
    // Taking the user first lets `isProviderReady` already see the new provider when "connected"
    // is reported.
    me->takeUser(answer["user"]);
    me->closeScene(record("connected", true));
  });
}

void SocialExtension::showAccountScene(const Request& request) {
  Form form = {.title = "Your account",
               .lines = {"You are logged in as " + _login["user"].map()["displayName"].text() + "."},
               .buttons = {{ServiceScene::Cancel, "Back to the game"}}};
  // The button's id is the provider's name itself, which `onAccountButton` passes on to the
  // server. A provider that is already connected gets a line of text instead of a button.
  for (const std::string provider : {"Facebook", "Google+"}) {
    if (hasProvider(provider)) {
      form.lines.push_back(provider + " is connected.");
    } else {
      form.buttons.push_back({provider, "Connect " + provider});
    }
  }
  form.buttons.push_back({"logOut", "Log out"});
  openScene(request, form, bind(&SocialExtension::onAccountButton));
}

void SocialExtension::onAccountButton(const std::string& button) {
  if (button == ServiceScene::Cancel) return closeScene(record("signedOut", false));
  if (button == "logOut") {
    // A guest needs no server, so logging out works at once and can't fail. The game hears
    // "signedOut" first and then that somebody, the guest, is logged in.
    logInNewGuest();
    return closeScene(record("signedOut", true), true);
  }
  // Whatever is neither of the two buttons above is a provider to connect.
  askInScene("connect", record("provider", button), [me = self(this)](const ValueMap& answer) {
    me->takeUser(answer["user"]);
    me->closeScene(record("signedOut", false));
  });
}

// The request itself goes nowhere: what it asks for travels through the game server.
void SocialExtension::showRequestScene(const Request& request) {
  // The ids are separated by commas: "a,b,c" has two commas and so three friends. An empty text
  // counts as one friend.
  const auto friends = std::ranges::count(request.text(0), ',') + 1;
  openScene(request,
            {.title = request.text(1),
             .lines = {request.text(2),
                       friends == 1 ? "To one friend." : "To " + std::to_string(friends) + " friends."},
             .buttons = {{"send", "Send"}, CancelButton}},
            bind(&SocialExtension::onRequestButton));
}

void SocialExtension::onRequestButton(const std::string& button) {
  closeScene(record("isCompleted", button != ServiceScene::Cancel));
}
