// What a hole pays, and what its result opens.

#include "BoardTest.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/powerups/Powerups.h"
#include "platform/data/Json.h"

namespace {

// The tests lay out a few known cards, play them and read the score on the board or the GameEnd
// message that the hole sends.
class ScoringTest : public BoardTest {
 protected:
  // One column: each card lies on the next, which is face down.
  static std::string column(const std::vector<std::string>& cards, const std::string& drawPileTop) {
    std::string text;
    // Counts down to 0 with an unsigned index: the test comes before the decrement, so i is 0 in
    // the last pass. "covers" names the card lying on this one, so card 0 is free from the start
    // and card 1 once card 0 is gone.
    for (std::size_t i = cards.size(); i-- > 0;) {
      const std::string& card = cards[i];
      const Json entry = {{"id", i},
                          {"x", 500},
                          {"y", 500 - 30 * static_cast<int>(i)},
                          {"faceUp", i == 0 ? "1" : "0"},
                          {"type", "N"},
                          {"covers", i == 0 ? Json::array() : Json::array({i - 1})},
                          {"value", card.substr(0, card.size() - 1)},
                          {"suit", std::string(1, card.back())}};
      text += (text.empty() ? "" : ",") + entry.dump();
    }
    return document(text, drawPileTop);
  }
  int pointsFor(const std::string& card) {
    // The wait comes before the first reading, so that what earlier moves still pay is not counted
    // with this card.
    seconds(0.5);
    const int before = score();
    EXPECT_TRUE(play(card)) << card;
    return score() - before;
  }
  static Json result() { return Json::parse(Gateway::lastSent().at("GameEnd")); }
};

TEST_F(ScoringTest, ADrawEndsTheDriveAndOnlyTheLowestCardClearsItsStack) {
  startHole({column({"5C", "6S", "10D", "11H"}, "04 09")});
  waitForPlay();
  EXPECT_EQ(pointsFor("5C"), 100);
  EXPECT_EQ(pointsFor("6S"), 125);
  EXPECT_TRUE(draw());
  EXPECT_EQ(pointsFor("10D"), 100);
  // 125 for the second card of the drive, then the 200 and 500 that the 10D did not get, since the
  // 11H still lay beneath it.
  EXPECT_EQ(pointsFor("11H"), 125 + 200 + 500);
}

TEST_F(ScoringTest, AScoreOnAThresholdEarnsItsStarAndOpensTheNextHole) {
  // The 800 is the 100 of a drive's first card and the 200 and 500 that a last card adds. A
  // threshold equal to the total counts as reached, one point more does not.
  constexpr int Total = 800 + 2 * 1000;  // one card, and two left in the pile
  const struct {
    const char* thresholds;
    int stars;
  } cases[] = {{"[2801,2802,2803]", 0}, {"[2800,2801,2802]", 1}, {"[1,2,2800]", 3}};
  for (const auto& [thresholds, stars] : cases) {
    PlayerItems::clear();
    startHole({row({"5C"}, "04")}, std::string(R"("draw_pile_count":3,"star_criteria":)") + thresholds);
    waitForPlay();
    play("5C");
    seconds(8);
    EXPECT_EQ(result()["score"], Total);
    EXPECT_EQ(result()["stars"], stars);
    EXPECT_EQ(board->PlayerUnlockedNextHole, stars > 0);
  }
}

TEST_F(ScoringTest, Under52CardRulesBothTableausComeAndTheResultIsWhatWasCounted) {
  GameSettings::Setting52Card_Force52CardDeck = true;
  startHole({row({"5C"}, "04"), row({"9S"}, "08")});
  waitForPlay();
  EXPECT_TRUE(play("5C"));
  seconds(0.5);
  waitForPlay();
  ASSERT_EQ(board->CurrentRound, 1);
  // Lets the 9S be played whatever discard the second tableau opens on.
  board->AllPlayable = true;
  EXPECT_TRUE(play("9S"));
  seconds(30);
  EXPECT_EQ(result()["score"], score());
}

TEST_F(ScoringTest, ATableauThatTakesTheWholeDeckDoesNotCostTheNextOne) {
  GameSettings::Setting52Card_Force52CardDeck = GameSettings::Setting52Card_ClearAllCardsNotRequired = true;
  Json cards = Json::array();
  for (int i = 0; i < 52; ++i)
    cards.push_back({{"id", i}, {"x", 100 + 15 * i}, {"y", 300}, {"type", "N"}, {"covers", Json::array()}});
  // The third tableau is there to show a wrong skip: if the second were lost as well, CurrentRound
  // would go on to 2.
  startHole({Json{{"hole", {{"cards", cards}}}}.dump(), row({"9S"}, "08"), row({"5C"}, "04")});
  for (int frame = 0; frame < 30 * 60 && board->CurrentRound == 0; ++frame) {
    ASSERT_FALSE(board->Running);  // there was no card to draw
    frames(1);
  }
  waitForPlay();
  seconds(10);
  EXPECT_EQ(board->CurrentRound, 1);
  EXPECT_TRUE(board->Running && find("9S"));
}

TEST_F(ScoringTest, AHoleKeepsItsSettingsWhenNewOnesArrive) {
  startHole({row({"5C"}, "04")});
  waitForPlay();
  // The new list comes in mid-hole and gives nothing but an id, so the last card must be judged by
  // what the hole began with.
  GameSettings::parseHoleData(valueFromJson(Json::parse(R"([{"id": 30}])")));
  play("5C");
  seconds(2);
  EXPECT_EQ(result()["met_objective"], true);
}

TEST_F(ScoringTest, HugeSettingsGiveNoNegativeScore) {
  // This is the largest 32-bit int, so one plain addition would take it out of range. The 6S must
  // still add something, so the 5C may not use up the whole range.
  GameSettings::CardPoints = GameSettings::CardPointsStreakMultiplier =
      GameSettings::LeftoverDrawBonusPoints = 2147483647;
  startHole({row({"5C", "6S"}, "04")});
  waitForPlay();
  EXPECT_GT(pointsFor("5C"), 0);
  EXPECT_GT(pointsFor("6S"), 0);
  seconds(20);
  EXPECT_GT(result()["score"], 0);
  EXPECT_GT(score(), 0);
}

TEST_F(ScoringTest, ATableauEndsWhenItsCrittersAreDone) {
  startHole({row({"5C"}, "04")});
  waitForPlay();
  board->PowerupPauser->increment();
  play("5C");
  seconds(3);
  EXPECT_EQ(board->CurrentRound, 0);
  board->PowerupPauser->decrement();
  frames(2);
  EXPECT_EQ(board->CurrentRound, 1);
}

TEST_F(ScoringTest, APlayStartsTheMagicDealsCountAnew) {
  GameSettings::MagicDealUnplayableProbs = {0, 1};  // the second draw in a row fits
  startHole({row({"5C", "9S"}, "01 04")});
  waitForPlay();
  EXPECT_TRUE(draw());
  EXPECT_TRUE(play("5C"));
  seconds(1);
  // No 2 fits the 9S, so only a magic deal can bring a card that does. Were the draw before the 5C
  // still counted, the next one would be the second in a row and would not show a 2.
  for (int i = 0; i < board->Draw->length(); ++i) *board->Draw->getCardAt(i) = DeckCard(2, 1);
  EXPECT_TRUE(draw());
  EXPECT_EQ(board->CurrentDiscard->Value, 2);
  EXPECT_TRUE(draw());
  EXPECT_TRUE(find("9S")->isPlayableOn(board->CurrentDiscard));
}

TEST_F(ScoringTest, CrittersAreDealtAndPowerupsLieInThePile) {
  std::string cards;
  for (int i = 0; i < 20; ++i) {
    const Json card = {{"id", i},
                       {"x", 300 + i / 2 * 40},
                       {"y", 300},
                       {"type", "N"},
                       {"covers", i % 2 ? Json::array() : Json::array({i + 1})}};
    cards += (i ? "," : "") + card.dump();
  }
  int critters = 0, powerups = 0;
  for (int deal = 0; deal < 4; ++deal) {
    startHole({document(cards)}, R"("bonus_cards":[1,3],"powerup_drop":100,"powerup_probs":[0,1])");
    waitForPlay();
    for (const auto& card : board->tableauCards()) critters += card->isCritter();
    for (int i = 0; i < board->Draw->length(); ++i)
      powerups += board->Draw->getCardAt(i)->InsertedPowerup == 1010;
  }
  EXPECT_GT(critters, 0);
  EXPECT_GT(powerups, 0);
}

TEST_F(ScoringTest, ARestartNeedsALife) {
  PlayerItems::setLives(1);
  startHole({row({"5C", "9S"}, "04")});
  waitForPlay();
  play("5C");
  const auto first = KestrinTarvo::Singleton->CurrentBoard;
  first->restartGame();
  seconds(1);
  EXPECT_EQ(KestrinTarvo::Singleton->CurrentBoard, first);
  EXPECT_TRUE(first->GameOver);
}

TEST_F(ScoringTest, AnInstantMulliganCoversTheCardAgainAndRecallsNoEarlierHole) {
  startHole({column({"5C", "6S", "7D"}, "04 13")});
  waitForPlay();
  play("5C");
  // Taken back at once, when the 6S has barely been uncovered; it must end face down all the same.
  board->mulliganLastCard();
  seconds(1);
  EXPECT_TRUE(find("6S")->Facedown);
  pointsFor("5C");
  pointsFor("6S");

  // The flawless run is static and outlives a board, so the plays above could leak into the new
  // hole.
  startHole({row({"9C", "9S"}, "04 13")});
  waitForPlay();
  draw();
  board->mulliganLastCard();
  EXPECT_EQ(FlawlessMode::getFlawlessRun(), 0);
}

}  // namespace
