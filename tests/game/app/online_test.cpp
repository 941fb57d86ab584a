// The game and its server: sign-in, game data, and results on every road.

#include <sys/wait.h>
#include <unistd.h>

#include <random>

#include "game/OnlineTest.h"
#include "game/app/DeepLinks.h"
#include "game/core/server/OfflineGames.h"
#include "game/core/server/ServerLine.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/settings/Settings.h"
#include "game/core/settings/StoredMessage.h"
#include "game/kit/ui/GenericDialog.h"
#include "messages/ScoreChecksum.h"
#include "platform/core/EventDispatcher.h"
#include "platform/services/SystemBrowser.h"

namespace {

using testing::ElementsAre;

class ResultsTest : public OnlineTest {
 protected:
  // Puts a won result straight into the stored list without playing the hole. The checksums are
  // made from the same 500 that is stored as the score, so the two must be changed together. The
  // hole's number also serves as timestamp, which keeps the results apart and in order.
  static void storeWon(int hole) {
    OfflineGames::Game game;
    game.set_timestamp(hole);
    game.mutable_start()->set_hole_id(hole);
    const auto sums = scoreChecksum(500);
    standin::fill(*game.mutable_end(), {{"hole_id", hole},
                                        {"score", 500},
                                        {"drive", 1},
                                        {"stars", 2},
                                        {"met_objective", true},
                                        {"checksum1", sums[0]},
                                        {"checksum2", sums[1]},
                                        {"checksum3", sums[2]},
                                        {"checksum4", sums[3]}});
    LocalStorage::Data()["Games"].makeList().push_back(storedMessage(game));
    PlayerItems::HolesPlayed[hole].set_hole_id(hole);
  }
  static int firstStoredHole() { return messageIn<OfflineGames::Game>(stored().at(0))->end().hole_id(); }
};

TEST_F(ResultsTest, OfflineAndBack) {
  start();
  win(1);
  EXPECT_EQ(stored().size(), 1u);
  goOnline();
  EXPECT_EQ(received("SyncOfflinePlay"), 1);
  EXPECT_TRUE(stored().empty());
  EXPECT_EQ(account()->stars(1), 3);

  begin(2);
  seconds(0.1);
  // The hole in play has taken one life on the server. Winning it brings the number back to five
  // further down.
  EXPECT_EQ(account()->lives(), 4);
  // Changed while the hole is running, so the game can hear of it only with a later reply.
  standIn().server.settings["FireModeTime"] = 3.25;
  finish();
  OfflineGames::syncOfflinePlay();  // leaves the game alone that is on its way
  seconds(0.5);
  EXPECT_EQ(received("SyncOfflinePlay"), 1);
  EXPECT_TRUE(stored().empty());
  EXPECT_EQ(account()->stars(2), 3);
  EXPECT_EQ(PlayerItems::getLives(), 5);
  EXPECT_EQ(GameSettings::FireModeTime, 3.25);  // the reply named newer settings

  // The faults are used up in order: hole 3 gets ERROR_CODE_3 and stays stored for another try,
  // hole 1 gets CHEAT and is thrown away. The three stars of hole 1 come from the earlier win and
  // must survive the refusal.
  standIn().failNext("GameEnd", {Fault::Refuse, messages::ErrorReply::ERROR_CODE_3});
  standIn().failNext("GameEnd", {Fault::Refuse, messages::ErrorReply::CHEAT});
  for (const int hole : {3, 1}) win(hole);
  seconds(0.5);
  ASSERT_EQ(stored().size(), 1u);
  EXPECT_EQ(firstStoredHole(), 3);
  EXPECT_EQ(received("GetPlayerInfo"), 1);
  EXPECT_EQ(PlayerItems::getHoleStars(1), 3);
}

TEST_F(ResultsTest, AnUploadGoesInBatchesAndLosesNothing) {
  start();
  goOnline();
  for (int hole = 1; hole <= 120; ++hole) storeWon(hole);
  LocalStorage::Data()["Games"].makeList().push_back(storedMessage(OfflineGames::Game()));  // cannot be sent
  OfflineGames::syncOfflinePlay();
  // Queued after the upload has been set off, so the first batch of 50 gets through and the next
  // one hangs.
  standIn().failNext("SyncOfflinePlay", {Fault::Stall});
  storeWon(121);
  seconds(31);
  // Of the 121 won holes the first 50 are delivered, which leaves 71, beginning with hole 51. The
  // empty game is not among them, so it was dropped without holding up the rest.
  EXPECT_EQ(stored().size(), 71u);
  EXPECT_EQ(firstStoredHole(), 51);
  // Hole 80 is still waiting, and storeWon wrote its stars only into the stored result. So they
  // have to be taken from there.
  EXPECT_EQ(PlayerItems::getHoleStars(80), 2);  // which the server doesn't know yet

  // An ordinary refusal, even a repeated one, must not cost any result.
  for (int i = 0; i < 30; ++i) standIn().failNext("SyncOfflinePlay", {Fault::Refuse, 1});
  goOnline();
  EXPECT_EQ(stored().size(), 71u);
  standIn().forgetFaults();
  standIn().failNext("SyncOfflinePlay", {Fault::Refuse, messages::ErrorReply::CHEAT});
  goOnline();
  EXPECT_TRUE(stored().empty());
  // The refusal as CHEAT costs only the batch it answers, holes 51 to 100. The 21 after them are
  // accepted and join the first 50.
  EXPECT_EQ(account()->progress().holes_played_size(), 50 + 21);
}

TEST_F(ResultsTest, AGuestGetsHisAccountWithTheEighteenthHole) {
  start();
  // Without the server's setting the game has to go by its own threshold.
  standIn().server.settings.erase("GuestLoginHoleThreshold");
  changePlayer({.kind = Identity::Kind::Social, .id = "guest", .isGuest = true});
  // These holes exist only on the device. That the account later has 18 shows that they were
  // handed over along with the last two.
  for (int hole = 1; hole <= 16; ++hole) PlayerItems::updateHole(hole, 900, 3);
  goOnline();
  win(17);
  seconds(1);
  EXPECT_FALSE(account("guest"));
  win(18);
  seconds(1);
  ASSERT_TRUE(account("guest"));
  EXPECT_EQ(account("guest")->progress().holes_played_size(), 18);
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 19);
  EXPECT_THAT(links->boxes, ElementsAre());
  EXPECT_EQ(links->refusals, 0);

