/*
 * Answers the game's calls in two ways: a few return their value at once, the others return
 * nothing and report later through a status event that carries the caller's response id. `call`
 * sorts them by a table. The login, a user with a token, is the state that all depends on: `init`
 * loads it from the encrypted store or makes a guest, and each change of it is stored again.
 * Questions to the server pass through `ask`, which adds the login and turns each failure into an
 * answer with an "error".
 */
#include "platform/standin/SocialExtension.h"

#include <sodium.h>

#include <array>
#include <map>

#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/services/EncryptedStore.h"

namespace {

constexpr const char* LoginSecret = "socialStandInLogin";
constexpr const char* Unreachable = "The service can't be reached.";

// Not from the platform's random source, whose draws are the game's.
std::string randomDigits() {
  // 12 bytes give 24 hexadecimal digits, and the 25th place is for the zero that ends the text.
  std::array<unsigned char, 12> bytes;
  std::array<char, 2 * bytes.size() + 1> digits;
  randombytes_buf(bytes.data(), bytes.size());
  return sodium_bin2hex(digits.data(), digits.size(), bytes.data(), bytes.size());
}

// A login that is missing or can't be parsed gives an empty map, which `init` takes as a reason to
// make a guest.
ValueMap storedLogin() {
  const auto json = parseJson(toText(Platform::the().secrets->read(LoginSecret).value_or(Bytes())));
  return json ? valueFromJson(*json).map() : ValueMap();
}

}  // namespace

Value SocialExtension::call(std::string_view method, const ValueList& arguments) {
  static const std::map<std::string_view, void (SocialExtension::*)(const Request&)> AnsweredLater = {
      {"init", &SocialExtension::init},
      {"getAccessToken", &SocialExtension::getAccessToken},
      {"updateCurrentUser", &SocialExtension::updateCurrentUser},
      {"updateUser", &SocialExtension::updateUser},
      {"contactsUpdateAll", &SocialExtension::updateContacts},
      {"contactsUpdateThisApp", &SocialExtension::updateContacts},
      {"contactsUpdateFacebook", &SocialExtension::updateContacts},
      {"getFacebookFriends", &SocialExtension::getFacebookFriends},
      {"checkProviderReadiness", &SocialExtension::checkProviderReadiness},
      {"loginAsGuest", &SocialExtension::loginAsGuest},
      {"processIncomingFacebookRequest", &SocialExtension::processIncomingRequest},
      {"showLoginScene", &SocialExtension::showLoginScene},
      {"loginWithProvider", &SocialExtension::showLoginScene},
      {"connectToProvider", &SocialExtension::showConnectScene},
      {"showAccountScene", &SocialExtension::showAccountScene},
      {"sendFacebookRequest", &SocialExtension::showRequestScene}};
  // The last argument of such a call is the response id. With the arguments "guest-1" and "r7",
  // `updateUser` gets "guest-1" as its argument and reports under "r7". Without any argument there
  // is no id to report to, so the call falls through to `answerAtOnce`, which returns nothing for
  // a name it doesn't know.
  const auto later = AnsweredLater.find(method);
  if (later == AnsweredLater.end() || arguments.empty()) return answerAtOnce(method, {"", arguments});
  (this->*later->second)({arguments.back().text(), {arguments.begin(), arguments.end() - 1}});
  return {};
}

Value SocialExtension::answerAtOnce(std::string_view method, const Request& request) {
  if (method == "isLoggedIn") return !_login["user"].isNone();
  if (method == "isProviderReady") return hasProvider(request.text(0));
  if (method == "getCurrentUser") return forTheGame(_login["user"]);
  if (method == "getUser") return forTheGame(_users[request.text(0)]);
  if (method == "contactsGetAll") return forTheGame(_contacts["all"]);
  if (method == "contactsGetThisApp") return forTheGame(_contacts["game"]);
  if (method == "contactsGetFacebook") return forTheGame(_contacts["facebook"]);
  // Logging out puts a new guest in the place of the user, so the status still says that somebody
  // is logged in.
  if (method == "logout") {
    logInNewGuest();
    tellLater("loginStatus", record("loggedIn", true));
  }
  return {};
}

void SocialExtension::init(const Request& request) {
  _login = storedLogin();
  if (_login["user"].isNone()) logInNewGuest();
  tellLater(request.responseId, {});
  tellLater("loginStatus", record("loggedIn", true));
}

// Without a network the token that the device holds is the best there is.
void SocialExtension::getAccessToken(const Request& request) {
  // Only a real refusal withholds the token. That includes a change of login during the question,
  // since the token captured here is then out of date.
  ask("check", {}, [me = self(this), request, token = _login["token"]](const ValueMap& answer) {
    const bool isRefused = answer.contains("error") && answer["error"].text() != Unreachable;
    me->tell(request.responseId, isRefused ? answer : record("accessToken", token));
  });
}

void SocialExtension::updateCurrentUser(const Request& request) {
  // A failed answer has no user, which `takeUser` ignores, so the known one stays. On success the
  // "error" that is reported holds no value.
  ask("check", {}, [me = self(this), request](const ValueMap& answer) {
    me->takeUser(answer["user"]);
    me->tell(request.responseId, record("error", answer["error"]));
  });
}

