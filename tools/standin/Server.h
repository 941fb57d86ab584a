#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "messages/Messages.h"
#include "net/Wire.h"
#include "platform/data/FormEncoding.h"
#include "platform/data/Json.h"
#include "standin/Database.h"
#include "standin/Player.h"

namespace standin {

struct Request {
  bool isPost = false;
  std::string path;  // decoded, from its first "/"
  FormFields query = {};
  std::string body = {};

  std::string field(std::string_view name) const;  // of the query, or of a posted form
};

struct Response {
  int status = 200;
  std::string body = {};
  std::string contentType = "application/octet-stream";
  std::string location = {};  // of a redirect
};

// Thrown by a handler of a message: the game gets an ErrorReply, and the request has changed nothing.
struct Refusal {
  messages::ErrorReply::ErrorCode code;
  std::string text;
};

class Server;

// One message of the game, while it is being answered.
struct Call {
  Server& server;
  std::optional<Player> player;          // none only for messages that are open to anybody
  std::vector<wire::MessagePtr> pushed;  // notifications that ride on the reply
};

// Plays the game server, the asset server and the other services: a function from request to response, each
// request in one transaction. What it answers is added by the files of features/; see README.md.
class Server {
 public:
  static constexpr const char* GamePath = "/client_post";
  static constexpr const char* AssetsPath = "/assets/";

  struct Options {
    std::string origin;     // as which the game reaches it: "http://127.0.0.1:4711"
    std::string stateFile;  // empty: in memory
    std::function<double()> wallClockMs;
  };
  explicit Server(Options options);

  Response handle(const Request& request);

  const Options options;
  Database db;
  double nowMs() const { return options.wallClockMs(); }
  static std::string offersFolder();
  static Json offer(const std::string& name);  // offers/NAME.json

  Json configuration;  // what a game needs to talk to this stand-in, as in config/local.json
  Json settings;       // the server settings that the game gets

  // A handler fills the reply. Several of one message run in the order of adding, on the same reply.
  enum class Access { Session, Anybody };
  template <class Message, class Reply>
  void on(std::function<void(Call&, const Message&, Reply&)> handler, Access access = Access::Session);
  // For a message that has no reply of its own, or several kinds: the handler gives it, or none.
  using Handler = std::function<void(Call&, const wire::Message&, std::shared_ptr<wire::Message>& reply)>;
  void on(const google::protobuf::Descriptor* type, Handler handler, Access access = Access::Session);

  // Plain HTTP. The longest prefix that fits the path answers.
  void route(const std::string& prefix, std::function<Response(const Request&)> handler);

  // Where features meet.
  std::function<bool(const messages::SignIn&)> acceptsToken;  // none: any that is there
  std::vector<std::function<void()>> beforeMessage;           // for settings that follow the clock
  std::vector<std::function<void(Player&)>> onNewPlayer;
  std::vector<std::function<void(Player&, messages::PlayerInfo&)>> onPlayerInfo;
  std::vector<std::function<void(Player&, int holeId, int& lives)>> onHolePrice;
  std::vector<std::function<bool(int holeId, double playedAtMs)>> isResultPast;  // such are not recorded
  // Once for every sound result, sent or uploaded, before it is recorded.
  std::vector<std::function<void(Call&, const messages::GameEnd&, double playedAtMs)>> onHolePlayed;

  wire::Session openSession(const Player& player);
  void forgetSessions();

 private:
  struct Handlers {
    std::vector<Handler> steps;
    Access access = Access::Session;
  };
  Response answerGame(const Request& request);
  wire::Reply answer(const wire::Request& request);

  std::map<const google::protobuf::Descriptor*, Handlers> _handlers;
  std::map<std::string, std::function<Response(const Request&)>> _routes;
};

// A record from JSON with the field names of the schema. Throws when it doesn't fit.
void fill(wire::Message& message, const Json& json);

template <class Message, class Reply>
void Server::on(std::function<void(Call&, const Message&, Reply&)> handler, Access access) {
  const auto step = [handler](Call& call, const wire::Message& message,
                              std::shared_ptr<wire::Message>& reply) {
    if (!reply) reply = std::make_shared<Reply>();
    handler(call, static_cast<const Message&>(message), dynamic_cast<Reply&>(*reply));
  };
  on(Message::descriptor(), step, access);
}

}  // namespace standin