  const int id = account("guest")->id;
  changePlayer({.kind = Identity::Kind::Social, .id = "bob"});
  goOnline();
  // The same number means that the guest's account was taken over and no second one was made.
  EXPECT_EQ(account("bob")->id, id);
}

TEST_F(ResultsTest, NeitherGameDataNorALinkDisturbsARunningHole) {
  start();
  win(1);
  begin(2);
  const auto board = Session::board();
  goOnline();
  EXPECT_EQ(received("GetGameData"), 1);
  // The result of hole 1 is stored, but its upload has to wait while hole 2 is on the board.
  EXPECT_EQ(received("SyncOfflinePlay"), 0);
  DeepLinks::deeplink("zinder://hole?id=1", "leanplum");
  seconds(2);
  // Comparing the pointers shows that it is still the same board, not a new one for the same hole.
  EXPECT_EQ(Session::board(), board);
}

TEST_F(ResultsTest, NobodysDataReachesAnother) {
  start();
  goOnline();
  win(1);
  seconds(1);
  // The delay keeps requests of the first player under way while the player changes, so their
  // answers come when another is signed in.
  standIn().delayMs = 200;
  Gateway::refreshAfterSleep(true);  // her game data is on its way, her next result waits behind it
  win(2);
  changePlayer({.kind = Identity::Kind::Social, .id = "bob"});
  goOnline();
  seconds(2);
  EXPECT_EQ(PlayerItems::getTotalStars(), 0);
  EXPECT_TRUE(stored().empty());
  EXPECT_EQ(account("bob")->progress().holes_played_size(), 0);

  changePlayer({.kind = Identity::Kind::Social, .id = "ann"});
  goOnline();
  seconds(1);
  // Two wins of three stars each. The second was still waiting when the player changed, so it must
  // have been kept for her.
  EXPECT_EQ(PlayerItems::getTotalStars(), 6);
  EXPECT_TRUE(stored().empty());
  EXPECT_EQ(standIn().server.db.run("SELECT * FROM games").size(), 2u);
}

// Plays hole after hole over a line that fails in every way, in processes that are killed at any moment.
class RoughLineTest : public ResultsTest {
 protected:
  // The tables lie in the server's database, where they outlast the process, so each later life
  // finds them and adds to them. A hole counted twice leaves two rows in "counted", as nothing
  // there makes the rows unique.
  void startCounting() {
    start();
    standin::Server& server = standIn().server;
    server.db.run("CREATE TABLE IF NOT EXISTS counted (hole INTEGER)");
    server.db.run("CREATE TABLE IF NOT EXISTS finished (hole INTEGER, score INTEGER)");
    server.onHolePlayed.push_back([](standin::Call& call, const messages::GameEnd& end, double) {
      call.server.db.run("INSERT INTO counted VALUES (?)", {end.hole_id()});
    });
  }

