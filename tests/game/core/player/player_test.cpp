/*
 * Checks what the game keeps about its player: lives, coins, items, prizes, unlocked courses and
 * the results of holes. PlayerItems and PremiumItems are static, so a test sets the state up,
 * makes the calls and reads the outcome through getters, or through the events, log and sent
 * messages that the fixture gathers. Server data comes in through updateFromPlayerInfo and has to
 * be squared with what happened in the hole being played. clearEscrow settles the changes of that
 * hole at its end. Time comes from the fixture's clock and moves only when a test advances it.
 */
#include <gmock/gmock.h>

#include "game/StateTest.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/GameSettings.h"

using testing::ElementsAre;

namespace {

constexpr double MinuteMs = 60000;

class PlayerItemsTest : public StateTest {
 protected:
  // A negative number sets a life that is overdue by so many minutes.
  void setTimer(double minutesFromNow) {
    PlayerItems::setTimeNextLife(clock->wallClockMs() + minutesFromNow * MinuteMs);
  }
  // Minutes until the next life; -1: no timer.
  double timer() const {
    // A timer one minute overdue would read -1 as well, so the tests read it only after the lives
    // have been brought up to date.
    const auto next = PlayerItems::getTimeNextLife();
    return next ? (*next - clock->wallClockMs()) / MinuteMs : -1;
  }
  void startHole() { hole = GameLinks::Hole{.id = 30}; }
};

// The player has five lives in each of these, and an item that isn't listed is simply absent from
// the message.
messages::PlayerInfo playerInfo(double coins, std::vector<std::pair<int, int>> items = {}) {
  messages::PlayerInfo info;
  info.set_coins(coins);
  info.set_lives(5);
  for (const auto& [id, quantity] : items) {
    auto* item = info.add_inventory();
    item->set_item_id(id);
    item->set_quantity(quantity);
  }
  return info;
}

}  // namespace

TEST_F(PlayerItemsTest, LivesComeBackByTheWallClock) {
  // A life takes 30 minutes. Ten minutes overdue gives one life and leaves 20 minutes. At 70
  // overdue three are due, but 3 lives stop at 5 and the timer goes. A life due at this very
  // moment hasn't come yet. Seven lives are over the limit and stay. A wait of 43230 minutes, 30
  // days and a half hour, is cut to 30.
  const struct {
    bool extraLife;
    int lives;
    double timer;
    int expectedLives;
    double expectedTimer;
  } cases[] = {
      {false, 3, -10, 4, 20}, {false, 3, -70, 5, -1},  {true, 2, -95, 6, -1},    {true, 2, 0, 2, 0},
      {false, 7, -10, 7, -1}, {false, 0, -1e7, 5, -1}, {false, 3, 43230, 3, 30},  // the clock was set back
  };
  for (const auto& test : cases) {
    // The first unlock bit raises the limit from five lives to six: at 95 minutes overdue four are
    // due, and 2 + 4 = 6.
    PlayerItems::setUnlockBits(test.extraLife ? 1 : 0);
    PlayerItems::setLives(test.lives);
    setTimer(test.timer);
    PlayerItems::updateLives();
    EXPECT_EQ(PlayerItems::getLives(), test.expectedLives) << test.lives << " lives, timer " << test.timer;
    EXPECT_EQ(timer(), test.expectedTimer) << test.lives << " lives, timer " << test.timer;
  }
}

TEST_F(PlayerItemsTest, AWaitThatWasCutShortGoesOnAfterARestart) {
  PlayerItems::setLives(2);
  setTimer(43230);  // the clock was set back
  PlayerItems::save();
  PlayerItems::init();
  clock->advance(31 * MinuteMs);
  // The first init must save the wait it cut to 30 minutes. Otherwise this one would read the long
  // wait again and cut it anew, and the life would be put off at each start.
  PlayerItems::init();
  EXPECT_EQ(PlayerItems::getLives(), 3);
}

