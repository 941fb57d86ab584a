/*
 * Checks the marketing events that reach the device library, as recorded calls of logCustomEvent
 * and its relatives. Each event arrives as a name, three details, a value and a level, followed by
 * one flat list of names and values. The tests compare the first six as one line of text and turn
 * the list into a map. The last test covers the call journal, which keeps its text in a file.
 */
#include <map>

#include "game/core/player/PlayerItems.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/services/marketing/DeviceTest.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/purchases/InAppProduct.h"
#include "platform/standin/CallJournal.h"

namespace {

using testing::ElementsAre;
using testing::IsSupersetOf;
using Figures = std::map<std::string, std::string>;

class AnalyticsTest : public DeviceTest {
 protected:
  // "name detail detail detail value level"
  static std::string headOf(const ValueList& event) {
    std::string head = event[0].text();
    // An empty detail still adds its space, which explains runs of blanks in the expected lines.
    for (int i = 1; i < 6; ++i) head += " " + textOf(event[i]);
    return head;
  }
  static Figures figuresOf(const ValueList& event) {
    Figures figures;
    const ValueList& texts = event[6].list();
    // Steps over pairs of name and value; a last name without a value is ignored.
    for (std::size_t i = 0; i + 1 < texts.size(); i += 2) figures[texts[i].text()] = texts[i + 1].text();
    return figures;
  }
  ValueList lastEvent() const { return calls("logCustomEvent").back(); }

