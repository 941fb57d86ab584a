/*
 * Checks how critter cards are dealt and what each takes from the tableau when it is played. The
 * first tests call the dealing function directly; the others lay out cards at exact places, fix
 * the random number, click the critter and compare the values that are left when it is done.
 * Positions are chosen on either side of a critter's reach, so moving a card by a point can change
 * a result.
 */
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/board/BoardTest.h"
#include "game/hole/powerups/BonusCard.h"
#include "game/hole/powerups/Powerups.h"

namespace {

using testing::ElementsAre;

constexpr const char *SkyballCard = "P01", *WormCard = "P02", *BombCard = "P03", *LuckyCard = "P05",
                     *FireCard = "P09", *BirdCard = "P15";

class Critters : public BoardTest {
 protected:
  // Plays the last of the cards, a critter card.
  void setOff(const std::vector<Placed>& cards, double random = 0.9, int tableaus = 1) {
    // The random number is fixed after the hole has started, so it steers the critter and not the
    // deal. The critter has to be the last card in the list, as that is the one clicked.
    startHole(std::vector(tableaus, placed(cards)), R"("draw_pile_count":20)");
    waitForPlay();
    seconds(1);
    fixRandom({random});
    ASSERT_TRUE(board->cardClicked(board->tableauCards().back()));
  }
  // The values on the tableau when the critters are done.
  std::vector<int> left() {
    seconds(8);
    // A critter still at work would make the list of remaining cards too early to read.
    EXPECT_EQ(board->PowerupPauser->getPowerupCount(), 0);
    std::vector<int> values;
    for (const auto& card : board->tableauCards()) values.push_back(card->Value);
    return values;
  }
};

// The shuffle leaves no kind in its place.
TEST_F(Critters, TheDealNeverBringsAWormAloneAndAlwaysTheBombAmongTwo) {
  const ValueList kinds = {valueOf(CritterKind::BONUS_WORM), valueOf(CritterKind::BONUS_SKYBALL),
                           valueOf(CritterKind::BONUS_EXPLOSIVE)};
  SeededRand rand(7);
  int tableausWith[4] = {};
  for (int deal = 0; deal < 200; ++deal) {
    BonusCard::CardList cards;
    for (int value = 1; value <= 6; ++value) cards.push_back(make<GameCard>(value, GameCard::SUIT_CLUBS));
    // A card with a hazard is not replaced, which the check of its suit below confirms.
    cards[0]->HazardType = HazardKind::ROUGH;
    const auto replaced = BonusCard::addBonusCards(cards, false, 0, rand, &kinds);
    std::vector<int> dealt;
    for (const auto& card : cards) {
      if (card->isCritter()) dealt.push_back(card->Value);
    }
    ASSERT_EQ(dealt.size(), replaced.size());
    ASSERT_EQ(cards[0]->Suit, GameCard::SUIT_CLUBS);
    ASSERT_NE(dealt, std::vector<int>{valueOf(CritterKind::BONUS_WORM)});
    ASSERT_TRUE(dealt.size() < 2 || std::ranges::count(dealt, valueOf(CritterKind::BONUS_EXPLOSIVE)) == 1);
    // Three kinds allow at most three critters, which keeps the index inside the four counters.
    // Over 200 deals none comes out empty and more than 130 bring all three.
    ++tableausWith[dealt.size()];
  }
  EXPECT_THAT(tableausWith, ElementsAre(0, testing::Gt(10), testing::Gt(10), testing::Gt(130)));
}

// As in a pile, in a row behind another, and in a row before which another lies higher on the screen.
TEST_F(Critters, ACritterWhoseSignIsCoveredIsDealtFaceDown) {
  const ValueList kinds = {valueOf(CritterKind::BONUS_EXPLOSIVE)};
  SeededRand rand(7);
  for (const auto& [coverY, isHidden] : {std::pair(22, true), {48, false}, {-48, true}}) {
    const BonusCard::CardList cards = {make<GameCard>(1, GameCard::SUIT_CLUBS),
                                       make<GameCard>(2, GameCard::SUIT_CLUBS)};
    // The first card has one card on it, and the hazard on that other card leaves the first as the
    // only place for the critter. What decides is how far down the cover lies: 22 hides the sign,
    // 48 leaves it in view.
    cards[0]->CoverCount = 1;
    cards[1]->HazardType = HazardKind::ROUGH;
    cards[1]->setY(coverY);
    ASSERT_EQ(BonusCard::addBonusCards(cards, false, 0, rand, &kinds).size(), 1U);
    EXPECT_EQ(cards[0]->Facedown, isHidden) << coverY;
  }
}

TEST_F(Critters, TheFireCardStartsFireModeAndTakesNothing) {
  setOff({{"1C", 500, 300}, {"", 600, 300, FireCard}});
  EXPECT_TRUE(board->fireMode());
  EXPECT_THAT(left(), ElementsAre(1));
}

TEST_F(Critters, SkyballTakesItsColumnFromTheBottomUp) {
  setOff({{"1C", 500, 200, "N", "1"},
          {"2C", 500, 204, "N", "2"},
          {"3C", 599, 300},
          {"4C", 600, 400},            // just out of reach
          {"5C", 450, 560, "N", "5"},  // uncovered when the ball has passed
          {"6C", 450, 520},
          {"7C", 520, 480, "R"},
          {"", 500, 400, SkyballCard}});
  // The ball flies at x 500 and reaches less than 100 to the side, so 599 is taken and 600 is not.
  // Going up it takes 3C, which frees 2C, which frees 1C. 5C at 560 is passed while 6C still lies
  // on it. 7C loses only its rough.
  EXPECT_THAT(left(), ElementsAre(4, 5, 7));
  EXPECT_EQ(find("7C")->HazardType, HazardKind::NONE);
  EXPECT_EQ(board->PlayedPile.size(), 1U);  // the rough cost no discard
  EXPECT_EQ(board->Minilog.NumCardsClearedBySkyball, 4);
}

TEST_F(Critters, WormTakesOneLayerOfItsRowFromEitherSide) {
  for (const double side : {0.1, 0.9}) {
    setOff({{"1C", 200, 300, "N", "1"},
            {"2C", 200, 340},
            {"3C", 400, 200},
            {"4C", 600, 199},
            {"5C", 700, 300, "N", "", "sandLocked"},
            {"6C", 900, 550, "D"},
            {"7C", 900, 400, "GG"},
            {"", 500, 300, WormCard}},
           side);
    // The row reaches 100 up and down from 300: 3C at 200 and 7C at 400 go, 4C at 199 stays. 1C is
    // freed as 2C goes, but one layer is all the worm takes. 5C remains locked, since 6C at 550 is
    // out of the row.
    EXPECT_THAT(left(), ElementsAre(1, 4, 5, 6)) << side;
    EXPECT_EQ(board->Minilog.NumCardsClearedByWorm, 3);
  }
}

TEST_F(Critters, BombSparesTheSecondLayerAndSetsOthersOff) {
  setOff({{"1C", 300, 260, "N", "1"},
          {"2C", 300, 280, "N", "6"},
          {"3C", 600, 300},  // on the rim
          {"4C", 900, 520},  // in the worm's row
          {"5C", 800, 200},
          {"", 400, 500, WormCard},
          {"", 300, 300, BombCard}});
  // The bomb reaches 300: 3C is exactly that far away and goes, as do 2C and the worm card, which
  // makes three. The worm set off this way takes 4C, 20 below its own row. 1C lay under 2C and is
  // spared.
  EXPECT_THAT(left(), ElementsAre(1, 5));
  EXPECT_EQ(board->Minilog.NumCardsClearedByExplosiveShot, 3);
  EXPECT_EQ(board->Minilog.NumCardsClearedByWorm, 1);
}

TEST_F(Critters, LuckyBounceTakesAFewCardsAndMayLeaveOneOfItsKind) {
  std::vector<Placed> cards;
  for (int value = 6; value <= 12; ++value)
    cards.push_back({std::to_string(value) + "C", 130 * (value - 5), 300});
  cards.push_back({"", 500, 500, LuckyCard});
  setOff(cards, 0.99);
  // The number 0.99 takes five of the seven cards. 0.1 below takes three and leaves a new card of
  // the same kind at the head of the list.
  EXPECT_THAT(left(), ElementsAre(6, 7));
  setOff(cards, 0.1);
  EXPECT_THAT(left(), ElementsAre(valueOf(CritterKind::BONUS_LUCKYBOUNCE), 9, 10, 11, 12));
  EXPECT_TRUE(board->tableauCards()[0]->isCritter());
}

TEST_F(Critters, BirdDropsFiveClodsAtMostAndOneAtLeast) {
  std::vector<Placed> cards;
  for (int column = 0; column < 7; ++column)
    cards.push_back({std::to_string(column + 1) + "C", 73 + 146 * column, 400});
  cards.push_back({"", 500, 550, BirdCard});
  setOff(cards, 0.6);
  // Five clods from the left take 1 to 5; from the right they take 3 to 7. With 0.9 a single clod
  // falls and takes the middle card, 4.
  EXPECT_THAT(left(), ElementsAre(6, 7));
  setOff(cards, 0.1);  // from the right
  EXPECT_THAT(left(), ElementsAre(1, 2));
  setOff(cards, 0.9);
  EXPECT_THAT(left(), ElementsAre(1, 2, 3, 5, 6, 7));
}

TEST_F(Critters, ATableauEndsOnceWhenTheLastCritterHasLeft) {
  setOff({{"1C", 100, 300}, {"", 500, 300, WormCard}}, 0.9, 3);
  seconds(1.5);
  // The cards are all gone while the worm is still on its way, so the tableau must not end yet.
  // After it has left, the round goes up by one and not by two.
  EXPECT_EQ(board->CardsOnBoard, 0);
  EXPECT_FALSE(board->BetweenRounds);
  seconds(8);
  EXPECT_EQ(board->CurrentRound, 1);
}

TEST_F(Critters, AMulliganUnderAWormKeepsTheTableauOpen) {
  // The 5C lies 250 below the worm's row, out of its reach.
  setOff({{"5C", 100, 550}, {"", 500, 300, WormCard}});
  frames(1);
  play("5C");
  seconds(0.3);
  // For a moment no card was left on the tableau. The one taken back must keep the hole going when
  // the worm leaves.
  board->mulliganLastCard();
  EXPECT_THAT(left(), ElementsAre(5));
  EXPECT_TRUE(board->Running);
}

TEST_F(Critters, NothingCountsOnceTheHoleIsOver) {
  setOff({{"1C", 1000, 300}, {"", 500, 300, WormCard}});
  // The worm has been set off but has not yet taken 1C, so whatever it does afterwards must bring
  // neither points nor a new round.
  board->abandonGame();
  seconds(4);
  EXPECT_EQ(score(), 0);
  EXPECT_EQ(board->CurrentRound, 0);
}

}  // namespace
