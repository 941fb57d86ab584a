// The draw pile, and what the magic deal makes of it.

#include "BoardTest.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/hole/board/Buffs.h"

namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;

// These tests read and write piles as plain lists of values from the bottom up, so the last number
// in a list is the card that is drawn next.
class DrawPileTest : public BoardTest {
 protected:
  // From the bottom up.
  static std::vector<int> values(DrawDeck& pile) {
    std::vector<int> values;
    for (int i = 0; i < pile.length(); ++i) values.push_back(pile.getCardAt(i)->Value);
    return values;
  }
  static DrawDeck pileOf(const std::vector<int>& values) {
    // A new pile comes with a whole deck in it, so it is cut to nothing before the wanted cards go
    // in. Each value is put on top of the one before, which makes the last one the top card.
    DrawDeck pile(std::make_shared<SeededRand>(1));
    pile.setLength(0);
    for (const int value : values) pile.addTopCard(DeckCard(value, GameCard::SUIT_CLUBS));
    return pile;
  }
  void refill(const std::vector<int>& values) { *board->Draw = pileOf(values); }

  static void answerAlways(double random) {
    Platform::the().random = std::make_shared<ScriptedRandom>(std::vector<double>{random});
  }

  // Which of the next draws, from 1, were made to help.
  std::vector<int> helpfulDraws(int count) {
    std::vector<int> helpful;
    for (int i = 1; i <= count; ++i) {
      // The log is emptied before each draw, so a MagicDraw line found afterwards can only come
      // from this draw.
      log.clear();
      EXPECT_TRUE(draw());
      if (std::any_of(log.begin(), log.end(),
                      [](const auto& line) { return line.starts_with("MagicDraw"); })) {
        helpful.push_back(i);
      }
    }
    return helpful;
  }
};

TEST_F(DrawPileTest, StartsAsOneDeckAndGrowsAtTheBottom) {
  DrawDeck pile(std::make_shared<SeededRand>(5));
  std::vector<int> cards;
  for (int i = 0; i < pile.length(); ++i) {
    const DeckCard& card = *pile.getCardAt(i);
    // Suits and values both count from 1, so each card gets its own number from 0 to 51. Suit 2
    // with value 3 gives 13 + 2 = 15.
    cards.push_back((card.Suit - 1) * 13 + card.Value - 1);
    EXPECT_NE(cards.back(), i) << "every card has moved";
  }
  std::sort(cards.begin(), cards.end());
  // Sorted, the numbers must run from 0 to 51 without a gap, which rules out a missing card as
  // well as a double one.
  for (int i = 0; i < 52; ++i) EXPECT_EQ(cards.at(static_cast<std::size_t>(i)), i);

  // The 24 cards that remain plus a deck of 52 make 76. The new deck goes underneath, so the old
  // cards start at index 52 and keep their order.
  pile.setLength(24);
  const std::vector<int> before = values(pile);
  pile.addDeck();
  const std::vector<int> after = values(pile);
  ASSERT_EQ(after.size(), 76U);
  EXPECT_THAT(std::vector(after.begin() + 52, after.end()), ElementsAreArray(before));
  pile.setLength(500);
  EXPECT_EQ(pile.length(), 76) << "cutting never adds cards";
}

TEST_F(DrawPileTest, HasNoEqualNeighbours) {
  // A neighbour is swapped where that helps, as in 9, 3, 3. Where it can't, one of the equal cards
  // goes up by one: the middle 5 becomes 6, and a 13 wraps round to 1.
  const struct {
    std::vector<int> before, after;
  } cases[] = {
      {{5, 5, 5}, {5, 6, 5}}, {{9, 3, 3}, {3, 9, 3}}, {{13, 13}, {1, 13}}, {{4}, {4}}, {{}, {}},
  };
  for (const auto& [before, after] : cases) {
    DrawDeck pile = pileOf(before);
    pile.ensureNoAdjacentValues();
    EXPECT_EQ(values(pile), after);
  }
}

