/*
 * Carries the game's requests over a real local socket, where replies can be lost, cut or altered
 * on the way. FaultyLine owns the server and decides for each request whether it reaches the
 * server and what comes back; its lock covers the requests and the test's own calls alike. The
 * fixtures point the game's configuration at that host, and waitUntil steps the game until a reply
 * has had its effect.
 */
#pragma once

#include <chrono>
#include <map>
#include <mutex>
#include <thread>

#include "game/OnlineTest.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/Settings.h"
#include "game/screens/title/TitleScreen.h"
#include "platform/core/Clock.h"
#include "platform/data/ByteArray.h"
#include "platform/data/LocalServer.h"
#include "platform/data/ValueCodec.h"
#include "platform/standin/SocialExtension.h"
#include "platform/standin/StandIns.h"

// The program's own HTTP client against the stand-in, over a real socket.
class SocketTest : public OnlineTest {
 protected:
  void startAgainst(standin::Server& server, const std::string& host) {
    server.acceptsToken = nullptr;
    Session::Options options{.packageFolder = BUILD_DIR "/package", .drawn = false};
    // Plain HTTP is allowed for this one host, and that has to be settled before the device is
    // made.
    options.beforeDevice.push_back([&](HostOptions& device) { device.plainHttpHosts = {host}; });
    session.emplace(options);
    Json configuration = server.configuration;
    configuration["testServers"] = {host};
    // The host goes into a copy of the configuration, which must be in force before the Gateway
    // sets up its server object.
    GameSettings::configure(valueFromJson(configuration).map());
    Gateway::initServerObject();
    links = installLinks<OnlineLinks>();
    changePlayer(links->who);
  }

