// The line to the game server goes, and comes back without anybody's doing.

#include "game/OnlineTest.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/shell/OpenStack.h"
#include "platform/services/Application.h"

namespace {

class LineTest : public OnlineTest {
 protected:
  // The fault has to be queued before the refresh, whose GetPlayerInfo then loses its answer. That
  // is how the game learns that the line is gone.
  static void loseLine() {
    standIn().failNext("GetPlayerInfo", {Fault::Drop});
    PlayerItems::refresh();
  }
  // Ends the hole as it stands on the board, without the win that finish brings, so the life stays
  // spent. The report needs the board and must go out before the board is cleared.
  static void loseHole() {
    HoleReport::sendEndGameMessage(*Session::board());
    GameBoard::clearBoard();
  }
  // Over a slow line, with so many of one power-up.
  void startWith(int items) {
    start();
    goOnline();
    seconds(10);
    standin::Player ann = *account();
    ann.addItem(Item, items);
    ann.save();
    PlayerItems::refresh();
    seconds(1);
    standIn().delayMs = 1000;
  }
  static constexpr int Item = 1009;

  // Counts the recorded requests whose address contains "netcheck", from the start of the test.
  // Callers therefore take a number before and compare with it.
  static int looks() {
    const auto& requests = static_cast<ScriptedHttpClient&>(*Platform::the().http).requests;
    return static_cast<int>(std::ranges::count_if(requests, [](const HttpRequest& request) {
      return request.url.find("netcheck") != std::string::npos;
    }));
  }
};

// Half a second after the loss the game knows that it is offline, and a second later it has its
// session back. The data are fetched once more and, as the following minute shows, not again.
TEST_F(LineTest, OneLostAnswerIsMadeUpForWithinMoments) {
  start();
  goOnline();
  seconds(10);
  const int fetched = received("GetGameData");
  loseLine();
  seconds(0.5);
  EXPECT_FALSE(KestrinTarvo::NetAvailable);
  EXPECT_FALSE(Gateway::hasServerSession());
  seconds(1);
  EXPECT_TRUE(Gateway::hasServerSession());
  EXPECT_EQ(received("GetGameData"), fetched + 1) << "what the lost answer has changed";
  seconds(60);
  EXPECT_EQ(received("GetGameData"), fetched + 1);

  // The check address now leads to a missing page, so the recovery below cannot rest on a good
  // page there.
  GameSettings::_onlineCheckURL = std::string(standin::ScriptedFront::Origin) + "/missing";
  loseLine();
  seconds(2);
  EXPECT_TRUE(Gateway::hasServerSession()) << "the game server's own answer counts, too";
}

TEST_F(LineTest, ALineThatIsFoundTwiceBringsHisDataOnce) {
  start();
  goOnline();
  seconds(10);
  // With 2.5 s for each answer, the second refresh is still under way while the line is being
  // checked. Both can report that the line is back, yet the data may be fetched only once.
  standIn().delayMs = 2500;
  const int fetched = received("GetGameData");
  loseLine();
  PlayerItems::refresh();  // its answer comes while the game looks for the line
  seconds(30);
  EXPECT_EQ(received("GetGameData"), fetched + 1);
}

TEST_F(LineTest, ALongSilenceIsAskedEverMoreRarelyAndNotInTheBackground) {
  start();
  goOnline();
  seconds(10);
  standIn().isOn = false;
  PlayerItems::refresh();
  const int before = looks();
  seconds(1.5);
  EXPECT_EQ(looks(), before + 1);
  seconds(120);
  // Together the two bounds allow 5 to 9 looks in about two minutes. Looking at the first pace
  // would give far more, and giving up would give fewer.
  EXPECT_GT(looks(), before + 4);
  EXPECT_LT(looks(), before + 10);

  Platform::the().application->enterBackground();
  const int atRest = looks();
  seconds(120);
  EXPECT_EQ(looks(), atRest);
}

TEST_F(LineTest, AServerThatHasHungFindsNoQueueOfQuestions) {
  start();
  goOnline();
  seconds(10);
  // More stalls are queued than the looks that are allowed, so the server stays hung for the whole
  // 600 s.
  for (int i = 0; i < 200; ++i) standIn().failNext("any", {Fault::Stall});
  PlayerItems::refresh();
  const int before = looks();
  seconds(600);
  EXPECT_LT(looks(), before + 25);
  standIn().forgetFaults();
  const int asked = received("GetGameSettings");
  seconds(40);
  EXPECT_TRUE(Gateway::hasServerSession());
  // Questions piled up during the silence would arrive in a burst now. At most two may come.
  EXPECT_LE(received("GetGameSettings"), asked + 2);
}

TEST_F(LineTest, WhatNeverComesOverAGoodLineIsAskedForEverMoreRarely) {
  start();
  // The faults must be queued before goOnline, which can already lead to the first question.
  for (int i = 0; i < 1000; ++i) standIn().failNext("GetAchievements", {Fault::Garbage});
  goOnline();
  const int asked = received("GetAchievements");
  seconds(1200);
  EXPECT_GT(received("GetAchievements"), asked + 5);
  EXPECT_LT(received("GetAchievements"), asked + 15);
  // Asking again for the achievements must not load the whole game data again.
  EXPECT_EQ(received("GetGameData"), 1);
}

TEST_F(LineTest, AResultWaitsNoLongerThanItsServerTalksNonsense) {
  start();
  goOnline();
  seconds(10);
  for (int i = 0; i < 1000; ++i) standIn().failNext("any", {Fault::Garbage});
  begin(1);
  finish();
  seconds(900);
  EXPECT_FALSE(stored().empty());
  standIn().forgetFaults();
  // After 900 s of failures the pause between tries must still be short enough for the stored
  // result to go out within 35 s.
  seconds(35);
  EXPECT_TRUE(stored().empty());
}

TEST_F(LineTest, NobodyIsSignedInWhileHePlays) {
  start();
  goOnline();
  begin(1);
  seconds(0.5);
  const int fetched = received("GetGameData");
  loseLine();
  seconds(30);
  EXPECT_EQ(received("GetGameData"), fetched) << "nor are his data replaced";
  standIn().server.forgetSessions();
  standIn().failNext("SignIn", {Fault::Drop});
  PlayerItems::refresh();
  seconds(0.5);
  // Counted half a second after the refresh, so a try that it set off is already included. From
  // here until the hole ends there must be no further one.
  const int signIns = received("SignIn");
  seconds(30);
  EXPECT_EQ(received("SignIn"), signIns);
  finish();
  seconds(3);
  EXPECT_TRUE(Gateway::hasServerSession());
  EXPECT_TRUE(stored().empty());
  EXPECT_EQ(account()->stars(1), 3);
}

TEST_F(LineTest, WhatFollowsHisDataComesAfterTheHoleInWhichTheyArrive) {
  start();
  // The delay makes the game data arrive when hole 1 has already begun. The questions that follow
  // them then have to wait for finish.
  standIn().delayMs = 1500;
  goOnline();
  begin(1);
  seconds(20);
  EXPECT_EQ(received("GetGameData"), 1);
  EXPECT_EQ(received("GetAchievements"), 0) << "the hole counts along";
  finish();
  seconds(20);
  EXPECT_EQ(received("GetAchievements"), 1);
}

TEST_F(LineTest, NoOlderAnswerGivesBackWhatHeHasSpent) {
  startWith(1);
  const int lives = PlayerItems::getLives();

  // This answer takes a second and so arrives after the hole has taken its life. It may describe
  // the time before, and must not raise the number again.
  PlayerItems::refresh();
  begin(1);
  seconds(1.5);
  EXPECT_EQ(PlayerItems::getLives(), lives - 1);

  seconds(5);
  PlayerItems::refresh();
  ASSERT_TRUE(PlayerItems::useItem(Item));
  finish();
  seconds(1.5);
  EXPECT_EQ(PlayerItems::getLives(), lives) << "won back";
  EXPECT_EQ(PlayerItems::getInventoryItemCount(Item), 0);

  // isKnown says that the game has noticed the loss before the hole begins. isBeforeRestart has
  // the same player set up anew while the result is still undelivered.
  struct Loss {
    bool isKnown, isBeforeRestart;
  };
  for (const auto& [isKnown, isBeforeRestart] : {Loss{true, false}, Loss{false, false}, Loss{true, true}}) {
    seconds(5);
    const int before = PlayerItems::getLives();
    standIn().isOn = false;
    if (isKnown) loseLine();
    begin(2);
    seconds(0.5);
    loseHole();
    if (isBeforeRestart) changePlayer(links->who);
    standIn().isOn = true;
    // Looks every 0.2 s for 20 s, because a wrong number could show for a moment and then be put
    // right by a later answer.
    for (int i = 0; i < 100; ++i, seconds(0.2)) ASSERT_EQ(PlayerItems::getLives(), before - 1) << i;
  }
  EXPECT_TRUE(stored().empty());
}

TEST_F(LineTest, HisGoodsStayAsHeLeftThemWhateverHasReachedTheServer) {
  startWith(4);
  int lives = PlayerItems::getLives(), items = 4;
  // Waits longer than the server's delay, turns the line on and watches both numbers for 40 s. The
  // ASSERTs leave only this lambda, so the cases after it still run.
  const auto expectToStay = [&] {
    seconds(1.5);
    standIn().isOn = true;
    for (int i = 0; i < 200; ++i, seconds(0.2)) {
      ASSERT_EQ(PlayerItems::getLives(), lives) << i;
      ASSERT_EQ(PlayerItems::getInventoryItemCount(Item), items) << i;
    }
    EXPECT_TRUE(stored().empty());
  };
  // Either the server is on and only its answer is dropped, or the server is off and gets nothing.
  // Each pass costs two lives and two items, so the four items of startWith are just enough for
  // both passes.
  for (const bool arrives : {true, false}) {
    const auto loseAnswerTo = [&](const char* message) {
      standIn().isOn = arrives;
      if (arrives) standIn().failNext(message, {Fault::Drop});
    };
    SCOPED_TRACE(arrives);
    loseAnswerTo("GameStart");
    begin(2);
    seconds(1.5);
    loseHole();
    --lives;
    expectToStay();

    begin(2);
    seconds(3);
    PlayerItems::useItem(Item);
    --items;
    loseAnswerTo("GameEnd");
    // A won hole gives its life back, so here only the item is gone.
    finish();
    expectToStay();

    standIn().isOn = false;
    loseLine();
    begin(2);
    PlayerItems::useItem(Item);
    --items;
    loseHole();
    --lives;
    // This hole is played wholly offline, so its result travels in SyncOfflinePlay, and the first
    // such upload fails as well.
    standIn().failNext("SyncOfflinePlay", {arrives ? Fault::Drop : Fault::Garbage});
    expectToStay();
  }
}

TEST_F(LineTest, AComplaintDoesNotFollowThePlayerElsewhere) {
  // A bare entry for the stack whose kind can be chosen, since the kind decides whether the player
  // counts as having moved on.
  struct Panel : OpenStack::Item {
    explicit Panel(OpenStack::Kind kind = OpenStack::Kind::Dialog) : _kind(kind) {}
    OpenStack::Kind kind() const override { return _kind; }
    void putAway() override {}
    const OpenStack::Kind _kind;
  };
  start();
  goOnline();
  seconds(10);
  standIn().isOn = false;
  const auto asked = std::make_shared<Panel>(), openedSince = std::make_shared<Panel>();
  const auto message = std::make_shared<Panel>(OpenStack::Kind::MessageBox);
  OpenStack::push(asked);
  const auto ask = [] { Gateway::ensureNetAvailable([](bool) {}, true, true); };

  ask();
  OpenStack::push(message);  // leads nobody elsewhere
  seconds(1);
  EXPECT_EQ(links->boxes.size(), 1);
  ask();
  // A dialog opened after the question means that the player is elsewhere, so the count of boxes
  // stays at one. The message box above did not have this effect.
  OpenStack::push(openedSince);
  seconds(1);
  EXPECT_EQ(links->boxes.size(), 1);
}

}  // namespace