TEST_F(DrawPileTest, FindsAndRewritesCards) {
  DrawDeck pile = pileOf({12, 7, 12, 3});
  // Suit 0 matches any suit, and the search starts at the top: of the two twelves the upper one
  // goes. With value 0 as well, the top card itself is taken.
  EXPECT_EQ(pile.removeCard(12, 0)->Value, 12);
  EXPECT_THAT(values(pile), ElementsAre(12, 7, 3));
  EXPECT_FALSE(pile.removeCard(7, GameCard::SUIT_HEARTS));
  EXPECT_EQ(pile.removeCard(0, 0)->Value, 3);

  *pile.getCardAt(1) = DeckCard(7, GameCard::SUIT_CLUBS, true, 1002);
  DeckCard scripted(9, GameCard::SUIT_SPADES);
  scripted.Scripted = true;
  // Two cards are left, so place 1 is the top and place 2 lies past the end. The new card brings
  // its value, suit and Scripted mark, while Shown and the power-up of the old card stay.
  EXPECT_TRUE(pile.replaceCard(scripted, 1));
  const DeckCard& card = *pile.getTopCard();
  EXPECT_EQ(card.Value, 9);
  EXPECT_EQ(card.Suit, GameCard::SUIT_SPADES);
  EXPECT_TRUE(card.Scripted && card.Shown);
  EXPECT_EQ(card.InsertedPowerup, 1002);
  EXPECT_FALSE(pile.replaceCard(scripted, 2));
  // The place is valid here; it is the card without value and suit that is refused.
  EXPECT_FALSE(pile.replaceCard(DeckCard(0, 0), 1));
}

TEST_F(DrawPileTest, PowerupsLieNeitherOnTopNorAtTheBottom) {
  // Three cards offer no place at all, and four offer just index 2. Further attempts on a full
  // pile change nothing.
  DrawDeck small = pileOf({1, 2, 3});
  small.insertPowerup(1002, 0, 50);
  EXPECT_EQ(small.numPowerups(), 0);

  DrawDeck pile = pileOf({1, 2, 3, 4});
  for (int i = 0; i < 3; ++i) pile.insertPowerup(1002, 0, 50);
  EXPECT_EQ(pile.numPowerups(), 1) << "there is room for one";
  EXPECT_EQ(pile.getCardAt(2)->InsertedPowerup, 1002);
}

TEST_F(DrawPileTest, BoughtCardsMayBringAPowerupSoon) {
  GameSettings::Plus5PowerupDropProbs = {100};  // percent
  startHole({row({"9C"}, "04")}, R"("powerup_probs":[1])");
  waitForPlay();
  refill({1, 2, 3, 4, 5, 6, 7, 8});
  board->Draw->checkAndInsertPlusFivePowerups();
  // This has to stop the test when it fails, because the search below ends only at a card with a
  // power-up.
  ASSERT_EQ(board->Draw->numPowerups(), 1);
  int place = 0;
  while (board->Draw->getCardAt(place)->InsertedPowerup < 0) ++place;
  // The top of the eight cards is index 7, so places 3 to 6 mean the second to the fifth draw from
  // now.
  EXPECT_TRUE(place >= 3 && place < 7) << place;
  refill({1});
  board->Draw->getTopCard()->InsertedPowerup = PremiumItems::ITEMID_MULLIGAN;
  // The power-up was written straight onto the card, so the pile's count has to be set by hand to
  // agree with it.
  board->Draw->setNumPowerups(1);
  EXPECT_TRUE(draw()) << "a power-up that the store doesn't take leaves its card";
}

TEST_F(DrawPileTest, HelpsMoreTheLongerItDidNot) {
  // A low random number brings help sooner: 0.5 gives every third draw, while 0.9 gives gaps of 5
  // and 4 in turn. A guarantee of 5 shortens the first gap from 5 to 4.
  const struct {
    double random;
    int guaranteed;
    std::vector<int> helpful;
  } cases[] = {
      {0.9, 0, {5, 9, 14, 18, 23}}, {0.5, 0, {3, 6, 9}}, {0.9, 5, {4, 8}},  // extra cards were bought
  };
  for (const auto& [random, guaranteed, helpful] : cases) {
    startHole({row({"9C", "9S"})});
    waitForPlay();
    EXPECT_TRUE(find("9C")->isPlayableOn(board->CurrentDiscard)) << "the first draw always helps";
    board->magicDeal.guarantee(guaranteed);
    // The fixed number comes in after the deal, so it governs only the draws that are counted.
    answerAlways(random);
    EXPECT_EQ(helpfulDraws(helpful.back()), helpful) << random << ", " << guaranteed;
  }
}

