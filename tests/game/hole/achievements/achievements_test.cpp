// Counting, toasts and the list, with records that the tests make up; and what the stand-in counts.

#include "game/hole/achievements/Achievements.h"

#include "framework/TimeMan.h"
#include "game/OnlineTest.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/hole/achievements/AchievementNotification.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "game/hole/tutorial/TutorialDialog.h"
#include "game/services/friends/FriendData.h"
#include "messages/ScoreChecksum.h"
#include "standin/features/achievements.h"

namespace {

using Objective = AchievementObjective;
using testing::ElementsAre;

// Puts a player online in a test's own world, with helpers that add made-up records, collect the
// toasts that appear and look up an achievement by its id.
class AchievementsTest : public OnlineTest {
 protected:
  void SetUp() override {
    start();
    PlayersOwn::renewAll();
    // Tiers already shown are remembered here, and a leftover would silence a toast that a test
    // waits for.
    LocalStorage::Data().erase("AchievementSeen");
    // Toasts come only once the player has reached this hole; set to the current one, they are
    // just switched on.
    GameSettings::AchievementsUnlockHole = PlayerItems::getCurrentHoleID();
  }

  // With the targets 10, 50 and 100, unless `other` says otherwise.
  static Achievements::Entry add(int id, Objective objective, int progress,
                                 const Json& other = Json::object()) {
    Json fields = {{"id", id},
                   {"objective", static_cast<int>(objective)},
                   {"progress", progress},
                   {"time_completed", 0},
                   {"tier_targets", {10, 50, 100}}};
    // Fields in `other` replace the defaults above, so a test names only what differs.
    fields.update(other);
    messages::Achievement record;
    standin::fill(record, fields);
    const auto achievement = std::make_shared<PlayerAchievement>(record);
    Achievements::addAchievement(achievement);
    return achievement;
  }

  // "id/tier" of those that show from now on.
  std::vector<std::string> toasts() {
    std::vector<std::string> shown;
    while (const auto toast = AchievementNotification::onScreen()) {
      shown.push_back(std::to_string(toast->achievement().id()) + "/" + std::to_string(toast->tier()));
      // Long enough for one toast to go and the next to appear.
      seconds(2.4);
      // A toast that does not leave would keep this loop going for ever; the odd text fails the
      // comparison instead.
      if (AchievementNotification::onScreen() == toast) return {"one stays"};
    }
    return shown;
  }