void SocialExtension::updateUser(const Request& request) {
  // A failed question leaves the profile from an earlier one in place, and `getUser` goes on
  // returning it.
  ask("user", record("raveId", request.text(0)), [me = self(this), request](const ValueMap& answer) {
    if (answer.contains("user")) me->_users[request.text(0)] = answer["user"];
    me->tell(request.responseId, record("error", answer["error"]));
  });
}

void SocialExtension::updateContacts(const Request& request) {
  ask("contacts", {}, [me = self(this), request](const ValueMap& answer) {
    if (!answer.contains("error")) me->_contacts = answer;
    me->tell(request.responseId, record("error", answer["error"]));
  });
}

void SocialExtension::getFacebookFriends(const Request& request) {
  // The list goes straight into the answer. `_contacts` stays as it is, so `contactsGetFacebook`
  // doesn't see this result.
  ask("contacts", {}, [me = self(this), request](const ValueMap& answer) {
    me->tell(request.responseId,
             answer.contains("error") ? answer : record("friends", me->forTheGame(answer["facebook"])));
  });
}

void SocialExtension::checkProviderReadiness(const Request& request) {
  tellLater(request.responseId, record("ready", hasProvider(request.text(0))));
}

void SocialExtension::loginAsGuest(const Request& request) {
  // Who is a guest already stays the same guest. An account is logged out first, and its
  // "loginStatus" is then queued before this answer.
  if (!_login["user"].map()["isGuest"].boolean()) call("logout", {});
  tellLater(request.responseId, record("loggedIn", true));
}

// The answer is the link's query.
void SocialExtension::processIncomingRequest(const Request& request) {
  // A link that ends in "?a=1&b=2" is answered with a and b as entries, one without a question
  // mark with an empty map.
  const std::string link = request.text(0);
  ValueMap answer;
  if (const std::size_t query = link.find('?'); query != link.npos) {
    for (const auto& [name, value] : formDecode(link.substr(query + 1))) answer[name] = value;
  }
  tellLater(request.responseId, answer);
}

void SocialExtension::ask(const std::string& operation, ValueMap question, const Answer& onAnswer) {
  question["id"] = _login["user"].map()["raveId"];
  question["token"] = _login["token"];
  // The token tells whose question it was. If the login changes before the answer comes, the
  // answer is replaced by an error, so that one user's profile or contacts can't end up with the
  // next. A null answer means that the server wasn't reached. Either way `onAnswer` is called once
  // for an answer.
  const auto read = [me = self(this), token = _login["token"], onAnswer](const ValueMap* answer) {
    if (me->_login["token"] != token) return onAnswer(record("error", "Somebody else has logged in."));
    onAnswer(answer ? *answer : record("error", Unreachable));
  };
  _server.ask("social/" + operation, question, read);
}

// The name marks an account, for guests made here have only an id and the guest flag. It reads the
// store and not `_login`, and so needs no instance.
bool SocialExtension::holdsAccount() {
  return storedLogin()["user"].map().contains("displayName");
}

void SocialExtension::storeLogin(const ValueMap& login) {
  if (!Platform::the().secrets->write(LoginSecret, toBytes(jsonText(jsonFromValue(login))))) {
    debugOutput("The social stand-in's login lasts for this run only");
  }
}

void SocialExtension::logIn(const ValueMap& login) {
  _login = login;
  // The lists belong to the user before. `_users` may stay, since its profiles are found by id.
  _contacts.clear();
  storeLogin(_login);
}

// Id and token are drawn separately, so the id, which may be shown to others, doesn't give the
// token away.
void SocialExtension::logInNewGuest() {
  ValueMap guest = record("raveId", "guest-" + randomDigits());
  guest["isGuest"] = true;
  ValueMap login = record("user", guest);
  login["token"] = randomDigits();
  logIn(login);
}

void SocialExtension::takeUser(const Value& user) {
  // Storing an empty user would make `isLoggedIn` false. The token is kept in any case, because
  // only the profile is replaced.
  if (user.isNone()) return;
  _login["user"] = user;
  storeLogin(_login);
}

void SocialExtension::tell(const std::string& code, const ValueMap& level) {
  StatusEvent status(code, jsonText(jsonFromValue(level)));
  dispatchEvent(status);
}

// The event waits for the timer, so that the game gets it after its call has returned.
void SocialExtension::tellLater(const std::string& code, ValueMap level) {
  Timer::once(0, [me = self(this), code, level = std::move(level)] { me->tell(code, level); });
}

ValueMap SocialExtension::record(const char* key, Value value) {
  ValueMap map;
  map[key] = std::move(value);
  return map;
}

bool SocialExtension::hasProvider(const std::string& provider) const {
  return _login["user"].map()["providers"].map()[provider].boolean();
}

// The server names pictures by their path, for its port changes from run to run.
Value SocialExtension::forTheGame(Value userOrUsers) const {
  // A list is worked through user by user with the same method. Someone without a picture is
  // returned unchanged. The full address goes only into what the game gets, while the stored login
  // keeps the path.
  if (userOrUsers.kind() == Value::Kind::List) {
    for (Value& user : userOrUsers.makeList()) user = forTheGame(user);
  } else if (const std::string path = userOrUsers.map()["picture"].text(); !path.empty()) {
    userOrUsers.makeMap()["pictureURL"] = _server.addressOf(path);
  }
  return userOrUsers;
}
