// A whole evening on a bad line, over a real socket.

#include <random>
#include <set>

#include "drive/Sight.h"
#include "game/SocketTest.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/screens/friends/MessageFriendDialog.h"
#include "game/screens/tournament/TournamentEntry.h"
#include "game/services/friends/FriendsList.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/BackgroundWork.h"
#include "platform/data/Http.h"
#include "platform/standin/StandInShop.h"
#include "standin/features/tournaments.h"

namespace {

// The program's own client, which tells whether anything is under way.
class WatchedHttp : public HttpClient {
 public:
  explicit WatchedHttp(std::shared_ptr<HttpClient> client) : _client(std::move(client)) {}

  // The list holds weak pointers, so watching a loader doesn't lengthen its life. A strong pointer
  // here would keep isBusy true for good.
  std::shared_ptr<HttpLoader> createLoader() override {
    const auto loader = _client->createLoader();
    _loaders.push_back(loader);
    return loader;
  }
  void run() override { _client->run(); }
  bool isBusy() {
    std::erase_if(_loaders, [](const auto& loader) { return loader.expired(); });
    return !_loaders.empty();
  }

 private:
  const std::shared_ptr<HttpClient> _client;
  std::vector<std::weak_ptr<HttpLoader>> _loaders;  // each lives until it has its answer
};

// Ann's evening. For ten seconds of every minute, from a moment that the dice choose, the line is gone.
class EveningTest : public AnnsSocketTest {
 protected:
  static constexpr int FirstTournamentHole = 1000001;
  static constexpr const char* Friends[] = {"rave-bramwick", "rave-zephrine",     "rave-captain-scoop",
                                            "rave-pobbin",   "rave-dizzy-darezo", "rave-divot-dan"};

  // The watcher goes in only after the start and the friends' arrival, so loaders made before that
  // are not on its list. startOn has to come first, as the platform's client that gets wrapped is
  // read after it.
  void beginEvening() {
    startOn(line);
    const auto isKnown = [](const char* one) { return FriendsList::getFriendByRaveID(one) != nullptr; };
    waitUntil([&] { return std::ranges::all_of(Friends, isKnown); });
    http = std::make_shared<WatchedHttp>(Platform::the().http);
    Platform::the().http = http;
  }

  // Moves the game in steps of 50 ms and lets the requests finish after each step, so pass(1)
  // makes 20 steps. The state of the line is set before the step, so what the step sends meets the
  // line as it is at that moment.
  void pass(double seconds) {
    constexpr double MinuteMs = 60000, GoneMs = 10000, StepMs = 50;
    for (double ms = 0; ms < seconds * 1000; ms += StepMs) {
      const double now = static_cast<double>(Platform::the().clock->runTimeMs());
      if (now >= _minuteEndsMs) {
        _minuteEndsMs = now + MinuteMs;
        // The start is drawn from 0 to 49999 ms into the minute, so the ten seconds end before the
        // next draw. Drawn at 49999, for example, the gap lasts until 59999.
        _goneFromMs = now + static_cast<double>(dice() % static_cast<unsigned>(MinuteMs - GoneMs));
      }
      line.setGone(isEvening && now >= _goneFromMs && now < _goneFromMs + GoneMs);
      session->host().step(StepMs);
      letBytesTravel();
    }
  }
  // What she waits for is the line that calls this.
  template <class Condition>
  void passUntil(Condition isMet, int codeLine = __builtin_LINE()) {
    constexpr double PatienceSeconds = 100, StepSeconds = 0.1;
    for (double waited = 0; !isMet(); waited += StepSeconds) {
      // Only the 0.1 s steps made here count towards the 100 s. Time that the condition itself
      // passes, such as the 10 s of each try in submit, comes on top.
      if (waited > PatienceSeconds) giveUp(codeLine, "Ann has waited in vain");
      pass(StepSeconds);
    }
  }
  // Whether a box was open has to be read before it is closed. The answer tells write whether the
  // player was shown a message.
  static bool closeBox() {
    const bool wasOpen = GenericDialog::openDialog() != nullptr;
    GenericDialog::closeOpenDialog();
    return wasOpen;
  }

  void play(int hole) {
    begin(hole);
    pass(1 + dice() % 8);
    finish(1000000 + ++_games);  // the server takes equal results for one that has come twice
    pass(1);
  }
  void buyJoker() {
    static_cast<StandInShop&>(*Platform::the().purchases).next = StandInShop::Outcome();
    bool isOver = false;
    InAppPurchase::buyProduct("joker", [&] { isOver = true; });
    passUntil([&] { return isOver; });
    closeBox();
  }
  // As long as the dialog stays she sends again. Whether she then reads that nobody has answered.
  bool write(const std::string& friendId) {
    const auto dialog = MessageFriendDialog::showDialog(MessageFriendDialog::FRIEND_MESSAGE_SAME,
                                                        {FriendsList::getFriendByRaveID(friendId)}, 0);
    pass(1);
    tap("line0");
    bool isTold = false;
    // The condition acts as well as asks: each try passes a second, closes an open box and, if the
    // dialog is still there, taps "send" again. isTold keeps only what the last try found, as a
    // box from an earlier try was followed by another sending.
    passUntil([&] {
      pass(1);
      isTold = closeBox();
      const bool isSent = !DialogBase::isActive<MessageFriendDialog>();
      if (!isSent) tap("send");
      return isSent;
    });
    // The dialog can be gone before the message is in the server's table. So this waits for
    // whichever comes first, the row or a box, and the assignment inside the condition keeps the
    // news of the box for the return value.
    passUntil([&] { return isTold || messagesTo(friendId) > 0 || (isTold = closeBox()); });
    return isTold;
  }
  // Adds up the scores of the three tournament holes once and sends that same total again until
  // the first hole has no stars left, which is taken as the sign that the entry went through. The
  // sum must be made before the loop, since the holes' results may be cleared by a successful try.
  void submit() {
    const auto hasTotal = [] { return PlayerItems::getHoleStars(FirstTournamentHole) > 0; };
    const auto event = TournamentEvent::getEventForCourse(FirstTournamentHole);
    int total = 0;
    for (int hole = FirstTournamentHole; hole < FirstTournamentHole + 3; ++hole)
      total += PlayerItems::getHoleScore(hole);
    best = std::max(best, total);
    passUntil([&] {
      TournamentEntry{event, event->getCurrentTournament(), total, 9}.submit();
      pass(10);
      closeBox();
      return !hasTotal();
    });
  }

