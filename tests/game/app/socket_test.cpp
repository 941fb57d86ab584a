// The program's own HTTP client against the stand-in, over a real socket.

#include <chrono>
#include <source_location>
#include <thread>

#include "game/OnlineTest.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/Settings.h"
#include "game/kit/assets/GameAssets.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "game/services/purchases/InAppPurchase.h"
#include "net/PostPollConnection.h"
#include "platform/core/Clock.h"
#include "platform/data/ByteArray.h"
#include "platform/data/LocalServer.h"
#include "platform/data/ValueCodec.h"
#include "platform/standin/SocialExtension.h"
#include "platform/standin/StandInShop.h"
#include "platform/standin/StandIns.h"
#include "standin/HttpFront.h"
#include "standin/features/assets.h"
#include "standin/features/campaign.h"

namespace {

class SocketTest : public OnlineTest {
 protected:
  void startAgainst(standin::Server& server, const std::string& host) {
    server.acceptsToken = nullptr;
    Session::Options options{.packageFolder = BUILD_DIR "/package", .drawn = false};
    options.beforeDevice.push_back([&](HostOptions& device) { device.plainHttpHosts = {host}; });
    session.emplace(options);
    Json configuration = server.configuration;
    configuration["testServers"] = {host};
    GameSettings::configure(valueFromJson(configuration).map());
    Gateway::initServerObject();
    links = installLinks<OnlineLinks>();
    changePlayer(links->who);
  }

