/*
 * Plays the daily hole against a test server: when it opens, what its calendar and leaderboard
 * show, how prizes are claimed and what closing leaves behind. `SetUp` unlocks the hole before
 * going online, and tests then change the player's data or the server's answers before they open a
 * screen. `openScreen` and `closeScreen` let enough time pass for a screen to come and go. The
 * leaderboard is found on the stage by its name, or built directly from a list of friends.
 */
#include "game/hole/courses/Daily.h"

#include "drive/Sight.h"
#include "framework/TimeMan.h"
#include "game/OnlineTest.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/shell/OpenStack.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/ui/DialogBase.h"
#include "game/screens/achievements/AchievementsDialog.h"
#include "game/screens/daily/DailyRewardContainer.h"
#include "game/screens/daily/DailyRewardTile.h"
#include "game/screens/daily/DailyScreen.h"
#include "game/screens/daily/RewardScreen.h"
#include "game/screens/friends/PlayerProfileDialog.h"
#include "game/screens/panels/HoleLeaderboard.h"
#include "game/screens/panels/LeaderboardEntry.h"
#include "renderer/GpuResident.h"
#include "standin/features/achievements.h"

namespace {

using testing::ElementsAreArray;

messages::Prize prizeOf(messages::Prize::PrizeType type, int quantity, int itemId = 0) {
  messages::Prize prize;
  prize.set_type(type);
  prize.set_quantity(quantity);
  prize.set_item_id(itemId);
  return prize;
}

class DailyTest : public OnlineTest {
 protected:
  void SetUp() override {
    start();
    LoadingScreen::clear();
    // A result for the hole just before the unlocking one is enough to open the daily hole.
    PlayerItems::updateHole(GameSettings::DailyUnlockHole - 1, 1, 1);
    goOnline();
  }

  // Friends "f0", "f1" ..., without results.
  static FriendsList::Friends befriend(int count) {
    RaveUsers users;
    for (int i = 0; i < count; ++i) {
      users.emplace_back().raveId = "f" + std::to_string(i);
      users.back().displayName = "Friend " + std::to_string(i);
    }
    FriendsList::initFriends(users);
    FriendsList::Friends friends;
    // Looks the friends up again, so that tests hold the entries of the list itself, in the order
    // of their numbers.
    for (const RaveUser& user : users) friends.push_back(FriendsList::getFriendByRaveID(user.raveId));
    return friends;
  }

  static std::vector<int> places(const HoleLeaderboard& board) {
    std::vector<int> all;
    // Ranks count from 0, places from 1.
    for (const auto& entry : board.entries()) all.push_back(entry->rank() + 1);
    return all;
  }

  static const HoleLeaderboard* shownLeaderboard() {
    const auto boards = Sight().named("HoleLeaderboard");
    // The cast relies on the name belonging to this class alone. The pointer owns nothing and is
    // good only while the board exists.
    return boards.empty() ? nullptr : static_cast<const HoleLeaderboard*>(boards.front().get());
  }

  void openScreen() {
    Daily::play();
    seconds(1.5);
  }