TEST_F(PlayerItemsTest, SillySettingsLockNobodyOut) {
  // A limit that isn't a number must not stop lives from coming back: at zero lives a timer still
  // has to run.
  GameSettings::applyVars(parse(R"({"MaxLivesGenerated": "five"})"));
  PlayerItems::setLives(0);
  PlayerItems::updateLives();
  EXPECT_TRUE(PlayerItems::getTimeNextLife());

  // An enormous limit, no time between lives and ten million overdue minutes must still end in a
  // bounded number.
  GameSettings::applyVars(parse(R"({"MaxLivesGenerated": 2000000000, "TimeToRegenerateLife": 0})"));
  setTimer(-1e7);
  PlayerItems::updateLives();
  EXPECT_EQ(PlayerItems::getLives(), 999);
}

TEST_F(PlayerItemsTest, SpendingAndWinningLives) {
  PlayerItems::removeLives(1);
  EXPECT_EQ(PlayerItems::getLives(), 4);
  EXPECT_EQ(timer(), 30);
  PlayerItems::addLifeOnHoleCompletion();
  EXPECT_EQ(PlayerItems::getLives(), 5);
  // Winning the life back leaves the running timer as it is.
  EXPECT_EQ(timer(), 30);

  PlayerItems::setLives(4);
  setTimer(-1);
  // The overdue life comes first and makes five, so the win adds nothing; otherwise there would be
  // six.
  PlayerItems::addLifeOnHoleCompletion();  // the one that came back by itself filled the player up
  EXPECT_EQ(PlayerItems::getLives(), 5);

  PlayerItems::setLives(4);
  setTimer(-1);
  // A life held back isn't shown for the moment but still counts towards the limit, so the win
  // can't take its place.
  PlayerItems::holdBackLives(1);  // it takes its room all the same
  PlayerItems::addLifeOnHoleCompletion();
  PlayerItems::holdBackLives(0);
  EXPECT_EQ(PlayerItems::getLives(), 5);

  // No life is due now, so the win does go over the limit and makes six.
  PlayerItems::addLifeOnHoleCompletion();
  EXPECT_EQ(PlayerItems::getLives(), 6);
  PlayerItems::removeLives(1);
  // Going from six to five leaves the player full, so no timer starts.
  EXPECT_EQ(timer(), -1);
  PlayerItems::removeLives(9);
  EXPECT_EQ(PlayerItems::getLives(), 0);
  // Added lives aren't held to the limit of five, and a full player needs no timer.
  PlayerItems::addLives(9);
  EXPECT_EQ(PlayerItems::getLives(), 9);
  EXPECT_EQ(timer(), -1);
}

TEST_F(PlayerItemsTest, CoinsOfAHoleStayApartUntilItsEnd) {
  PlayerItems::setBucks(500);
  PlayerItems::removeBucks(120);
  PlayerItems::removeBucks(80);
  EXPECT_EQ(PlayerItems::getBucks(), 300);
  // The server doesn't know of the 200 spent in this hole, so they come off its number: 650 - 200
  // = 450.
  PlayerItems::updateFromPlayerInfo(playerInfo(650));
  EXPECT_EQ(PlayerItems::getBucks(), 450);
  PlayerItems::load();  // as saved: what the server confirmed
  PlayerItems::addBucks(200);
  EXPECT_EQ(PlayerItems::getBucks(), 650);
  PlayerItems::removeBucks(200);
  // The 200 added and the 200 removed cancel out, so settling the hole changes nothing.
  PlayerItems::clearEscrow();
  EXPECT_EQ(PlayerItems::getBucks(), 450);

  // Spending more than there is ends at zero, not below.
  PlayerItems::removeBucks(1000);
  PlayerItems::clearEscrow();
  EXPECT_EQ(PlayerItems::getBucks(), 0);
  PlayerItems::updateFromPlayerInfo(playerInfo(1e12));
  // The largest signed 32-bit number; a greater amount from the server is cut to it.
  EXPECT_EQ(PlayerItems::getBucks(), 2147483647);
}