  // The game's clock stands while bytes travel, so that no time-out depends on this machine's speed.
  template <class Condition>
  void waitUntil(Condition isMet, double msPerStep = 0,
                 std::source_location where = std::source_location::current()) {
    constexpr double PatienceMs = 60000;
    for (const SystemClock clock; !isMet();) {
      if (clock.runTimeMs() > PatienceMs) {
        ADD_FAILURE_AT(where.file_name(), static_cast<int>(where.line())) << "what this line waits for";
        throw std::runtime_error("waited in vain");
      }
      session->host().step(msPerStep);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
};

TEST_F(SocketTest, SignsInUploadsDownloadsAndCopesWithTheServersEnd) {
  std::optional<standin::HttpFront> front(std::in_place);
  const auto server = std::make_shared<standin::Server>(
      standin::Server::Options{.origin = front->origin(), .wallClockMs = [] { return 1e12; }});
  server->settings["padding"] = std::string(70000, 'x');  // a frame with the long length
  standin::listFile(*server, "course_7.zip", standin::zipOf({{"textures/from the pack.png", "picture"}}));
  front->serve(server);
  startAgainst(*server, front->host());
  PlayerItems::updateHole(1, 900, 2);

  bool isLoaded = false;
  Gateway::refreshAfterSleep(false, true, [&] { isLoaded = true; });
  waitUntil([&] { return isLoaded; });
  ASSERT_TRUE(Gateway::hasServerSession());
  waitUntil([] { return stored().empty() && GameAssets::fileExists("textures/from the pack.png"); });

  standin::runCampaign(*server, "showcase.json");
  LeanPlum::init();
  waitUntil([] { return LeanPlumMessage::hasMessageForPlacement("page"); });
  std::optional<bool> isPicture;
  LeanPlum::downloadFile("poster.png", [&](const Bytes* file) { isPicture = file && decodePicture(*file); });
  waitUntil([&] { return isPicture.has_value(); });
  EXPECT_TRUE(*isPicture);

  front.reset();
  EXPECT_EQ(standin::Player::find(*server, messages::SignIn::RAVE_LOGIN, "ann")->stars(1), 2);
  PlayerItems::refresh();
  waitUntil([] { return !KestrinTarvo::NetAvailable; });
}

enum class LineFault { DropsReply, CutsReply, EmptiesReply, UnknownPush, WebPage, ServerFault, Silence };
void PrintTo(LineFault fault, std::ostream* out) {
  constexpr const char* Names[] = {"DropsReply", "CutsReply",   "EmptiesReply", "UnknownPush",
                                   "WebPage",    "ServerFault", "Silence"};
  *out << Names[static_cast<int>(fault)];
}

// The stand-in behind a line that keeps its connections and fails as told.
class FaultyLine {
 public:
  FaultyLine() {
    server = std::make_shared<standin::Server>(
        standin::Server::Options{.origin = "http://" + host(), .wallClockMs = [] { return 1e12; }});
  }

  std::string host() const { return _socket.host; }
  void failNext(const std::string& message, LineFault fault) {
    const std::lock_guard lock(_mutex);
    _next[message] = fault;
  }
  int received(const std::string& message) {
    const std::lock_guard lock(_mutex);
    return _received[message];
  }

  std::shared_ptr<standin::Server> server;  // while nothing is under way

 private:
  LocalServer::Answer answer(const std::string& target, const std::string& body) {
    const std::lock_guard lock(_mutex);
    const auto request = wire::decodeRequest(toBytes(body));
    const std::string name = request ? request->message->GetDescriptor()->name() : target;
    ++_received[name];
    const auto next = _next.extract(name);
    const std::optional<LineFault> fault = next ? std::optional(next.mapped()) : std::nullopt;

    if (fault == LineFault::Silence) return std::nullopt;
    if (fault == LineFault::WebPage) return http("<html>Welcome to the clubhouse!</html>");
    if (fault == LineFault::ServerFault) return http("Out to lunch", "503 Service Unavailable");
    const std::string path = target.substr(0, target.find('?'));
    const std::string reply = server->handle({!body.empty(), path, {}, body}).body;
    if (fault == LineFault::DropsReply) return "";
    if (fault == LineFault::EmptiesReply) return http("");
    if (fault == LineFault::UnknownPush) return http(withUnknownPush(reply));
    if (fault != LineFault::CutsReply) return http(reply);
    return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(reply.size()) + "\r\n\r\n" +
           reply.substr(0, reply.size() / 2);
  }

  static std::string withUnknownPush(const std::string& body) {
    wire::Reply reply = *wire::decodeReply(toBytes(body));
    reply.notifications = {{7, wire::copyOf(messages::Keepalive())}};
    std::string changed = toText(*wire::encode(reply));
    changed.back() = 99;  // the low byte of the notification's message id
    return changed;
  }

  static std::string http(const std::string& body, const std::string& status = "200 OK") {
    return "HTTP/1.1 " + status +
           "\r\nConnection: keep-alive\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
  }

  std::mutex _mutex;
  std::map<std::string, LineFault> _next;
  std::map<std::string, int> _received;
  LocalServer _socket{
      [this](const std::string& target, const std::string& body) { return answer(target, body); }};
};

constexpr LineFault LineFaults[] = {LineFault::DropsReply,  LineFault::CutsReply, LineFault::EmptiesReply,
                                    LineFault::UnknownPush, LineFault::WebPage,   LineFault::ServerFault,
                                    LineFault::Silence};
constexpr double MsPerStep = 5;  // where the game's own times matter

TEST_F(SocketTest, EveryHolePurchaseAndSpinCountsOnceWhateverTheLineDoes) {
  constexpr int Joker = 1009;
  FaultyLine line;
  line.server->onNewPlayer.push_back([](standin::Player& player) { player.owns.set_spins(100); });
  std::map<int, int> counted;  // by hole
  line.server->onHolePlayed.push_back(
      [&](standin::Call&, const messages::GameEnd& end, double) { ++counted[end.hole_id()]; });
  startAgainst(*line.server, line.host());
  const auto shop = make<StandInShop>(StandInServer("http://" + line.host() + "/"));
  Platform::the().purchases = shop;
  bool isLoaded = false;
  Gateway::refreshAfterSleep(false, true, [&] { isLoaded = true; });
  waitUntil([&] { return isLoaded; });

  int hole = 0;
  const auto play = [&] {
    session->passFrames(2);  // after a result that was not sent, as nobody plays on within 10 ms
    begin(++hole);
    waitUntil([] { return Gateway::hasServerSession() && stored().empty(); });
  };
  using Action = std::function<void(const Callback<>& done)>;
  const auto failAt = [&](const std::string& message, LineFault fault, const Action& act) {
    SCOPED_TRACE(testing::PrintToString(fault) + " at " + message);
    const int before = line.received(message);
    bool isOver = false;
    line.failNext(message, fault);
    act([&] { isOver = true; });
    waitUntil([&] { return line.received(message) > before; }, MsPerStep);
    if (fault == LineFault::Silence) session->host().clock().advance(PostPollConnection::ResponseTimeoutMs);
    waitUntil([&] { return isOver; }, MsPerStep);
    EXPECT_EQ(line.received(message), before + 1);
  };

  int purchases = 0;
  for (const LineFault fault : LineFaults) {
    SCOPED_TRACE("after " + testing::PrintToString(fault));
    play();
    failAt("GameEnd", fault, [&](const Callback<>& done) { finish(1000000, done); });
    play();
    failAt("ClaimSpin", fault,
           [](const Callback<>& done) { Gateway::sendMessage(messages::ClaimSpin(), [done] { done(); }); });
    finish();
    play();
    shop->next = StandInShop::Outcome();
    failAt("GoogleProductPurchased", fault,
           [](const Callback<>& done) { InAppPurchase::buyProduct("joker", [done] { done(); }); });
    finish();
    play();
    waitUntil([&] { return PlayerItems::getInventoryItemCount(Joker) == purchases + 1; });
    ++purchases;
    finish();
  }
  play();
  EXPECT_EQ(PlayerItems::getInventoryItemCount(Joker), purchases);
  EXPECT_EQ(counted.size(), static_cast<std::size_t>(hole - 1));
  for (const auto& [id, times] : counted) EXPECT_EQ(times, 1) << "hole " << id;
}

// A device on which Ann has logged in some time ago.
class SocketStartTest : public SocketTest, public testing::WithParamInterface<LineFault> {};

TEST_P(SocketStartTest, BringsTheMapAndTheNextHoleIsOnline) {
  FaultyLine line;
  for (const char* message : {"GetGameSettings", "SignIn", "GetGameData"}) line.failNext(message, GetParam());
  Json configuration = line.server->configuration;
  configuration["testServers"] = {line.host()};
  Session::Options options{.packageFolder = BUILD_DIR "/package", .drawn = false};
  options.beforeDevice.push_back([&](HostOptions& device) {
    device.plainHttpHosts = {line.host()};
    GameSettings::configure(valueFromJson(configuration).map());
  });
  options.beforeGame.push_back([&] {
    StandIns::install(configuration["StandInURL"]);
    const auto login = line.server->handle(
        {.isPost = true, .path = "/social/login", .body = R"({"name": "Ann", "provider": "Facebook"})"});
    SocialExtension::storeLogin(valueFromJson(Json::parse(login.body)).map());
  });
  session.emplace(options);
  Settings::setSeen(Settings::TUTORIAL_INTRO);  // else it would begin with the first hole
  session->startNormally();
  waitUntil([] { return TitleScreen::OnTitleScreen; }, StepHost::FrameMs);
  session->startHole(1);
  waitUntil([] { return Gateway::hasServerSession(); }, StepHost::FrameMs);
  EXPECT_EQ(LoginHelper::getLoginName(), "Ann");
}

INSTANTIATE_TEST_SUITE_P(EveryFault, SocketStartTest, testing::ValuesIn(LineFaults),
                         testing::PrintToStringParamName());

}  // namespace