  void tap(const std::string& name) {
    const Sight sight;
    session->tap(sight.aimAt(sight.named(name)));
    pass(0.5);
  }
  int messagesTo(const std::string& friendId) {
    return static_cast<int>(line.rows("SELECT 1 FROM friend_messages WHERE receiver = ?", {friendId}).size());
  }

  FaultyLine line;
  std::shared_ptr<WatchedHttp> http;
  // The same --gtest_random_seed starts the same sequence of dice, which helps to repeat a failed
  // evening.
  std::mt19937 dice{static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};
  bool isEvening = true;
  int best = 0;

 private:
  // The clock stands meanwhile: on a slow machine she would else wait longer for every answer.
  void letBytesTravel() {
    constexpr double PatienceMs = 120000;
    for (const SystemClock clock; http->isBusy();) {
      if (clock.runTimeMs() > PatienceMs) giveUp(__LINE__, "a request has no end");
      Platform::the().http->run();
      Platform::the().work->run();
      std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
  }
  // Reports at the given line and then throws, because a recorded failure alone would leave the
  // waiting loops running.
  [[noreturn]] void giveUp(int codeLine, const std::string& problem) {
    ADD_FAILURE_AT(__FILE__, codeLine) << problem << ". " << session->lastLogLines();
    throw std::runtime_error(problem);
  }

  // With zero as the end of the minute, the first step of pass draws a gap at once.
  double _minuteEndsMs = 0, _goneFromMs = 0;
  int _games = 0;
};

TEST_F(EveningTest, TheServerHasAllThatSheDidOnce) {
  constexpr int Joker = 1009;
  std::map<int, int> counted;  // by hole
  // Both handlers are registered before beginEvening, so they are in place when the player first
  // reaches the server. Holes 1 to 18 are recorded as played, so the rounds below can begin with
  // hole 19.
  line.server->onNewPlayer.push_back([](standin::Player& player) {
    player.addLives(100);
    for (int hole = 1; hole <= 18; ++hole) player.recordResult(hole, 900, 2);
  });
  line.server->onHolePlayed.push_back(
      [&](standin::Call&, const messages::GameEnd& end, double) { ++counted[end.hole_id()]; });
  standin::scheduleTournaments(*line.server);
  beginEvening();
  LocalStorage::GameData()["pushNotificationsRegistered"] = true;
  passUntil([] { return TournamentEvent::getEventForCourse(FirstTournamentHole)->course() != nullptr; });

  std::map<int, int> played;
  std::set<std::string> unsure;  // friends to whom a message may not have come
  int hole = 18;
  for (int round = 0; round < 6; ++round) {
    SCOPED_TRACE(round);
    const int tournamentHole = FirstTournamentHole + round % 3;
    // The list is built once per round, so hole goes up by one each time: 19 to 24 over the six
    // rounds. The tournament holes run 1000001, 1000002, 1000003 and then the same again.
    for (const int next : {++hole, tournamentHole}) {
      play(next);
      ++played[next];
    }
    buyJoker();
    if (write(Friends[round])) unsure.insert(Friends[round]);
    // Rounds 2 and 5 submit, when the three tournament holes have just been played.
    if (round % 3 == 2) submit();
  }
  isEvening = false;
  // The line now stays up, and a minute is left for results still waiting to be delivered.
  pass(60);

  EXPECT_TRUE(stored().empty());
  // Comparing counts by hole shows a lost result as a missing or smaller number and a doubled one
  // as a larger number. A tournament hole is expected twice.
  EXPECT_EQ(counted, played);
  for (const char* one : Friends) {
    EXPECT_LE(messagesTo(one), 1) << one;
    // A friend whose message was sent without any box must have exactly one. If a box was seen,
    // none is also right, but two never are.
    EXPECT_GE(messagesTo(one), unsure.contains(one) ? 0 : 1) << one;
  }
  const auto paid = line.rows("SELECT 1 FROM orders");
  // Without this the next check would also pass with no order and no joker at all.
  EXPECT_GT(paid.size(), 0u);
  EXPECT_EQ(PlayerItems::getInventoryItemPurchasedCount(Joker), static_cast<int>(paid.size()));
  const auto scores = line.rows("SELECT score FROM tournament_scores WHERE user = 'rave-ann'");
  ASSERT_EQ(scores.size(), 1u);
  EXPECT_EQ(scores[0][0].integer(), best);
}

}  // namespace