TEST_F(PlayerItemsTest, FreeUnitsAreUsedFirstAndLostAtTheEnd) {
  startHole();
  PlayerItems::updateFromPlayerInfo(playerInfo(0, {{1009, 2}}));
  PlayerItems::addFreeItemToInventory(1009);
  EXPECT_TRUE(PlayerItems::useItem(1009));
  // The free unit went first, so this one takes a bought unit: of 2 + 1 one is left, and the list
  // of used bought units has one entry.
  EXPECT_TRUE(PlayerItems::useItem(1009));
  EXPECT_EQ(PlayerItems::getInventoryItemCount(1009), 1);
  EXPECT_THAT(PlayerItems::getUsedPurchasedList(), ElementsAre(1009));
  // The server's five still include the unit used in this hole, so four are left.
  PlayerItems::updateFromPlayerInfo(playerInfo(0, {{1009, 5}}));
  EXPECT_EQ(PlayerItems::getInventoryItemCount(1009), 4);
  PlayerItems::addFreeItemToInventory(1006, 2);

  events.clear();
  // The unused free units go and are reported; the bought ones stay.
  PlayerItems::clearEscrow();
  EXPECT_EQ(PlayerItems::getInventoryItemCount(1009), 4);
  EXPECT_EQ(PlayerItems::getInventoryItemCount(1006), 0);
  EXPECT_THAT(events, ElementsAre("lost 2 antihazard"));
}

TEST_F(PlayerItemsTest, UnitsBoughtInAHoleSurviveTheServersCounts) {
  startHole();
  PlayerItems::addItemToInventory(1005);
  PlayerItems::updateFromPlayerInfo(playerInfo(0, {{1005, 2}}));
  // The unit added in this hole lies on top of the server's two.
  EXPECT_EQ(PlayerItems::getInventoryItemCount(1005), 3);
  PlayerItems::clearEscrow();
  EXPECT_EQ(PlayerItems::getInventoryItemCount(1005), 3);
  // Outside a hole the server's list is final, and an item missing from it counts as zero.
  hole.reset();
  PlayerItems::updateFromPlayerInfo(playerInfo(0));
  EXPECT_EQ(PlayerItems::getInventoryItemCount(1005), 0);
}

TEST_F(PlayerItemsTest, UsingWhatIsNotThere) {
  EXPECT_FALSE(PlayerItems::useItem(1002));
  EXPECT_THAT(log, ElementsAre("tried to use item that player doesn't have 1002"));
  PlayerItems::addItemToInventory(1013);
  PlayerItems::addItemToInventory(77);  // in no catalogue
  EXPECT_TRUE(PlayerItems::useItem(1013));
  // Using this item doesn't use it up, unlike the unknown one below.
  EXPECT_EQ(PlayerItems::getInventoryItemCount(1013), 1);
  EXPECT_TRUE(PlayerItems::useItem(77));
  EXPECT_EQ(PlayerItems::getInventoryItemCount(77), 0);
}

TEST_F(PlayerItemsTest, TellsWhatTheServerChanged) {
  PlayerItems::updateFromPlayerInfo(playerInfo(100, {{1004, 3}}));
  EXPECT_THAT(events,
              ElementsAre("BucksUpdated", "LivesUpdated", R"(ItemsUpdated {"ID":1004,"Quantity":3})"));
}