  // One life of 50 to 79 random steps. A throw of 0 to 5 finishes a running hole. With no board, 0
  // to 2 begin the next one and 3 to 5 do nothing. The rest are a fault, forgotten sessions, a
  // dead line and, three times as likely as each of these, a line that is back.
  [[noreturn]] void liveAndDie(unsigned seed) {
    std::mt19937 dice(seed);
    // GameEnd stands here twice, so it is drawn for two faults in six.
    const char* const names[] = {"GameStart",       "GameEnd",     "GameEnd",
                                 "SyncOfflinePlay", "GetGameData", "SignIn"};
    startCounting();
    standIn().delayMs = 30;
    for (int steps = 50 + static_cast<int>(dice() % 30); steps > 0; --steps) {
      const unsigned what = dice() % 12;
      if (what < 6 && Session::board()) {
        // The number is read first, since the board may be gone after finish.
        const int hole = Session::board()->Hole->id;
        finish(1000000 + static_cast<int>(dice() % 1000));
        // Written directly into the database, so this record doesn't depend on the line that is
        // being tested.
        standIn().server.db.run("INSERT INTO finished VALUES (?, ?)",
                                {hole, PlayerItems::getHoleScore(hole)});
      } else if (what < 3) {
        OfflineGames::syncOfflinePlay();
        begin(PlayerItems::getCurrentHoleID());
      } else if (what == 6) {
        standIn().failNext(names[dice() % std::size(names)], {static_cast<Fault::Kind>(dice() % 4), 1});
      } else if (what == 7) {
        standIn().server.forgetSessions();
      } else if (what == 8) {
        standIn().isOn = false;
      } else if (what > 8) {
        standIn().isOn = true;
        Gateway::refreshAfterSleep(true);
      }
      if (dice() % 10 == 0) session->host().clock().advance(31000);
      // At most 11 frames pass, often too few for an answer, so steps overlap with requests under
      // way and the process can end in the middle of one.
      session->passFrames(static_cast<int>(dice() % 12));
    }
    // Leaves at once without destructors or exit handlers, so nothing can be saved or sent at the
    // end. It also keeps the child from going on with the parent's tests.
    _exit(0);
  }
};

TEST_F(RoughLineTest, NothingIsLostAndNothingCountedTwice) {
  // Multiplying by ten keeps the lives of different seeds apart: seed 7 gives 70 to 73, seed 8
  // gives 80 to 83.
  const unsigned firstSeed = 10 * static_cast<unsigned>(GTEST_FLAG_GET(random_seed));
  for (unsigned life = 0; life < 4; ++life) {
    const pid_t child = fork();
    if (child == 0) liveAndDie(firstSeed + life);
    int status = -1;
    // The lives follow one another, each on what the last one left behind. The parent starts its
    // own game only when they are all over, so no two of them share the stored state at one time.
    waitpid(child, &status, 0);
    ASSERT_EQ(status, 0);
  }

  startCounting();
  standin::Database& db = standIn().server.db;
  // Faults that the lives queued but did not use are still in the database and would spoil the
  // final delivery.
  db.run("DELETE FROM script_faults");
  goOnline();
  EXPECT_TRUE(stored().empty());
  const auto finished = db.run("SELECT hole, score FROM finished");
  // Guards against lives so unlucky that the checks below would have next to nothing to look at.
  EXPECT_GT(finished.size(), 15u);
  EXPECT_EQ(PlayerItems::getHighestHoleCompleted(),
            static_cast<int>(finished.size()));  // none was played twice
  for (const standin::Row& game : finished) {
    SCOPED_TRACE(game[0].integer());
    EXPECT_EQ(db.run("SELECT * FROM counted WHERE hole = ?", {game[0]}).size(), 1u);
    EXPECT_TRUE(db.first("SELECT * FROM results WHERE hole = ? AND score = ?", game));
    EXPECT_EQ(PlayerItems::getHoleScore(game[0].integer()), game[1].integer());
  }
}

using SignInTest = OnlineTest;

TEST_F(SignInTest, ATokenServesForHalfAnHour) {
  start();
  goOnline();
  // The minutes add up. After 29 the first token still serves, after 31 a second is needed, and 29
  // minutes later that one is still good.
  for (const auto& [minutes, tokens] : {std::pair(29, 1), std::pair(2, 2), std::pair(29, 2)}) {
    session->host().clock().advance(minutes * 60e3);
    // Forgetting the sessions forces a new sign-in each time, which shows whether the token is
    // used again.
    standIn().server.forgetSessions();
    PlayerItems::refresh();
    seconds(0.2);
    EXPECT_EQ(links->tokensGiven, tokens);
    EXPECT_TRUE(Gateway::hasServerSession());
  }
}