  // Gives null for an unknown id. The list keeps ownership, so the pointer must not outlive the
  // entry.
  static const PlayerAchievement* find(int id) {
    const auto found = std::ranges::find(Achievements::achievements(), id, &PlayerAchievement::id);
    return found == Achievements::achievements().end() ? nullptr : found->get();
  }
};

TEST_F(AchievementsTest, ToastsOnlyOnPassingATarget) {
  // The tier is an index into 10, 50 and 100, and -1 means no toast. 9 + 1 + 1 shows none, as the
  // first step only reaches 10 and the second starts from there, but 9 + 2 passes it at once. 4 +
  // 56 passes two targets and shows the first tier only. At the last target the progress stops at
  // 100: reaching it completes nothing, and the next step does. Steps of 0 and -3 change nothing.
  const struct {
    int progress;
    std::vector<int> steps;
    int tier, progressAfter;
    bool isCompleted;
  } cases[] = {{9, {1, 1}, -1, 11, false}, {9, {2}, 0, 11, false},        {4, {56}, 0, 60, false},
               {99, {1}, -1, 100, false},  {99, {1, 1, 5}, 2, 100, true}, {9, {0, -3}, -1, 9, false}};
  int id = 0;
  for (const auto& c : cases) {
    // Records of earlier cases have the same objective, but just the one added last takes the
    // steps.
    const auto achievement = add(++id, Objective::CARD, c.progress);
    for (const int step : c.steps) Achievements::addAchievementProgress(Objective::CARD, step);
    std::vector<std::string> wanted;
    if (c.tier >= 0) wanted.push_back(std::to_string(id) + "/" + std::to_string(c.tier));
    EXPECT_EQ(toasts(), wanted) << id;
    EXPECT_EQ(achievement->progress(), c.progressAfter) << id;
    EXPECT_EQ(achievement->completed(), c.isCompleted) << id;
  }
}

TEST_F(AchievementsTest, ATierToastsOnceAndNotTooEarlyNorAfterTheClaim) {
  // Every call adds the record again at 9, below the first target, so the streak of 11 passes 10
  // each time.
  const auto pass = [](const Json& other = Json::object()) {
    add(1, Objective::STREAK, 9, other);
    Achievements::onUpdateStreak(11);
  };
  // The achievements now begin one hole later than the player is, so this pass shows nothing.
  ++GameSettings::AchievementsUnlockHole;
  pass();
  --GameSettings::AchievementsUnlockHole;
  pass({{"has_claimed_reward", true}});
  EXPECT_THAT(toasts(), ElementsAre());
  pass();
  // The record is back at 9, but the tier has been shown and is remembered apart from it.
  pass();
  EXPECT_THAT(toasts(), ElementsAre("1/0"));
}

TEST_F(AchievementsTest, FiveToastsWaitAndTheEndOfAHoleLosesNone) {
  for (int id = 1; id <= 8; ++id) Achievements::showAchievementNotification(*add(id, Objective::STAR, 0), 0);
  // These two calls do what the end of a hole does to timers and listeners; the waiting toasts
  // must not depend on them.
  TimeMan::clearAllCalls();
  TimeMan::clearAllListeners();
  seconds(0.9);
  // Of the eight, the last five are left.
  EXPECT_THAT(toasts(), ElementsAre("4/0", "5/0", "6/0", "7/0", "8/0"));
}

TEST_F(AchievementsTest, AToastGivesWayToAHintAndComesBackWhenTheHoleIsLeftUnderIt) {
  begin(20);
  seconds(5);
  Achievements::showAchievementNotification(*add(1, Objective::STAR, 0), 0);
  seconds(1);
  // The hint comes while toast 1 is showing. The toast leaves before its time is up and therefore
  // has to be shown again.
  Session::board()->GameEffects->addToQueue(nullptr, nullptr, TopBarMessageQueue::HIGH_PRIORITY);
  seconds(0.4);
  Achievements::showAchievementNotification(*add(2, Objective::STAR, 0), 0);
  seconds(3);
  EXPECT_THAT(toasts(), ElementsAre());
  // Leaving the hole takes the hint away with it, and both toasts follow in their order.
  Session::board()->exitGame();
  seconds(0.2);
  EXPECT_THAT(toasts(), ElementsAre("1/0", "2/0"));
}

TEST_F(AchievementsTest, AToastWaitsForAPlacardWhichSoonGivesWay) {
  begin(20);
  seconds(5);
  Session::board()->GameEffects->startFireMode();
  Achievements::showAchievementNotification(*add(1, Objective::STAR, 0), 0);
  // The placard still holds the place at 1.9 seconds and has given way by 2.4.
  seconds(1.9);
  EXPECT_FALSE(AchievementNotification::onScreen());
  seconds(0.5);
  EXPECT_TRUE(AchievementNotification::onScreen());
}

TEST_F(AchievementsTest, AToastWaitsUntilALessonHasClosed) {
  begin(20);
  seconds(5);
  TutorialDialog::show({.text = "These cards are new"});
  Achievements::showAchievementNotification(*add(1, Objective::STAR, 0), 0);
  // Longer than a placard would hold a toast back: a lesson does so until it is closed.
  seconds(3);
  EXPECT_THAT(toasts(), ElementsAre());
  TutorialDialog::closeCurrent();
  seconds(0.5);
  EXPECT_THAT(toasts(), ElementsAre("1/0"));
}

TEST_F(AchievementsTest, AToastHidesNoFreeCardsRank) {
  constexpr double Top = 120, Below = 400;
  begin(20);
  seconds(5);
  const auto cards = Session::board()->ClickableCards;
  ASSERT_GE(cards.size(), 2u);
  // All cards go below the toasts first, so that only those moved to the top can be in the way.
  for (const auto& card : cards) card->setY(Below);
  cards[0]->setX(340);
  cards[0]->setY(Top);
  Achievements::showAchievementNotification(*add(1, Objective::STAR, 0), 0);
  ASSERT_TRUE(AchievementNotification::onScreen());
  // With a card at 340 there is still room to its right.
  EXPECT_GT(AchievementNotification::onScreen()->x(), cards[0]->x());
  seconds(3);

  // A second card at 600 takes that room too, so the toast waits until one of them moves away.
  cards[1]->setX(600);
  cards[1]->setY(Top);
  Achievements::showAchievementNotification(*add(2, Objective::STAR, 0), 0);
  seconds(3);
  EXPECT_FALSE(AchievementNotification::onScreen());
  cards[1]->setY(Below);
  seconds(0.5);
  EXPECT_THAT(toasts(), ElementsAre("2/0"));
}

TEST_F(AchievementsTest, CardsAndItemsCountForTheirObjectives) {
  std::vector<Achievements::Entry> all;
  for (const auto objective : {Objective::CARD, Objective::CARD, Objective::HEART, Objective::CLUB,
                               Objective::WATER, Objective::SAND, Objective::ZINDERALIZER, Objective::ROUGH})
    all.push_back(add(static_cast<int>(all.size()) + 1, objective, 0));
  // `wet` is both water and sand. It adds to one of the two counts only, or sand would be 2 with
  // `sandy`.
  const auto wet = make<GameCard>(5, GameCard::SUIT_HEARTS), sandy = make<GameCard>(5, GameCard::SUIT_HEARTS),
             rough = make<GameCard>(5, GameCard::SUIT_HEARTS);
  wet->HazardType = HazardKind::WATER;
  wet->IsSandTrap = sandy->IsSandTrap = true;
  rough->HazardType = HazardKind::ROUGH;
  for (const auto& card : {wet, sandy, rough, GameCard::makeCritter(CritterKind::BONUS_WORM)})
    Achievements::onClearCard(*card);
  for (const int item : {PremiumItems::ITEMID_MEGA, PremiumItems::ITEMID_XRAY}) {
    // The item has to be in the inventory before it can be used.
    PlayerItems::addFreeItemToInventory(item);
    PlayerItems::useItem(item);
  }
  std::vector<int> counts;
  for (const auto& achievement : all) counts.push_back(achievement->progress());
  // Of the two CARD records the later one counts. It gets 4, since the critter is a card too,
  // while HEART gets 3. Two items were used, and one of them counts for ZINDERALIZER.
  EXPECT_THAT(counts, ElementsAre(0, 4, 3, 0, 1, 1, 1, 1));
}

TEST_F(AchievementsTest, ClaimableOnesComeFirstAndClaimedOnesLast) {
  add(1, Objective::STAR, 100, {{"time_completed", 1}, {"has_claimed_reward", true}, {"level", 5}});
  add(2, Objective::CARD, 2, {{"level", 2}});
  add(3, Objective::FIRE, 9, {{"level", 1}});
  add(4, Objective::CLUB, 5, {{"level", 2}});
  add(5, Objective::POINT, 100, {{"time_completed", 1}});
  std::vector<int> ids;
  for (const auto& achievement : Achievements::achievements()) ids.push_back(achievement->id());
  // 5 is done and unclaimed, so it leads. Then comes the higher level, and within level 2 the one
  // with 5 of 10 before the one with 2 of 10. 1 is claimed and stays last in spite of level 5.
  EXPECT_THAT(ids, ElementsAre(5, 4, 2, 3, 1));
  EXPECT_EQ(Achievements::getNumUnclaimedRewards(), 1);
}

TEST_F(AchievementsTest, OddRecordsDoNoHarm) {
  constexpr int Most = std::numeric_limits<int>::max();
  // One below the largest int, so a step of 5 would overflow; the progress has to stop at the
  // largest int. Without targets there is nothing to complete and nothing to toast.
  const auto bare = add(1, Objective::CARD, Most - 1, {{"tier_targets", Json::array()}, {"level", -4}});
  // A target of 0 must not be divided by, and the unknown objective 77 still gets a text key.
  const auto zero = add(2, static_cast<Objective>(77), 3, {{"tier_targets", {0}}, {"level", 7}});
  Achievements::addAchievementProgress(Objective::CARD, 5);
  EXPECT_EQ(bare->progress(), Most);
  EXPECT_FALSE(bare->completed());
  EXPECT_THAT(toasts(), ElementsAre());
  EXPECT_EQ(zero->getTierProgress(), 0);
  EXPECT_EQ(zero->task(), "ACHDESC77");
  Achievements::showAchievementNotification(*zero, 0);
  EXPECT_THAT(toasts(), ElementsAre("2/0"));
}

TEST_F(AchievementsTest, TheStandInCountsResultsPushesTiersAndPaysOnce) {
  constexpr int Cards = 34, Jokers = 10, JokersII = 11;
  goOnline();
  EXPECT_EQ(Achievements::achievements().size(), 30u);

  messages::GameEnd end;
  // The checksums belong to the score; change the 500 here and in the message together.
  const auto sums = scoreChecksum(500);
  standin::fill(end, {{"hole_id", 1},
                      {"score", 500},
                      {"drive", 1},
                      {"stars", 2},
                      {"met_objective", true},
                      {"checksum1", sums[0]},
                      {"checksum2", sums[1]},
                      {"checksum3", sums[2]},
                      {"checksum4", sums[3]}});
  messages::GameStats& stats = *end.mutable_stats();
  // A message with unset required fields counts as incomplete, so they are set to 0 by reflection,
  // whatever their names. SetInt32 fits int32 fields only.
  for (int field = 0; field < stats.GetDescriptor()->field_count(); ++field) {
    const auto* const described = stats.GetDescriptor()->field(field);
    if (described->is_required()) stats.GetReflection()->SetInt32(&stats, described, 0);
  }
  stats.set_cards_cleared(400);
  standin::fill(*stats.add_powerups_used(), {{"item_id", 1009}, {"quantity", 10}});
  Gateway::sendMessage(end);
  seconds(0.2);
  EXPECT_THAT(toasts(), testing::Contains("34/0"));
  EXPECT_EQ(find(Cards)->progress(), 400);
  EXPECT_TRUE(find(Jokers)->completed());
  // Completing 10 has to bring its next level, 11, into the player's list.
  ASSERT_TRUE(find(JokersII));

  std::vector<int> prizes;
  // 34 is not completed and pays nothing; 10 pays once, and the second claim gets an empty reply.
  for (const int id : {Cards, Jokers, Jokers}) {
    PlayerItems::claimPrize(messages::ClaimPrize::ACHIEVEMENT, id,
                            [&](const auto* reply) { prizes.push_back(reply->prize_size()); });
    // Lets the reply arrive before the next claim, which keeps the prizes in the order of the
    // claims.
    seconds(1);
  }
  EXPECT_THAT(prizes, ElementsAre(0, 1, 0));
  EXPECT_EQ(PlayerItems::getInventoryItemCount(1009), 1);
  EXPECT_TRUE(find(Jokers)->hasClaimedReward());
}

TEST_F(AchievementsTest, AFriendShowsHisFiveBest) {
  goOnline();
  const auto bob = standin::Player::create(standIn().server, messages::SignIn::RAVE_LOGIN, "bob", false);
  // Raised on the server only, so the levels below can come from nowhere but its reply.
  for (const auto objective : {Objective::FIRE, Objective::JOKER})
    standin::raiseAchievementCount(standIn().server, bob, objective, 1000);
  const auto his = std::make_shared<FriendData>();
  standin::fill(his->Userid, {{"user_id", "bob"}, {"user_id_type", "RAVEID"}});
  Achievements::getFriendAchievements(his, nullptr);
  seconds(0.2);
  std::vector<int> levels;
  for (const auto& achievement : his->Achievements) levels.push_back(achievement->level());
  EXPECT_THAT(levels, ElementsAre(3, 3, 2, 2, 1));
  // The friend's finished achievements must not be counted among the player's own.
  EXPECT_EQ(Achievements::getNumUnclaimedRewards(), 0);
}

}  // namespace