TEST_F(PlayerItemsTest, ClaimedPrizes) {
  // Two prizes share the id 7 and two the reason, so a claim must remove by both.
  std::vector<messages::ClaimPrize> prizes(3);
  prizes[0].set_reason(messages::ClaimPrize::TOURNAMENT);
  prizes[0].set_id(7);
  prizes[1].set_reason(messages::ClaimPrize::RATE_GAME);
  prizes[1].set_id(7);
  prizes[2].set_reason(messages::ClaimPrize::RATE_GAME);
  prizes[2].set_id(8);
  PlayerItems::setUnclaimedPrizes(prizes);

  line->connected = true;
  PlayerItems::claimRatePrize();
  // A claim without a reply keeps all three prizes, so that it can be made again.
  line->answer(0, nullptr);
  EXPECT_EQ(PlayerItems::getUnclaimedPrizes().size(), 3u);

  messages::ClaimPrizeReply reply;
  auto* joker = reply.add_prize();
  joker->set_type(messages::Prize::ITEM);
  joker->set_item_id(1009);
  joker->set_quantity(2);
  auto* coins = reply.add_prize();
  coins->set_type(messages::Prize::COINS);
  coins->set_quantity(500);
  // A prize of an unknown kind is passed over: it adds no item and raises no event.
  reply.add_prize()->set_quantity(3);  // of a kind that only newer games know
  PlayerItems::claimRatePrize();
  line->answer(1, &reply);

  EXPECT_EQ(PlayerItems::getInventoryItemCount(1009), 2);
  EXPECT_EQ(PlayerItems::getInventoryItemCount(0), 0);
  // After the claim the game asks the server for the player's state.
  EXPECT_EQ(line->sent.back()->GetTypeName(), messages::GetPlayerInfo().GetTypeName());
  EXPECT_TRUE(PlayerItems::hasUnclaimedTournamentPrize());
  EXPECT_EQ(PlayerItems::getUnclaimedPrizes().size(), 2u);
  EXPECT_THAT(events,
              ElementsAre(R"(ItemsUpdated {"ID":1009,"Quantity":2})",
                          R"(ItemsUpdated {"ID":0,"Quantity":500})", R"(RewardClaimed {"ID":7,"Reason":1})"));
}

TEST_F(PlayerItemsTest, OffersAndUnlocks) {
  EXPECT_TRUE(PlayerItems::getPowerupStoreOffers().empty());
  EXPECT_EQ(PlayerItems::getBundleOfferSku(), "");
  messages::SegmentReply segments;
  segments.set_bundle(messages::SegmentReply::BUNDLE_1);
  segments.set_store(messages::SegmentReply::STORE_3);
  PlayerItems::setSegmentData(segments);
  EXPECT_THAT(PlayerItems::getPowerupStoreOffers(), ElementsAre("", "_c", "_d"));
  EXPECT_EQ(PlayerItems::getBundleOfferSku(), "newplayer2");

  PlayerItems::unlockCourse(3);
  // Twenty are added, but fifteen is the most a player can have.
  for (int i = 0; i < 20; ++i) PlayerItems::addPermanentMulligan();
  EXPECT_EQ(PlayerItems::getNumPermanentMulligans(), 15);
  EXPECT_EQ(PlayerItems::getLastCourseUnlocked(), 3);
  // Unlocking the course is enough to move the player on; no hole has been played.
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 37);
}

TEST_F(PlayerItemsTest, ProgressFollowsTheStars) {
  const auto win = [](int from, int to) {
    for (int id = from; id <= to; ++id) PlayerItems::updateHole(id, 100, 1);
  };
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 1);
  EXPECT_EQ(PlayerItems::getLowestIncompleteHole(), 1);
  win(1, 20);
  // Hole 21 is left out, so the current hole follows the highest win while the lowest incomplete
  // one is the gap.
  win(22, 22);
  // A hole with such a high number doesn't count towards progress or stars: the total is 20 + 1.
  PlayerItems::updateHole(1000001, 5000, 3);
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 23);
  EXPECT_EQ(PlayerItems::getLowestIncompleteHole(), 21);
  EXPECT_EQ(PlayerItems::getHighestHoleCompleted(), 22);
  EXPECT_EQ(PlayerItems::getTotalStars(), 21);
  win(21, 90);
  // Hole 90 is the last, so the player stays on it after winning it.
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 90);
  PlayerItems::setHolesPlayed({});
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 1);
}

