/*
 * Takes a request to the route with the longest fitting prefix, inside one database transaction.
 * Game messages have a route of their own: answerGame decodes the message, answer finds the
 * session's player and runs the registered steps on one shared reply, and the result is encoded
 * again. There are two ways to fail: a Refusal undoes the message and still gives the game a
 * proper reply, while a std::exception undoes the whole request and gives status 500. Features
 * hook in through on, route and the public lists of callbacks.
 */
#include "standin/Server.h"

#include <google/protobuf/util/json_util.h>

#include <filesystem>
#include <iostream>
#include <random>

#include "platform/data/ByteArray.h"
#include "standin/Content.h"
#include "standin/Features.h"

namespace standin {
namespace {

constexpr int BadRequest = 400, NotFound = 404, ServerFault = 500;
constexpr int SessionsKept = 8;  // of one player

}  // namespace

// The query wins over the body, and the first of several equal names counts. A missing field and
// an empty one both give an empty string.
std::string Request::field(std::string_view name) const {
  for (const FormFields& fields : {query, formDecode(body)}) {
    for (const auto& [key, value] : fields) {
      if (key == name) return value;
    }
  }
  return {};
}

Server::Server(Options given) : options(std::move(given)), db(options.stateFile) {
  configuration = {{"ServerURL", options.origin + GamePath},
                   {"AssetsURL", options.origin + AssetsPath},
                   {"UseZirevaLegal", false},  // the game's own words say more than a stand-in's page
                   {"UseZirevaSupport", false},
                   {"UseZirevaPrivacy", false}};
  settings = offer("settings");
  db.run(
      "CREATE TABLE IF NOT EXISTS sessions (id INTEGER PRIMARY KEY AUTOINCREMENT, key INTEGER, player "
      "INTEGER)");
  Player::createTables(*this);
  route(GamePath, std::bind_front(&Server::answerGame, this));
  // Features come last, so that they find the player tables, the settings and the game's route in
  // place.
  for (const auto add : Features) add(*this);
}

// Beside the program, or above it for one that lies deeper in the build folder.
std::string Server::offersFolder() {
  auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  while (folder.has_relative_path() && !exists(folder / "offers")) folder = folder.parent_path();
  return folder / "offers";
}

Json Server::offer(const std::string& name) {
  const auto json = parseJson(contentOf(offersFolder() + "/" + name + ".json"));
  if (!json) throw std::runtime_error("offers/" + name + ".json is missing, or no JSON");
  return *json;
}

// The first handler of a type fixes its access; later calls only append steps, and their access
// has no effect.
void Server::on(const google::protobuf::Descriptor* type, Handler handler, Access access) {
  _handlers.try_emplace(type, Handlers{.access = access}).first->second.steps.push_back(std::move(handler));
}

void Server::route(const std::string& prefix, std::function<Response(const Request&)> handler) {
  _routes[prefix] = std::move(handler);
}

Response Server::handle(const Request& request) {
  const auto fits = [&](const auto& route) { return request.path.starts_with(route.first); };
  // Of several prefixes of one path, the longer sorts later in the map, so the first fit from the
  // back is the longest: "/assets/a/" is tried before "/assets/".
  const auto route = std::find_if(_routes.rbegin(), _routes.rend(), fits);
  if (route == _routes.rend()) return {.status = NotFound};
  db.run("BEGIN IMMEDIATE");
  try {
    const Response response = route->second(request);
    db.run("COMMIT");
    return response;
  } catch (const std::exception& error) {
    std::cerr << "standin: " << request.path << ": " << error.what() << '\n';
    db.run("ROLLBACK");
    return {.status = ServerFault};
  }
}

Response Server::answerGame(const Request& post) {
  const auto request = wire::decodeRequest(toBytes(post.body));
  if (!request) return {.status = BadRequest};
  wire::Reply reply;
  // The savepoint lies inside the transaction of handle. Rolling back to it drops what the
  // handlers wrote, yet lets handle commit and send the ErrorReply as a normal answer.
  db.run("SAVEPOINT message");
  try {
    reply = answer(*request);
  } catch (const Refusal& refusal) {
    db.run("ROLLBACK TO message");
    const auto error = std::make_shared<messages::ErrorReply>();
    error->set_error_code(refusal.code);
    error->set_message(refusal.text);
    reply.message = error;
  }
  reply.number = request->number;
  const auto body = wire::encode(reply);
  if (!body) throw std::runtime_error("the reply to " + request->message->GetTypeName() + " is not whole");
  return {.body = toText(*body)};
}

wire::Reply Server::answer(const wire::Request& request) {
  const auto handlers = _handlers.find(request.message->GetDescriptor());
  if (handlers == _handlers.end()) throw Refusal{messages::ErrorReply::ERROR_CODE_0, "Unknown message"};

  for (const auto& prepare : beforeMessage) prepare();
  Call call{*this};
  const auto session = db.first("SELECT player FROM sessions WHERE id = ? AND key = ?",
                                {request.session.id, request.session.key});
  // An unknown session is no error yet: messages open to anybody go on without a player.
  if (session) call.player = Player::find(*this, session->front().integer());
  if (!call.player && handlers->second.access == Access::Session) {
    throw Refusal{messages::ErrorReply::INVALID_SESSION, "You were signed out. Please sign in again."};
  }

  std::shared_ptr<wire::Message> message;
  for (const Handler& step : handlers->second.steps) step(call, *request.message, message);
  // Saved once, after the last step. A step that throws skips this, so changes held only in the
  // Call's player are dropped as well.
  if (call.player) call.player->save();
  wire::Reply reply{.message = message};
  for (const wire::MessagePtr& pushed : call.pushed) {
    reply.notifications.push_back({static_cast<int>(reply.notifications.size()) + 1, pushed});
  }
  return reply;
}

wire::Session Server::openSession(const Player& player) {
  const std::uint32_t key = std::random_device()();
  db.run("INSERT INTO sessions (key, player) VALUES (?, ?)", {key, player.id});
  const auto id = static_cast<std::uint32_t>(db.lastRowId());
  // Skips the player's newest SessionsKept sessions and deletes the rest: a ninth sign-in ends the
  // oldest session.
  db.run(
      "DELETE FROM sessions WHERE id IN (SELECT id FROM sessions WHERE player = ? ORDER BY id DESC"
      " LIMIT -1 OFFSET ?)",
      {player.id, SessionsKept});
  return {id, key};
}

void Server::forgetSessions() {
  db.run("DELETE FROM sessions");
}

// Parsing into a fresh record leaves the given one untouched when the JSON doesn't fit. Merging
// then overwrites single fields that the JSON sets, keeps the others, and appends to repeated
// ones.
void fill(wire::Message& message, const Json& json) {
  const std::unique_ptr<wire::Message> given(message.New());
  const auto status = google::protobuf::util::JsonStringToMessage(jsonText(json), given.get());
  if (!status.ok()) throw std::runtime_error(message.GetTypeName() + ": " + status.ToString());
  message.MergeFrom(*given);
}

}  // namespace standin