  // The game's clock stands while bytes travel, so that no time-out depends on this machine's speed.
  template <class Condition>
  void waitUntil(Condition isMet, double msPerStep = 0, const char* file = __builtin_FILE(),
                 int line = __builtin_LINE()) {
    // Measured in real time, since with the default step of 0 the game's own clock would never
    // reach a limit.
    constexpr double PatienceMs = 60000;
    for (const SystemClock clock; !isMet();) {
      if (clock.runTimeMs() > PatienceMs) {
        // The default arguments are evaluated at the call, so the failure points at the waiting
        // line of the test. The exception then ends the test, which a recorded failure alone would
        // not do.
        ADD_FAILURE_AT(file, line) << "what this line waits for";
        throw std::runtime_error("waited in vain");
      }
      session->host().step(msPerStep);
      // Gives the socket a moment to work instead of spinning through empty steps.
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
};

// PrintTo uses these values as indexes into its names, so both lists must keep the same order.
// With the first four the server still handles the request and only the reply suffers; with the
// last three it never sees the request.
enum class LineFault { DropsReply, CutsReply, EmptiesReply, UnknownPush, WebPage, ServerFault, Silence };
inline void PrintTo(LineFault fault, std::ostream* out) {
  constexpr const char* Names[] = {"DropsReply", "CutsReply",   "EmptiesReply", "UnknownPush",
                                   "WebPage",    "ServerFault", "Silence"};
  *out << Names[static_cast<int>(fault)];
}

// The stand-in behind a line that keeps its connections and fails as told.
class FaultyLine {
 public:
  FaultyLine() {
    // Made in the body because its origin contains the port's host, which _socket knows only once
    // it is constructed. The wall clock stands still at one value.
    server = std::make_shared<standin::Server>(
        standin::Server::Options{.origin = "http://" + host(), .wallClockMs = [] { return 1e12; }});
  }

  std::string host() const { return _socket.host; }
  void failNext(const std::string& message, LineFault fault) {
    const std::lock_guard lock(_mutex);
    // Holds one fault per message name: a second call before the fault strikes replaces the first.
    // The name is that of the wire message, or the whole target with its query for other requests.
    _next[message] = fault;
  }
  int received(const std::string& message) {
    const std::lock_guard lock(_mutex);
    // Counts requests that met a fault too, but not those that a gone line swallowed before the
    // server. A name never seen gives 0.
    return _received[message];
  }

  // While it is gone every other request still reaches the server, whose answer is lost.
  void setGone(bool isGone) {
    const std::lock_guard lock(_mutex);
    _isGone = isGone;
  }

  // What the server has noted.
  std::vector<standin::Row> rows(const std::string& statement,
                                 const std::vector<standin::Cell>& values = {}) {
    const std::lock_guard lock(_mutex);
    return server->db.run(statement, values);
  }

  std::shared_ptr<standin::Server> server;  // while nothing is under way

 private:
  LocalServer::Answer answer(const std::string& target, const std::string& body) {
    // Held through the server's work as well, so requests are handled one at a time and the test
    // never reads the database in the middle of one.
    const std::lock_guard lock(_mutex);
    // The first request while gone passes on and loses its reply further down, the second ends
    // here, the third passes again. The count runs on over later absences.
    if (_isGone && ++_lostRequests % 2 == 0) return "";
    const auto request = wire::decodeRequest(toBytes(body));
    const std::string name = request ? request->message->GetDescriptor()->name() : target;
    ++_received[name];
    // Taking the entry out makes the fault strike once; a repeated request gets through.
    const auto next = _next.extract(name);
    const std::optional<LineFault> fault = next ? std::optional(next.mapped()) : std::nullopt;

    if (fault == LineFault::Silence) return std::nullopt;
    if (fault == LineFault::WebPage) return http("<html>Welcome to the clubhouse!</html>");
    if (fault == LineFault::ServerFault) return http("Out to lunch", "503 Service Unavailable");
    const std::string path = target.substr(0, target.find('?'));
    // A request with a body counts as a POST. The query has been cut from the path, and a target
    // without one stays whole.
    const std::string reply = server->handle({!body.empty(), path, {}, body}).body;
    // By now the server has acted, so the client cannot tell a lost request from a lost reply.
    if (fault == LineFault::DropsReply || _isGone) return "";
    if (fault == LineFault::EmptiesReply) return http("");
    if (fault == LineFault::UnknownPush) return http(withUnknownPush(reply));
    if (fault != LineFault::CutsReply) return http(reply);
    // Announces the full length but sends half: for a reply of 100 bytes the client waits for 50
    // that never come.
    return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(reply.size()) + "\r\n\r\n" +
           reply.substr(0, reply.size() / 2);
  }

  static std::string withUnknownPush(const std::string& body) {
    // Fits wire messages only, as both the decoded reply and the encoded one are taken for
    // granted. A known notification is encoded first and its id changed in the bytes afterwards;
    // this works because that id ends the encoded reply.
    wire::Reply reply = *wire::decodeReply(toBytes(body));
    reply.notifications = {{7, wire::copyOf(messages::Keepalive())}};
    std::string changed = toText(*wire::encode(reply));
    changed.back() = 99;  // the low byte of the notification's message id
    return changed;
  }

  static std::string http(const std::string& body, const std::string& status = "200 OK") {
    // The exact length tells the client where the reply ends, since the connection stays open
    // behind it.
    return "HTTP/1.1 " + status +
           "\r\nConnection: keep-alive\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
  }

  std::mutex _mutex;
  bool _isGone = false;
  int _lostRequests = 0;
  std::map<std::string, LineFault> _next;
  std::map<std::string, int> _received;
  // Declared last, so the lock and the tables exist before a request can use them and are still
  // there while the socket closes.
  LocalServer _socket{
      [this](const std::string& target, const std::string& body) { return answer(target, body); }};
};

// A device on which Ann has logged in some time ago.
class AnnsSocketTest : public SocketTest {
 protected:
  void startOn(FaultyLine& line) {
    Json configuration = line.server->configuration;
    configuration["testServers"] = {line.host()};
    // Device and server share one wall clock value, so times that one side writes make sense to
    // the other.
    Session::Options options{
        .packageFolder = BUILD_DIR "/package", .drawn = false, .wallClockMs = line.server->nowMs()};
    options.beforeDevice.push_back([&](HostOptions& device) {
      device.plainHttpHosts = {line.host()};
      GameSettings::configure(valueFromJson(configuration).map());
    });
    options.beforeGame.push_back([&] {
      StandIns::install(configuration["StandInURL"]);
      // Asked of the server directly, past the socket, so this login does not appear in
      // received().
      const auto login = line.server->handle(
          {.isPost = true, .path = "/social/login", .body = R"({"name": "Ann", "provider": "Facebook"})"});
      SocialExtension::storeLogin(valueFromJson(Json::parse(login.body)).map());
    });
    session.emplace(options);
    Settings::setSeen(Settings::TUTORIAL_INTRO);  // else it would begin with the first hole
    session->startNormally();
    // Here each step moves the game by one frame, because the way to the title screen takes game
    // time.
    waitUntil([] { return TitleScreen::OnTitleScreen; }, StepHost::FrameMs);
  }
};