TEST_F(DrawPileTest, RepeatsNoValueUnlessTheCardIsFixed) {
  startHole({row({"9C"}, "04")});
  waitForPlay();
  // The discard is a 4, so both fours on top are passed over and stay where they are; the 2 below
  // them is drawn.
  refill({11, 2, 4, 4});
  EXPECT_TRUE(draw());
  EXPECT_EQ(board->CurrentDiscard->Value, 2);
  EXPECT_THAT(values(*board->Draw), ElementsAre(11, 4, 4));

  refill({11, 2});
  // The discard is now a 2 and so is the top card. The Scripted mark lets it through all the same.
  board->Draw->getTopCard()->Scripted = true;
  EXPECT_TRUE(draw());
  EXPECT_EQ(board->CurrentDiscard->Value, 2);
}

TEST_F(DrawPileTest, ShowsWithXRayVisionWhatComesNext) {
  GameSettings::MagicDealUnplayableProbs = {1};
  startHole({row({"9C"}, "04")});
  waitForPlay();
  PremiumItems::Item xray;
  xray.set_name(Buffs::XRAYVISION);
  Buffs::addActiveBuff(xray);
  // The 8 is the one card here that makes the 9 playable. It moves to the top for the next draw,
  // and the others keep their order.
  refill({11, 8, 6, 2, 13});
  EXPECT_TRUE(draw());
  EXPECT_EQ(board->CurrentDiscard->Value, 13) << "the card that was seen";
  EXPECT_THAT(values(*board->Draw), ElementsAre(11, 6, 2, 8)) << "the useful one is next";
}

TEST_F(DrawPileTest, TakesExtraCardsUnderneath) {
  startHole({row({"9C"}, "04")});
  waitForPlay();
  refill({3});
  // The first card given lies directly under the old pile and is drawn before the second.
  board->addCardsToDrawPile(2, {DeckCard(7, 1), DeckCard(8, 1)});
  EXPECT_THAT(values(*board->Draw), ElementsAre(8, 7, 3));
  // Taking away more than there is stops at zero instead of going below it.
  board->addCardsToDrawPile(-5);
  EXPECT_EQ(board->Draw->length(), 0);
  EXPECT_FALSE(board->DrawButton->visible);

  board->addCardsToDrawPile(5, {}, true);
  EXPECT_EQ(board->Draw->length(), 1) << "there is a card to draw at once";
  EXPECT_TRUE(board->DrawButton->visible);
  seconds(0.3);
  EXPECT_EQ(board->Draw->length(), 3);
  seconds(0.3);
  EXPECT_EQ(board->Draw->length(), 5);
}

TEST_F(DrawPileTest, TakesExtraCardsOfARealDeckFromWhatWasPlayed) {
  GameSettings::Setting52Card_Force52CardDeck = GameSettings::Setting52Card_PullPlusCardsFromDraw = true;
  startHole({row({"9C"}, "04")});
  waitForPlay();
  for (int i = 0; i < 4; ++i) EXPECT_TRUE(draw());
  const GameBoard::CardList played = board->PlayedPile;
  const int left = board->Draw->length();
  // With 0.99 the latest card that may still be taken is picked, which is index 1 here.
  answerAlways(0.99);
  board->addCardsToDrawPile(1);
  EXPECT_EQ(board->Draw->length(), left + 1);
  EXPECT_EQ(board->Draw->getCardAt(0)->Value, played[1]->Value) << "none of the last three";
  // The card moves from one pile to the other, so the played pile gets shorter by one.
  EXPECT_EQ(board->PlayedPile.size(), played.size() - 1);
}

}  // namespace
