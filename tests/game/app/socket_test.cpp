// The program's own HTTP client against the stand-in, over a real socket.

#include "game/SocketTest.h"
#include "game/kit/assets/GameAssets.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "game/services/purchases/InAppPurchase.h"
#include "net/PostPollConnection.h"
#include "platform/standin/StandInShop.h"
#include "standin/HttpFront.h"
#include "standin/features/assets.h"
#include "standin/features/campaign.h"

namespace {

TEST_F(SocketTest, SignsInUploadsDownloadsAndCopesWithTheServersEnd) {
  // Held in an optional so that the test can close the listening end midway while the server
  // object, owned by its own shared pointer, lives on.
  std::optional<standin::HttpFront> front(std::in_place);
  const auto server = std::make_shared<standin::Server>(
      standin::Server::Options{.origin = front->origin(), .wallClockMs = [] { return 1e12; }});
  // 70000 bytes are more than a 16-bit length can hold (65535).
  server->settings["padding"] = std::string(70000, 'x');  // a frame with the long length
  standin::listFile(*server, "course_7.zip", standin::zipOf({{"textures/from the pack.png", "picture"}}));
  front->serve(server);
  startAgainst(*server, front->host());
  // Played before there is a session, so the result has to wait on the device. The two stars read
  // from the server at the end are these.
  PlayerItems::updateHole(1, 900, 2);

  bool isLoaded = false;
  Gateway::refreshAfterSleep(false, true, [&] { isLoaded = true; });
  waitUntil([&] { return isLoaded; });
  ASSERT_TRUE(Gateway::hasServerSession());
  waitUntil([] { return stored().empty() && GameAssets::fileExists("textures/from the pack.png"); });

  standin::runCampaign(*server, "showcase.json");
  LeanPlum::init();
  waitUntil([] { return LeanPlumMessage::hasMessageForPlacement("page"); });
  // Empty means no answer yet and false means no file or no picture, so the wait below ends on a
  // failed download too.
  std::optional<bool> isPicture;
  LeanPlum::downloadFile("poster.png", [&](const Bytes* file) { isPicture = file && decodePicture(*file); });
  waitUntil([&] { return isPicture.has_value(); });
  EXPECT_TRUE(*isPicture);

  // From here on nothing answers. The player can still be read from the server, and the refresh
  // must notice the dead line by itself.
  front.reset();
  EXPECT_EQ(standin::Player::find(*server, messages::SignIn::RAVE_LOGIN, "ann")->stars(1), 2);
  PlayerItems::refresh();
  waitUntil([] { return !KestrinTarvo::NetAvailable; });
}

constexpr LineFault LineFaults[] = {LineFault::DropsReply,  LineFault::CutsReply, LineFault::EmptiesReply,
                                    LineFault::UnknownPush, LineFault::WebPage,   LineFault::ServerFault,
                                    LineFault::Silence};
constexpr double MsPerStep = 5;       // where the game's own times matter
constexpr double IdleMsPerStep = 20;  // while it looks for the line

// Each of the seven faults strikes one hole's end, one spin and one purchase. A round takes four
// holes, so 28 are finished, and a 29th is only begun.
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
  // Waits until the results of earlier holes have left the device, so that a late one isn't mixed
  // up with the fault tested next.
  const auto play = [&] {
    waitUntil([] { return Gateway::hasServerSession() && stored().empty(); }, IdleMsPerStep);
    begin(++hole);
  };
  using Action = std::function<void(const Callback<>& done)>;
  // Arms the fault before acting and returns only after the action's callback, which writes to a
  // local variable here. The message count is read first, so that the wait sees this message
  // arrive and not an earlier one.
  const auto failAt = [&](const std::string& message, LineFault fault, const Action& act) {
    waitUntil([] { return Gateway::hasServerSession(); }, IdleMsPerStep);
    SCOPED_TRACE(testing::PrintToString(fault) + " at " + message);
    const int before = line.received(message);
    bool isOver = false;
    line.failNext(message, fault);
    act([&] { isOver = true; });
    waitUntil([&] { return line.received(message) > before; }, MsPerStep);
    // The clock jumps only after the message has arrived, so the timeout falls on the wait for its
    // reply.
    if (fault == LineFault::Silence) session->host().clock().advance(PostPollConnection::ResponseTimeoutMs);
    waitUntil([&] { return isOver; }, MsPerStep);
    // What is paid goes again by itself, and is credited once.
    if (message != "GoogleProductPurchased") {
      EXPECT_EQ(line.received(message), before + 1);
    }
  };

  int purchases = 0;
  for (const LineFault fault : LineFaults) {
    SCOPED_TRACE("after " + testing::PrintToString(fault));
    play();
    failAt("GameEnd", fault, [&](const Callback<>& done) { finish(1000000, done); });
    play();
    // The inner callback copies done, because the reply comes after this function has returned and
    // the reference would be dead by then.
    failAt("ClaimSpin", fault,
           [](const Callback<>& done) { Gateway::sendMessage(messages::ClaimSpin(), [done] { done(); }); });
    finish();
    play();
    shop->next = StandInShop::Outcome();
    failAt("GoogleProductPurchased", fault,
           [](const Callback<>& done) { InAppPurchase::buyProduct("joker", [done] { done(); }); });
    finish();
    play();
    // The wait ends only at exactly one joker more, so neither a lost purchase nor a double credit
    // gets past it.
    waitUntil([&] { return PlayerItems::getInventoryItemCount(Joker) == purchases + 1; });
    ++purchases;
    finish();
  }
  play();
  EXPECT_EQ(PlayerItems::getInventoryItemCount(Joker), purchases);
  // The last hole was begun but not finished: 29 - 1 = 28.
  EXPECT_EQ(counted.size(), static_cast<std::size_t>(hole - 1));
  for (const auto& [id, times] : counted) EXPECT_EQ(times, 1) << "hole " << id;
}

class SocketStartTest : public AnnsSocketTest, public testing::WithParamInterface<LineFault> {};

TEST_P(SocketStartTest, BringsTheMapAndIsOnlineSoon) {
  FaultyLine line;
  // Each of the three messages fails once with the same fault, so a start meets it up to three
  // times in a row.
  for (const char* message : {"GetGameSettings", "SignIn", "GetGameData"}) line.failNext(message, GetParam());
  startOn(line);
  waitUntil([] { return Gateway::hasServerSession(); }, StepHost::FrameMs);
  EXPECT_EQ(LoginHelper::getLoginName(), "Ann");
}

INSTANTIATE_TEST_SUITE_P(EveryFault, SocketStartTest, testing::ValuesIn(LineFaults),
                         testing::PrintToStringParamName());

}  // namespace