  void startHole(int id) {
    // Records a result for every earlier hole first: for hole 30 these are holes 1 to 29.
    for (int won = 1; won < id; ++won) PlayerItems::updateHole(won, 30000, 3);
    session->startHole(id);
    session->passSeconds(8);
  }
};

TEST_F(AnalyticsTest, AnEventIsConvertedAndCarriesThePlayersCounters) {
  start();
  PlayerItems::addItemToInventory(1004, 3);
  ValueMap extra;
  extra["star_count"] = 0.5;
  extra["met"] = true;
  // The value 2.9 is cut to 2, not rounded, and the level "n/a" becomes 0. Only the first slash of
  // a detail turns into an underscore: "a/b/c" arrives as "a_b/c".
  EventUtils::customEvent("x", 2.9, "n/a", {"a/b/c"}, extra);
  EXPECT_EQ(headOf(lastEvent()), "x a_b/c   2 0");
  EXPECT_THAT(figuresOf(lastEvent()), IsSupersetOf(Figures{{"rave_id", "null"},
                                                           {"tavid", "n/a"},
                                                           {"time_to_life", "n/a"},
                                                           {"de_fuser_count", "3"},
                                                           {"platform", "android-google"},
                                                           {"star_count", "0.5"},
                                                           {"met", "true"}}));
  // Pins the number of pairs at 24, those passed as extra included, so a counter added to every
  // event changes this line.
  EXPECT_EQ(lastEvent()[6].list().size(), 2 * 24);

  // The switch silences custom events only: "x" stays the last one, while the level start still
  // goes out.
  GameSettings::KontagentEventsEnabled = false;
  EventUtils::customEvent("y", 1, 1);
  EventUtils::logLevelStart("7");
  EXPECT_EQ(lastEvent()[0], "x");
  EXPECT_THAT(calls("logLevelStart"), ElementsAre(ValueList{"7"}));

  // The first prize has no type and gives an empty name, hence the leading comma in the result.
  std::vector<messages::Prize> prizes(3);
  prizes[1].set_type(messages::Prize::LIVES);
  prizes[2].set_type(messages::Prize::ITEM);
  prizes[2].set_item_id(1006);
  EXPECT_EQ(EventUtils::formatPrize(prizes), ",Life,anti_hazard");
}

TEST_F(AnalyticsTest, AHoleThatIsLeftTellsHowItWent) {
  // Given before start(), so the profile is there when the game loads.
  giveProfile({{"tavudid", "device-7"}});
  start();
  startHole(30);
  PlayerItems::addItemToInventory(1009, 2);
  PlayerItems::useItem(1009);
  PlayerItems::useItem(1009);
  PlayBoard::current()->Score->setScore(1200);
  // Drops what starting and playing the hole has logged, leaving just the events of the exit.
  library->calls.clear();
  PlayBoard::current()->exitGame();

  const auto events = calls("logCustomEvent");
  // Stops the test here if the number differs, since the three events are read by index below.
  ASSERT_EQ(events.size(), 3);
  EXPECT_EQ(headOf(events[0]), "super_streak game_play_tuning super_streak_play n_a 1 1");
  EXPECT_THAT(figuresOf(events[0]), IsSupersetOf(Figures{{"hole_status", "hole_exited"},
                                                         {"avarage_streak", "0"},
                                                         {"draw_pile_cards", "0"},
                                                         {"super_streak_won", "n/a"},
                                                         {"super_streak_array", "14"}}));
  EXPECT_EQ(headOf(events[1]), "tableau_exited story quests quest_exited 1 1");
  EXPECT_THAT(figuresOf(events[1]), IsSupersetOf(Figures{{"hole", "30"},
                                                         {"score", "1200"},
                                                         {"joker", "2"},
                                                         {"mulligan", "no"},
                                                         {"anti_hazard", "n/a"},
                                                         {"tournament_id", "n/a"}}));
  EXPECT_EQ(headOf(events[2]), "tableau_exited card_count cards_drawn n_a 1 1");
  EXPECT_THAT(figuresOf(events[2]), IsSupersetOf(Figures{{"tavudid", "device-7"}, {"tableau", "1"}}));
}

TEST_F(AnalyticsTest, PurchasesAreNamedByWhatTheyBuy) {
  start();
  startHole(30);
  InAppProduct product;
  product.VendorID = "shop.id";
  product.price = "1.99";
  // The map serves as a table of product and expected head. A head ending in a blank has an empty
  // third detail.
  for (const auto& [sku, head] :
       Figures{{"course-unlock-3", "course_unlock_purchase economy premium_currency_spend "},
               {"lives-unlock", "get_a_life_purchase economy premium_currency_spend "},
               {"lives-fill", "life_fill_purchase economy premium_currency_spend "},
               {"plus5", "buy_5_card economy premium_currency_spend "},
               {"defuser", "defuser economy premium_currency_spend power_up"}}) {
    product.SKU = sku;
    EventUtils::logPurchaseComplete(product);
    // The price "1.99" is reported as the whole number 199.
    EXPECT_EQ(headOf(lastEvent()), head + " 199 1");
    const bool isCourse = sku == "course-unlock-3";
    // A figure that is missing reads as an empty text here. A course purchase carries the course
    // number taken from its SKU and no hole; the others carry the hole being played.
    EXPECT_EQ(figuresOf(lastEvent())["course"], isCourse ? "3" : "");
    EXPECT_EQ(figuresOf(lastEvent())["hole"], isCourse ? "" : "30");
  }
  EXPECT_THAT(calls("logPurchaseComplete").back(), ElementsAre("shop.id", "1.99", "", "", "", "", ""));

  PlayBoard::current()->standStill();
  product.SKU = "xray";
  // An attempt adds "_attempt" to the name and to the second detail, and its second argument
  // arrives as the figure "playhaven".
  EventUtils::logPurchaseAttempt(product, "sale_week");
  EXPECT_EQ(headOf(lastEvent()),
            "x_ray_vision_attempt economy premium_currency_spend_attempt power_up 199 1");
  EXPECT_EQ(figuresOf(lastEvent())["playhaven"], "sale_week");
  // Once the board has been told to stand still, the event names no hole.
  EXPECT_FALSE(figuresOf(lastEvent()).contains("hole"));
}

TEST_F(AnalyticsTest, TheJournalKeepsTheLatestWholeLinesWithinItsSize) {
  start();
  const auto journal = make<CallJournal>("journal.log");
  const std::string padding(1000, 'x');
  for (int line = 0; line < 1000; ++line) journal->add("[" + padding + std::to_string(line) + "]");
  // Gives the journal time to write; the second journal below reads the stored file and shares
  // nothing else with the first.
  session->passSeconds(1.2);
  const std::string stored = make<CallJournal>("journal.log")->text();
  EXPECT_LE(stored.size(), CallJournal::MostBytes);
  // Every line begins with a bracket, so "[x" at the start shows that the oldest kept line was not
  // cut in the middle, and "x999]" that the latest one is there.
  EXPECT_TRUE(stored.starts_with("[x") && stored.ends_with("x999]\n"));
}

}  // namespace
