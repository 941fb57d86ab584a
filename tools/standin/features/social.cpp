// The social service, as its stand-in on the device (SocialExtension) asks it. A name is enough for an
// account. Every account is a friend of every other, and of the made-up ones (friends.cpp).

#include "standin/features/social.h"

#include <algorithm>
#include <cctype>
#include <random>

#include "platform/data/ByteArray.h"
#include "platform/data/Md5.h"
#include "standin/Features.h"
#include "standin/Server.h"
#include "standin/features/friends.h"

namespace standin {
namespace {

constexpr std::size_t LongestName = 40;  // bytes

// Spaces turn into dashes and capitals into small letters before the encoding, so "Ann Lee" and
// "ann lee" both become "ann-lee" and share one account. The unsigned char matters: std::tolower
// is undefined for the negative values that a plain char may give beyond ASCII.
std::string keyOf(std::string name) {
  std::ranges::transform(name, name.begin(),
                         [](unsigned char c) { return c == ' ' ? '-' : std::tolower(c); });
  return percentEncode(name);
}

Json failure(const char* text) {
  return {{"error", text}};
}

bool hasProvider(Server& server, const std::string& id, const char* provider) {
  return server.db.first("SELECT 1 FROM social_providers WHERE user = ? AND provider = ?", {id, provider})
      .has_value();
}

void addProvider(Server& server, const std::string& id, const std::string& provider) {
  if (!provider.empty())
    server.db.run("INSERT OR IGNORE INTO social_providers VALUES (?, ?)", {id, provider});
}

// A guest has no name. `plays`: he has started the game, which a mere contact hasn't.
void addUser(Server& server, const std::string& id, const std::string& name, const std::string& token,
             bool plays) {
  // IGNORE leaves a known id as it is, with its first name, token and plays. Callers may repeat
  // the call freely, but must not take the values they passed for the stored ones.
  server.db.run("INSERT OR IGNORE INTO social_users VALUES (?, ?, ?, ?)", {id, name, token, plays});
}

// What anybody may know of a user; null for an unknown one.
Json publicProfile(Server& server, const std::string& id) {
  const auto user = server.db.first("SELECT name FROM social_users WHERE id = ?", {id});
  if (!user) return nullptr;
  const std::string name = user->front().text();
  // The empty name is the mark of a guest. ownProfile stops at isGuest, because the fields below
  // are missing here.
  if (name.empty()) return {{"raveId", id}, {"isGuest", true}};
  const bool isFacebook = hasProvider(server, id, "Facebook");
  const auto portrait = server.db.first("SELECT portrait FROM social_portraits WHERE user = ?", {id});
  // Without a portrait row the file is named by the MD5 of the id, so a user keeps the same
  // picture. For who isn't on Facebook, facebookId is the text "null", not a JSON null.
  return {{"raveId", id},
          {"displayName", name},
          {"picture", "portraits/" + (portrait ? portrait->front().text() : md5Hex(toBytes(id))) + ".png"},
          {"facebookId", isFacebook ? facebookIdOf(name) : "null"},
          {"isFacebook", isFacebook},
          {"isGooglePlus", hasProvider(server, id, "Google+")}};
}

// Adds what only the user himself gets. The id must be a known one, since publicProfile gives null
// otherwise; login adds the user first, and addOwnOperation checks his token first.
Json ownProfile(Server& server, const std::string& id) {
  Json user = publicProfile(server, id);
  if (user.contains("isGuest")) return user;
  const std::string key = keyOf(user["displayName"]);
  user["email"] = key + "@example.org";
  if (user["isGooglePlus"]) user["googlePlusId"] = "gplus-" + key;
  for (const Row& row : server.db.run("SELECT provider FROM social_providers WHERE user = ?", {id})) {
    user["providers"][row[0].text()] = true;
  }
  return user;
}

Json login(Server& server, const Json& question) {
  std::string name = question.value("name", "");
  // " Ann " first loses its leading space; the last letter of "Ann " is then at 2, and everything
  // from 3 goes. With nothing but spaces the first erase takes all, and npos + 1 wraps to 0, which
  // is a valid place in the empty name.
  name.erase(0, name.find_first_not_of(' ')).erase(name.find_last_not_of(' ') + 1);
  if (name.empty()) return failure("Please type a name.");
  if (name.size() > LongestName) return failure("That name is too long.");
  const std::string id = socialIdOf(name);
  addUser(server, id, name, newToken(), true);
  // A contact made by addSocialUser may have plays = 0, and addUser doesn't touch a row that
  // exists.
  server.db.run("UPDATE social_users SET plays = 1 WHERE id = ?", {id});
  addProvider(server, id, question.value("provider", ""));
  // The new token above was stored only if the account is new, so the valid one is read back.
  const std::string token =
      server.db.first("SELECT token FROM social_users WHERE id = ?", {id})->front().text();
  return {{"user", ownProfile(server, id)}, {"token", token}};
}

Json contacts(Server& server, const std::string& id, const Json&) {
  Json lists = {{"all", Json::array()}, {"game", Json::array()}, {"facebook", Json::array()}};
  const bool isOnFacebook = hasProvider(server, id, "Facebook");
  // The empty name leaves out guests, the second condition the asker himself. SQLite takes the
  // bare table name after NOT IN as all rows of its one column.
  for (const Row& row : server.db.run(
           "SELECT id, plays FROM social_users WHERE name <> ? AND id <> ? AND id NOT IN social_strangers"
           " ORDER BY rowid",
           {"", id})) {
    Json contact = publicProfile(server, row[0].text());
    if (row[1].integer()) {
      lists["game"].push_back(contact);
    } else {
      // Changed after the copy for "game" and before those for "all" and "facebook", so a mere
      // contact shows no id in either.
      contact["raveId"] = "null";
    }
    lists["all"].push_back(contact);
    if (isOnFacebook && contact["isFacebook"]) lists["facebook"].push_back(contact);
  }
  return lists;
}

Json check(Server& server, const std::string& id, const Json&) {
  return {{"user", ownProfile(server, id)}};
}

Json connect(Server& server, const std::string& id, const Json& question) {
  addProvider(server, id, question.value("provider", ""));
  return check(server, id, question);
}

Json otherUser(Server& server, const std::string&, const Json& question) {
  const Json user = publicProfile(server, question.value("raveId", ""));
  return user.is_null() ? failure("There is no such user.") : Json{{"user", user}};
}

bool isTokenOf(Server& server, const std::string& id, const std::string& token) {
  return server.db.first("SELECT 1 FROM social_users WHERE id = ? AND token = ?", {id, token}).has_value();
}

void addOperation(Server& server, const std::string& name, std::function<Json(const Json&)> answer) {
  server.route("/social/" + name, [answer](const Request& request) {
    const auto question = parseJson(request.body);
    // Whatever isn't a JSON object gets status 400 and never reaches the answer, whose calls of
    // value() would throw on it. A failure() goes out as a normal body.
    if (!question || !question->is_object()) return Response{.status = 400};
    return Response{.body = jsonText(answer(*question)), .contentType = "application/json"};
  });
}

// One that needs a login. A guest comes with the id and token that his device has made up.
void addOwnOperation(Server& server, const std::string& name,
                     Json (*answer)(Server&, const std::string& id, const Json& question)) {
  addOperation(server, name, [&server, answer](const Json& question) {
    const std::string id = question.value("id", ""), token = question.value("token", "");
    // A guest's first request stores his token. A later one with another token changes nothing in
    // addUser, and so fails the check below.
    if (id.starts_with("guest-") && !token.empty()) addUser(server, id, "", token, true);
    return isTokenOf(server, id, token) ? answer(server, id, question) : failure("The login has expired.");
  });
}

}  // namespace

std::string socialIdOf(const std::string& name) {
  return "rave-" + keyOf(name);
}

std::string facebookIdOf(const std::string& name) {
  return "fb-" + keyOf(name);
}

void addStranger(Server& server, const std::string& name) {
  addUser(server, socialIdOf(name), name, newToken(), true);
  // changedRows tells of the insert in addUser, so no other statement may come in between. A name
  // that already has an account stays what it was, a friend.
  if (server.db.changedRows() > 0)
    server.db.run("INSERT INTO social_strangers VALUES (?)", {socialIdOf(name)});
}

std::string socialIdOfFacebookId(const std::string& facebookId) {
  // The two ids differ only in their start: "fb-ann" gives "rave-ann". Whether there is such an
  // account isn't checked.
  const std::string start = facebookIdOf("");
  return facebookId.starts_with(start) ? socialIdOf("") + facebookId.substr(start.size()) : "";
}

void addSocialUser(Server& server, const std::string& name, const std::string& provider,
                   const std::string& portrait, bool plays) {
  const std::string id = socialIdOf(name);
  addUser(server, id, name, newToken(), plays);
  addProvider(server, id, provider);
  if (!portrait.empty())
    server.db.run("INSERT OR IGNORE INTO social_portraits VALUES (?, ?)", {id, portrait});
}

std::string newToken() {
  std::random_device random;
  return md5Hex(
      toBytes(std::to_string(random()) + " " + std::to_string(random()) + " " + std::to_string(random())));
}

void addSocial(Server& server) {
  // The INSERTs above name no columns, so the order of the columns here must match their values.
  server.db.run("CREATE TABLE IF NOT EXISTS social_users (id PRIMARY KEY, name, token, plays INTEGER)");
  server.db.run("CREATE TABLE IF NOT EXISTS social_strangers (id PRIMARY KEY)");
  server.db.run("CREATE TABLE IF NOT EXISTS social_providers (user, provider, PRIMARY KEY (user, provider))");
  server.db.run("CREATE TABLE IF NOT EXISTS social_portraits (user PRIMARY KEY, portrait)");

  addOperation(server, "login", std::bind_front(&login, std::ref(server)));
  addOwnOperation(server, "check", &check);
  addOwnOperation(server, "connect", &connect);
  addOwnOperation(server, "user", &otherUser);
  addOwnOperation(server, "contacts", &contacts);

  server.configuration["StandInURL"] = server.options.origin + "/";
  // Ties the game's sign-in to the social login: it takes the same id and token that login gave
  // out.
  server.acceptsToken = [&server](const messages::SignIn& who) {
    return who.method() == messages::SignIn::RAVE_LOGIN && isTokenOf(server, who.fbuid(), who.auth_key());
  };
  addFriends(server);
  addGifts(server);
}

}  // namespace standin