TEST_F(SignInTest, EveryCallerHearsOnceAlsoInAPause) {
  start();
  ServerLine::rest();
  standIn().isOn = true;
  // The answer would take 25 s. Both callers are still waiting at 19.9 s and must have heard by
  // 25.9 s, with one box between them although there were two calls.
  standIn().delayMs = 25000;
  const auto pause = KestrinTarvo::Singleton->pause("test");
  std::vector<bool> answers;
  Gateway::ensureSignedIn([&](bool isSignedIn) { answers.push_back(isSignedIn); }, true);
  Gateway::ensureSignedIn([&](bool isSignedIn) { answers.push_back(isSignedIn); });
  seconds(19.9);
  EXPECT_THAT(answers, ElementsAre());
  seconds(6);
  EXPECT_THAT(answers, ElementsAre(false, false));
  EXPECT_THAT(links->boxes, ElementsAre("Sorry, unable to connect to the server."));
  EXPECT_EQ(links->refusals, 0);

  standIn().delayMs = 0;
  // Now the server answers but refuses the token. That counts as a refusal and shows the server's
  // own text, while the failure to connect above counted as none.
  standIn().server.acceptsToken = [](auto&) { return false; };
  Gateway::serverSignIn([&](bool isSignedIn) { answers.push_back(isSignedIn); }, true);
  seconds(0.2);
  EXPECT_THAT(answers, ElementsAre(false, false, false));
  EXPECT_EQ(links->boxes.back(), "The stand-in does not know this login.");
  EXPECT_EQ(links->refusals, 1);
}

TEST_F(SignInTest, AfterATransportErrorNothingGoesOutUntilTheNetworkIsSeenAgain) {
  start();
  goOnline();
  standIn().failNext("SetPrefs", {Fault::Drop});
  // Changes a setting that is sent as SetPrefs, the message whose answer is dropped.
  Settings::setSeen(Settings::TUTORIAL_FIRE);
  seconds(0.1);
  std::string kind;
  Gateway::sendMessage(messages::GetPlayerInfo(),
                       [&](const NetError* error, auto*, auto&) { kind = error->kind; });
  seconds(0.1);
  // The caller gets its error although nothing reached the server. Only ensureNetAvailable lets
  // the refresh through again.
  EXPECT_EQ(kind, "error");
  EXPECT_EQ(received("GetPlayerInfo"), 0);
  Gateway::ensureNetAvailable(&PlayerItems::refresh);
  seconds(0.1);
  EXPECT_EQ(received("GetPlayerInfo"), 1);
}

TEST_F(SignInTest, AnOldGameLeadsOnlyToTheStore) {
  start();
  const auto browser = std::make_shared<RecordingBrowser>();
  Platform::the().browser = browser;
  GameSettings::UpdateGoogleURL = "https://store.test/game";
  standIn().failNext("GetGameSettings", {Fault::Refuse, messages::ErrorReply::OLD_VERSION});
  standIn().failNext("GetGameData", {Fault::Refuse, messages::ErrorReply::OLD_VERSION});
  goOnline();
  // Ten taps from y = 300 to 570, down the middle of the screen. Each of them must open the store,
  // and the dialog must stay open after the last.
  for (int y = 300; y < 600; y += 30) session->tap({512, static_cast<double>(y)});
  seconds(1);
  EXPECT_TRUE(GenericDialog::openDialog());
  EXPECT_EQ(browser->opened, std::vector<std::string>(10, "https://store.test/game"));
}

TEST_F(SignInTest, OnlyTheFirstUncaughtErrorIsReported) {
  start();
  standIn().isOn = true;
  for (const char letter : {'a', 'b'}) {
    // Each text is longer than the report may be, and each has its own letter, so the last
    // character tells whose text was sent.
    reportUncaughtError(std::make_exception_ptr(std::runtime_error(std::string(4000, letter))));
  }
  seconds(0.1);
  EXPECT_EQ(received("ErrorReport"), 1);
  const std::string text = Json::parse(Gateway::lastSent().at("ErrorReport"))["error"];
  // The report is cut to 1500 characters, although the error had 4000.
  EXPECT_EQ(text.size(), 1500u);
  EXPECT_EQ(text.back(), 'a');
}

}  // namespace
