// Who plays: the stand-ins on the device, logins and logouts.

#include <functional>
#include <stdexcept>

#include "drive/DeviceStandIns.h"
#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/StandIn.h"
#include "game/core/settings/LocalStorage.h"
#include "game/screens/title/LoginScreen.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/accounts/SocialStart.h"
#include "game/services/accounts/TAVIDInterface.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "net/social/RaveBase.h"
#include "net/social/RaveInterface.h"
#include "platform/data/ValueCodec.h"
#include "platform/display/Display.h"
#include "platform/services/NativeExtensions.h"
#include "platform/standin/SocialExtension.h"
#include "platform/standin/StandIns.h"

namespace {

bool lacksSocialService = false;

// A device that has all extensions but that one.
class WithoutSocialService : public NativeExtensions {
 public:
  // A null context stands for the missing extension; requests for other ids are passed on
  // unchanged.
  std::shared_ptr<ExtensionContext> create(std::string_view id, std::string_view contextType) override {
    return id == RaveBase::ExtensionId ? nullptr : _all->create(id, contextType);
  }

 private:
  // Read while the object is being built, thus before installStandIns assigns it to the platform.
  // It therefore holds the extensions that were there before, not itself.
  std::shared_ptr<NativeExtensions> _all = Platform::the().extensions;
};

// The wrapper comes second because it keeps whatever extensions are in place at that moment.
void installStandIns() {
  StandIns::install(standIn().server.configuration["StandInURL"]);
  if (lacksSocialService) Platform::the().extensions = std::make_shared<WithoutSocialService>();
}

// Steps the host one frame at a time and asks before each step, so a condition that already holds
// costs no frame. After 3600 steps without success it throws `failure`, which keeps a stuck flow
// from hanging the script.
void passUntil(Script& script, const std::function<bool()>& isReached, const char* failure) {
  constexpr int MostFrames = 60 * 60;
  for (int frame = 0; !isReached(); ++frame) {
    if (frame == MostFrames) throw std::runtime_error(failure);
    script.session().host().step();
  }
}

// Runs a flow of the game to the end that it reports.
void runToItsEnd(Script& script, const std::function<void(const Callback<>& onEnd)>& flow) {
  // Shared, since the flow may keep the callback after passUntil has thrown and this function is
  // gone. A flow that ends at once sets it before the first check, and no frame passes.
  const auto hasEnded = std::make_shared<bool>(false);
  flow([hasEnded] { *hasEnded = true; });
  passUntil(
      script, [&] { return *hasEnded; }, "it does not end");
}

// The focus decides: logIn may type only once one of these two fields has it. Without any focus
// the answer is false.
bool showsForm() {
  const Display& display = *Platform::the().display;
  return display.focus() && (display.focus()->name == "accountName" || display.focus()->name == "email");
}

void switchSocialOff(Script& script, const Line&) {
  script.options();  // only before the start
  lacksSocialService = true;
  script.repeatAfterRestart("social off");
}

// As a device on which he logged in some time ago.
void logInBeforeStart(Script& script, const std::string& name) {
  if (lacksSocialService) throw std::runtime_error("the maker account logs in once the game has started");
  // The name is captured by value because the callback runs after this call has returned. The
  // server is asked directly there, and its answer is stored as the device's login.
  script.options().beforeGame.push_back([name] {
    const Json question = {{"name", name}, {"provider", "Facebook"}};
    const auto answer =
        standIn().server.handle({.isPost = true, .path = "/social/login", .body = jsonText(question)});
    SocialExtension::storeLogin(valueFromJson(parseJson(answer.body).value()).map());
  });
}

void logOut(Script& script, const Line&) {
  script.session();
  LoginHelper::logout();
}

void logIn(Script& script, const Line& name) {
  // The word itself is dropped: the name is the whole text of the line, so it may contain spaces.
  name.word(0);
  script.execute("server on");
  if (!script.isStarted()) return logInBeforeStart(script, name.text());
  if (LoginHelper::isLoggedIn()) LoginHelper::logout();
  // The steps in the lambda run inside the flow: the login opens, frames pass until the form has
  // the focus, then the name is typed and confirmed. After that runToItsEnd goes on stepping until
  // onEnd has been called.
  runToItsEnd(script, [&](const Callback<>& onEnd) {
    LoginHelper::startFacebookLogin(nullptr, onEnd);
    passUntil(script, &showsForm, "nobody asks for the name");
    // Without the social service the form belongs to the maker's account, so the name is completed
    // to a mail address.
    Platform::the().display->typeText(name.text() + (lacksSocialService ? "@example.org" : ""));
    script.session().pressKey("enter");
  });
  LoginScreen::hide();
  // onEnd tells only that the flow is over, not how it went, so the outcome is checked separately.
  if (!LoginHelper::isLoggedIn()) throw std::runtime_error("the login failed");
}

void revokeLogins(Script&, const Line&) {
  // Social users keep their rows and get a fresh token of 8 random bytes, written as 16 hex
  // digits, so a token held by the device no longer matches. The maker's accounts are deleted
  // instead.
  standIn().server.db.run("UPDATE social_users SET token = hex(randomblob(8)) WHERE name <> ?", {""});
  standIn().server.db.run("DELETE FROM maker_accounts");
  standIn().server.forgetSessions();
}

// The order ranks the answers: a social login hides a maker login, and the guest counts only when
// neither is there.
const char* accountKind() {
  if (LoginHelper::isLoggedInWithRave()) return "social";
  if (LoginHelper::isLoggedInWithTAVID()) return "maker";
  return LoginHelper::isRaveGuest() ? "guest" : "nobody";
}

const char* accountScreen() {
  if (Platform::the().display->root()->childByName("serviceScene")) return "service";
  if (TAVIDInterface::isPageShown()) return "page";
  return LoginScreen::instance() ? "login" : "none";
}

void describeAccount(Json& state) {
  state["account"] = {{"kind", accountKind()},
                      {"name", LoginHelper::getLoginName()},
                      {"id", RaveInterface::getRaveID()},
                      {"facebook", LoginHelper::isFacebookConnected()},
                      {"friends", RaveInterface::getCachedGameFriends().size()},
                      {"screen", accountScreen()}};
}

// Initialising this constant calls Feature::add, so linking the file in is enough to make its
// commands known.
const bool hasAccounts = Feature::add(
    {.commands = {{"login", "NAME",
                   "logged in with Facebook and the server on; in a running game through the login itself",
                   &logIn},
                  {"logout", "", "back to the guest", &logOut},
                  {"social off", "",
                   "a device without the social service, which has the maker's page; before the game starts",
                   &switchSocialOff},
                  {"server revoke", "", "the tokens of all accounts become invalid", &revokeLogins}},
     .describe = &describeAccount});

}  // namespace

void addDeviceStandIns(Script& script) {
  static bool areAdded = false;
  // The flag is raised before the work starts, so calls after the first do nothing, also while the
  // first is still stepping frames.
  if (std::exchange(areAdded, true)) return;
  if (!script.isStarted()) return script.options().beforeGame.push_back(&installStandIns);
  installStandIns();
  ZIREvaInterface::init();
  runToItsEnd(script, &SocialStart::run);
  LocalStorage::updateUser();
}