  void closeScreen() {
    OpenStack::closeAll();
    seconds(1);
  }
};

TEST_F(DailyTest, OpensFromItsHoleOnAndOnlyWithAHoleAndPrizes) {
  EXPECT_TRUE(Daily::canPlay());
  ++GameSettings::DailyUnlockHole;
  EXPECT_FALSE(Daily::canPlay());
  // The setting is shared by the tests, so it has to be put back.
  --GameSettings::DailyUnlockHole;

  const ValueList firstLayouts = MapCourses::getHoleByID(5)->layout();
  for (const char* useless : {"", "[1]", R"({"layouts": [59]})", R"({"id": 5, "layouts": [59]})"}) {
    Daily::setDaily(useless);
    EXPECT_FALSE(Daily::canPlay()) << useless;
  }
  // The last of the texts names hole 5; a daily hole that is refused must not have changed that
  // hole's layout.
  EXPECT_EQ(MapCourses::getHoleByID(5)->layout(), firstLayouts);

  // Has to be in place before going online, as it changes the player data that arrives then.
  // Without prizes the hole can still be played, but its screen does not open.
  standIn().server.onPlayerInfo.push_back(
      [](auto&, messages::PlayerInfo& info) { info.clear_daily_rewards(); });
  goOnline();
  ASSERT_TRUE(Daily::canPlay());
  openScreen();
  EXPECT_FALSE(DailyScreen::instance());
}

TEST_F(DailyTest, TheCalendarCountsItsDaysFromTheFootOfTheLadder) {
  // In the first case two days are claimed of the current ladder, so a tally of 5 makes today day
  // 6 and the first tile day 4, with 4 and 5 ticked. In the second, today's prize is already in
  // the tally: the days stay the same and 6 is ticked as well. In the last the index lies beyond
  // the prizes, so no tile is today and days 45 to 50 are all ticked.
  const struct {
    int prizes, tally, index;
    bool isAvailable;
    int tiles, firstDay, today, ticked;  // days as they are shown; 0: none
  } cases[] = {{3, 5, 2, true, 6, 4, 6, 2},
               {3, 6, 2, false, 6, 4, 6, 3},
               {8, 0, 0, true, 9, 1, 1, 0},
               {3, 50, 40, true, 6, 45, 0, 6}};
  for (const auto& each : cases) {
    PlayerItems::DailyReward.assign(static_cast<std::size_t>(each.prizes),
                                    prizeOf(messages::Prize::ITEM, -3, 77));
    PlayerItems::DailyRewardConsecutiveTally = each.tally;
    PlayerItems::DailyRewardIndex = each.index;
    Daily::setRewardAvailable(each.isAvailable);
    openScreen();
    const DailyRewardContainer& calendar = DailyScreen::instance()->calendar();
    EXPECT_EQ(std::ssize(calendar.tiles()), each.tiles);
    EXPECT_EQ(calendar.tiles().front()->day() + 1, each.firstDay);
    // `today` may be null, which counts as 0 here.
    EXPECT_EQ(calendar.today() ? calendar.today()->day() + 1 : 0, each.today);
    EXPECT_EQ(std::ranges::count_if(calendar.tiles(), &DailyRewardTile::isTicked), each.ticked);
    closeScreen();
  }
}

TEST_F(DailyTest, ThePlayerIsPutAmongTheHighScores) {
  // A score of 600 goes between 900 and 500, and 0 is not listed. When five others are listed, the
  // player follows them if the server gives his rank: 57 counts from 0 and is shown as 58. Without
  // a rank he is left out.
  const struct {
    std::vector<int> listed;
    int own;
    std::optional<int> rank;
    std::vector<int> scores, places;
  } cases[] = {{{900, 500, 300}, 600, {}, {900, 600, 500, 300}, {1, 2, 3, 4}},
               {{900, 500, 300}, 100, {}, {900, 500, 300, 100}, {1, 2, 3, 4}},
               {{900, 500, 300}, 0, {}, {900, 500, 300}, {1, 2, 3}},
               {{9, 8, 7, 6, 5}, 5, 57, {9, 8, 7, 6, 5, 5}, {1, 2, 3, 4, 5, 58}},
               {{9, 8, 7, 6, 5}, 5, {}, {9, 8, 7, 6, 5}, {1, 2, 3, 4, 5}}};
  const auto friends = befriend(5);
  // Shared with the handler, which copies it for each request, so a case changes the answer by
  // refilling it.
  const auto answer = std::make_shared<messages::GetHighScoresReply>();
  standIn().server.on<messages::GetHighScores, messages::GetHighScoresReply>(
      [answer](auto&, auto&, auto& reply) { reply = *answer; });
  const int hole = Daily::dailyHole()->id;
  for (const auto& each : cases) {
    answer->Clear();
    answer->set_hole_id(hole);
    for (std::size_t i = 0; i < each.listed.size(); ++i) {
      answer->add_scores(each.listed[i]);
      *answer->add_users() = friends[i]->Userid;
    }
    // A score without a user to go with it must not become an entry.
    answer->add_scores(1);  // of nobody
    if (each.rank) answer->set_player_rank(*each.rank);
    // Takes away the result of the case before, so that its 600 cannot stand in for a 100.
    PlayerItems::clearHole(hole);
    PlayerItems::updateHole(hole, each.own, 1);
    openScreen();
    ASSERT_TRUE(shownLeaderboard());
    std::vector<int> scores;
    for (const auto& entry : shownLeaderboard()->entries())
      scores.push_back(entry->player().getHoleScore(hole));
    EXPECT_THAT(scores, ElementsAreArray(each.scores));
    EXPECT_THAT(places(*shownLeaderboard()), ElementsAreArray(each.places));
    closeScreen();
  }
}

TEST_F(DailyTest, ScoresForAScreenThatHasGoneShowNothingAndNothingStaysBehind) {
  openScreen();
  closeScreen();
  // Counted after a first visit, so that what is set up once and stays does not look like a
  // leftover.
  const int calls = TimeMan::pendingCallCount(), listeners = TimeMan::frameListenerCount();
  // Longer than the 1.5 s of `openScreen` but within the second that `closeScreen` adds, so the
  // scores arrive when the screen is already closing or gone.
  standIn().delayMs = 1600;
  openScreen();
  const std::weak_ptr<DailyScreen> screen = DailyScreen::instance();
  closeScreen();
  EXPECT_FALSE(shownLeaderboard());
  EXPECT_TRUE(screen.expired());
  EXPECT_EQ(TimeMan::pendingCallCount(), calls);
  EXPECT_EQ(TimeMan::frameListenerCount(), listeners);
}

TEST_F(DailyTest, ItsScreensAndTheAchievementsLeaveNothingBehindWheneverTheyClose) {
  standin::raiseAchievementCount(standIn().server, *account(), AchievementObjective::JOKER, 10);
  const auto friends = befriend(6);
  // Closes the screens after a given stay, which may fall in the middle of their entry, and
  // returns what is still held: GPU resources, pending calls and frame listeners. The pause at the
  // end lets closing animations run out before the count.
  const auto visit = [&](double stay) {
    Daily::play();
    make<RewardScreen>("Prize", prizeOf(messages::Prize::ITEM, 2, 1009))->show();
    seconds(stay);
    OpenStack::closeAll();
    make<AchievementsDialog>()->show();
    const auto board = make<HoleLeaderboard>(MapCourses::getHoleByID(5), friends);
    board->show();
    seconds(stay);
    board->close();
    closeScreen();
    seconds(1);
    return std::tuple(GpuResident::allResidents().size(), TimeMan::pendingCallCount(),
                      TimeMan::frameListenerCount());
  };
  visit(1.5);  // the map is built
  const auto after = visit(1.5);
  // The second long visit is the measure; short stays must come back to the same numbers.
  for (const double stay : {0.02, 0.45, 0.7, 1.5}) EXPECT_EQ(visit(stay), after) << stay;
}

TEST_F(DailyTest, LivesHeldBackComeBackExactly) {
  PlayerItems::setLives(1);
  PlayerItems::holdBackLives(3);
  // One life less three is shown as 0, but the debt of two is kept: the three that come back make
  // 1. Had it been cut off at 0, the player would end up with 3.
  EXPECT_EQ(PlayerItems::getLives(), 0);
  Daily::claimReward(prizeOf(messages::Prize::LIVES, 3));
  EXPECT_EQ(PlayerItems::getLives(), 1);
}

TEST_F(DailyTest, APrizeIsClaimedOnceHoweverItsDialogCloses) {
  const auto claims = std::make_shared<int>(0);
  const auto open = [claims] {
    make<RewardScreen>("Prize", prizeOf(messages::Prize::LIVES, 7), [claims] { ++*claims; })->show();
  };
  open();
  // The second screen closes the first, and that claims the first prize.
  open();
  EXPECT_EQ(*claims, 1);
  seconds(1);
  const auto second = RewardScreen::instance();
  ASSERT_TRUE(second);
  DialogBase::closeAll();
  // Holding `second` keeps it alive, so it can be closed again; this must not claim a third time.
  second->close();
  EXPECT_EQ(*claims, 2);
  EXPECT_FALSE(RewardScreen::instance());
}

// The scoreboard.

TEST_F(DailyTest, TheScoreboardScrollsToThePlayer) {
  // Twelve players give only eleven entries, yet the last one still shows place 12, so somebody
  // before it has been left out. With few players, or the player in front, the row stays at 0.
  const struct {
    int ahead, behind;
    std::size_t entries;
    double x;
  } cases[] = {{11, 0, 11, -2210}, {10, 0, 11, -2160}, {4, 0, 5, -480},
               {3, 4, 8, -560},    {0, 6, 7, 0},       {2, 0, 3, 0}};
  const auto friends = befriend(11);
  PlayerItems::updateHole(5, 100, 1);
  for (const auto& each : cases) {
    FriendsList::Friends players(friends.begin(), friends.begin() + each.ahead + each.behind);
    // Puts the player behind the first `ahead` friends; the board takes the order of the list.
    players.insert(players.begin() + each.ahead, FriendsList::getSelfData());
    const auto board = make<HoleLeaderboard>(MapCourses::getHoleByID(5), players);
    board->show();
    seconds(0.8);
    EXPECT_EQ(board->entries().size(), each.entries);
    EXPECT_EQ(places(*board).back(), each.ahead + each.behind + 1);
    EXPECT_EQ(board->friendContainerX(), each.x);
    board->cleanup();
  }
}

TEST_F(DailyTest, ATapOnAFriendOpensHisProfileAndADragDoesNot) {
  make<HoleLeaderboard>(MapCourses::getHoleByID(5), befriend(6))->show();
  seconds(0.5);
  // Starts on a card and ends 20 units further on, which counts as a drag and not as a tap.
  session->drag({500, 700}, {480, 700}, 0.2, 0.2);
  session->tap({985, 700});  // the frame, under which the fourth card lies
  EXPECT_FALSE(DialogBase::isActive<PlayerProfileDialog>());
  session->tap({500, 700});
  EXPECT_TRUE(DialogBase::isActive<PlayerProfileDialog>());
}

TEST(LeaderboardEntryTest, ShortensAllNamesButTheFirst) {
  // Two spaces in a row must not yield an empty name, and the Ö, which takes two bytes in UTF-8,
  // has to stay whole when the name is cut to its first letter.
  EXPECT_EQ(LeaderboardEntry::shortName("Ann  Marie Ölmann"), "Ann M. Ö.");
  EXPECT_EQ(LeaderboardEntry::shortName(" "), "?");
}

}  // namespace