TEST_F(PlayerItemsTest, StarsBarTheWayForwardOnly) {
  // Both holes share one settings object, so the 30 stars set through hole 35 apply to hole 45 as
  // well.
  GameSettings::Holes[35] = GameSettings::Holes[45] = std::make_shared<HoleSettings>(0);
  GameSettings::Holes[35]->unlockStars = 30;
  links->hasCourses = true;
  // These wins give 25 stars, short of the 30. Hole 35 is among them and stays open all the same,
  // while hole 45 lies ahead and is barred until its course is unlocked.
  for (int id = 15; id < 40; ++id) PlayerItems::updateHole(id, 100, 1);
  EXPECT_FALSE(PlayerItems::isHoleLocked(35));
  EXPECT_TRUE(PlayerItems::isHoleLocked(45));
  EXPECT_TRUE(PlayerItems::isHoleLocked(400));
  PlayerItems::unlockCourse(3);
  EXPECT_FALSE(PlayerItems::isHoleLocked(45));
}

TEST_F(PlayerItemsTest, TheBestResultOfAHoleStays) {
  // Score and stars are kept separately, each at its best, but a result without stars can't outdo
  // one with stars. So 1200 with none gives way to 800 with two, and 1500 with none doesn't
  // replace 1000 with one. Between two results without stars the higher score stays.
  const struct {
    int oldScore, oldStars, score, stars, bestScore, bestStars;
  } cases[] = {
      {1000, 1, 800, 2, 1000, 2}, {1200, 0, 800, 2, 800, 2},   {1000, 1, 1500, 0, 1000, 1},
      {100, 0, 300, 0, 300, 0},   {1000, 3, 1100, 1, 1100, 3},
  };
  for (const auto& test : cases) {
    // Otherwise the best result of the case before would still count.
    PlayerItems::clearHole(5);
    PlayerItems::updateHole(5, test.oldScore, test.oldStars);
    PlayerItems::updateHole(5, test.score, test.stars);
    EXPECT_EQ(PlayerItems::getHoleScore(5), test.bestScore) << test.score << " over " << test.oldScore;
    EXPECT_EQ(PlayerItems::getHoleStars(5), test.bestStars) << test.score << " over " << test.oldScore;
  }
}

TEST_F(PlayerItemsTest, ItemsUnlockAtTheirOwnHole) {
  for (int id = 1; id < 8; ++id) PlayerItems::updateHole(id, 100, 1);
  EXPECT_FALSE(PremiumItems::isLockedFromHole(1002, 8));
  // Until its own hole is won the item is locked in earlier holes, even when they are played
  // again. Once hole 8 is won, it is open there too.
  EXPECT_TRUE(PremiumItems::isLockedFromHole(1002, 5));
  EXPECT_TRUE(PremiumItems::shouldShowItemTutorial(1002, 8));
  EXPECT_FALSE(PremiumItems::shouldShowItemTutorial(1002, 8, true));
  PlayerItems::updateHole(8, 100, 1);
  EXPECT_FALSE(PremiumItems::isLockedFromHole(1002, 5));

  PlayerItems::setHolesPlayed({});
  for (int id = 1; id < 6; ++id) PlayerItems::updateHole(id, 100, 1);
  EXPECT_EQ(PremiumItems::getNextPowerupToUnlock(), nullptr);
  // Without a hole being played there is no next power-up; in hole 6 it is the mulligan.
  hole = GameLinks::Hole{.id = 6};
  EXPECT_EQ(PremiumItems::getPowerupUnlockAtHole(6)->name(), "shuffle");
  EXPECT_TRUE(PremiumItems::isNextToUnlock(PremiumItems::ITEMID_MULLIGAN));
}

TEST_F(PlayerItemsTest, ServerRowsReplaceBuiltInItems) {
  messages::PremiumItem row;
  row.set_item_id(77);
  for (const int price : {100, 200, 300}) row.add_price(price);
  PremiumItems::setPremiumItems({row});
  // The index counts from zero and is held to the list: -1 gives the first price and 3 the last.
  EXPECT_EQ(PremiumItems::getPrice(77, -1), 100);
  EXPECT_EQ(PremiumItems::getPrice(77, 1), 200);
  EXPECT_EQ(PremiumItems::getPrice(77, 3), 300);
  EXPECT_EQ(PremiumItems::getPriceCurrency(77), 1);
  EXPECT_EQ(PremiumItems::getPrice(78), 0);
  EXPECT_TRUE(PremiumItems::isLocked(78));
}
