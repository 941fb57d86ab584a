// The discard piles, and taking back a move.

#include "BoardTest.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/board/FlawlessMode.h"
#include "renderer/elements/VortTarget.h"

namespace {

TEST_F(BoardTest, TakesBackThePointsOfAPlayOnce) {
  startHole({row({"5C", "6S", "7D", "8H", "11H"}, "04")});
  waitForPlay();
  EXPECT_TRUE(play("5C"));
  EXPECT_TRUE(play("6S"));
  // Nothing covers these cards, so each brings 100 + 200; the second adds 25 for a drive of 1.
  EXPECT_EQ(score(), 300 + 325);
  ASSERT_TRUE(board->canMulliganLastCard());
  board->mulliganLastCard();
  EXPECT_EQ(score(), 300);
  EXPECT_EQ(board->Longdrive->getCurrentDrive(), 1);
  EXPECT_EQ(board->CardsOnBoard, 4);
  EXPECT_EQ(board->CurrentDiscard->Value, 5);
  EXPECT_FALSE(board->canMulliganLastCard());
  // The one move has been spent, so this second call must change nothing.
  board->mulliganLastCard();
  EXPECT_EQ(score(), 300);

  seconds(1);
  EXPECT_EQ(board->VisibleDiscard, board->CurrentDiscard) << "though it had not landed yet";
  EXPECT_EQ(board->VisibleDiscard->rotation(), 0);
  EXPECT_EQ(find("6S")->x(), 200);
  EXPECT_TRUE(play("6S"));
  EXPECT_EQ(score(), 300 + 325);

  EXPECT_TRUE(play("7D") && play("8H"));
  // Takes back the 8H while the 7D may still be flying, so the 7 must end up on show and not the 6
  // before it.
  board->mulliganLastCard();
  seconds(1);
  EXPECT_EQ(board->VisibleDiscard->Value, 7) << "though an older card has landed since";
}

TEST_F(BoardTest, ACardThatComesBackCoversOthersAgain) {
  // The "2" puts the 5C on the 6H, which is dealt face down. The queen is there so that the
  // tableau is not cleared when both have been played.
  startHole({placed({{"12D", 600, 300}, {"6H", 300, 300, "N", "2", "", false}, {"5C", 300, 340}})});
  waitForPlay();
  const auto below = find("6H");
  EXPECT_TRUE(below->Facedown);
  EXPECT_TRUE(play("5C"));
  seconds(1);
  EXPECT_TRUE(!below->Facedown && below->Clickable);
  board->mulliganLastCard();
  seconds(1);
  EXPECT_TRUE(below->Facedown && !below->Clickable);
  EXPECT_TRUE(play("5C"));
  // A few frames only, so that the 6H is clicked in the middle of its turn.
  frames(3);
  EXPECT_TRUE(play("6H")) << "while it turns over";
  seconds(1);
  board->mulliganLastCard();
  seconds(1);
  expectCardsAtRest();
}

TEST_F(BoardTest, TakesBackADraw) {
  startHole({row({"9C"}, "04 02 11")});
  waitForPlay();
  const int left = board->Draw->length();
  EXPECT_TRUE(draw());
  // The second round takes back the draw that ended the first, after it has had a second to land.
  for (const double pause : {0.0, 1.0}) {  // still in flight, and landed
    seconds(pause);
    board->mulliganLastCard();
    EXPECT_FALSE(draw()) << "while the card is on its way";
    seconds(1);
    EXPECT_EQ(board->CurrentDiscard->Value, 4);
    EXPECT_EQ(board->VisibleDiscard, board->CurrentDiscard);
    EXPECT_TRUE(board->VisibleDiscard->onStage());
    EXPECT_EQ(board->Draw->length(), left);
    EXPECT_TRUE(draw());
    EXPECT_EQ(board->CurrentDiscard->Value, 2) << "the player has seen it: it stays";
  }
}

TEST_F(BoardTest, ShowsTheCardUnderAMoveThatWasTakenBackAtOnce) {
  startHole({row({"9C"}, "04 02 11")});
  waitForPlay();
  EXPECT_TRUE(draw());
  EXPECT_TRUE(draw());
  // The draws brought the 2 and then the 11; only the 11 goes back.
  board->mulliganLastCard();
  seconds(1);
  EXPECT_EQ(board->CurrentDiscard->Value, 2);
  EXPECT_EQ(board->VisibleDiscard, board->CurrentDiscard);
  EXPECT_TRUE(board->VisibleDiscard->onStage());
}

TEST_F(BoardTest, TheNewestCardStaysOnTopWhateverLandsFirst) {
  startHole({row({"5C", "6S", "9H"}, "04")});
  waitForPlay();
  // Made by hand and not dealt, so that the test alone decides when each counts as landed.
  const auto older = make<GameCard>(7, GameCard::SUIT_CLUBS), newer = make<GameCard>(8, GameCard::SUIT_CLUBS);
  const int olderIndex = board->setDiscard(older), newerIndex = board->setDiscard(newer);
  EXPECT_FALSE(board->setVisibleDiscard(newer, newerIndex)) << "it is no discard yet";
  older->setDiscarded(true);
  newer->setDiscarded(true);
  EXPECT_TRUE(board->setVisibleDiscard(newer, newerIndex));
  // Its index is lower than that of the card on show, so landing late must not bring it to the
  // top.
  EXPECT_FALSE(board->setVisibleDiscard(older, olderIndex));
  EXPECT_EQ(board->VisibleDiscard, newer);
}

class DoubleDealTest : public BoardTest {
 protected:
  void startDoubleDeal(const std::vector<std::string>& cards) {
    GameSettings::UnlockFlawlessAtHole = 0;
    // With both triggers at 1 a single play opens the second pile. The settings are static; the
    // fixture's constructor restores them for the next test.
    GameSettings::FlawlessTrigger = GameSettings::SuperFlawlessTrigger = 1;
    startHole({row(cards, "04 13 12 11 10")});
    waitForPlay();
    // The first card must fit on the 4 that lies open.
    EXPECT_TRUE(play(cards.front()));
  }
  static bool takesTaps() {
    return KestrinTarvo::GameStage->taps.isOpen() && !FlawlessMode::getSuperFlawlessAnimating();
  }
};

TEST_F(DoubleDealTest, AMulliganReturnsWhatTheDrawDealt) {
  startDoubleDeal({"5C", "8D"});
  // Long enough for the opening of the second pile, during which taps are shut.
  seconds(4.2);
  // A negative number removes cards: with five in the pile it is -4, and one is left. The draw
  // then has a single card for two piles, and taking it back must return one, not two.
  board->addCardsToDrawPile(1 - board->Draw->length());
  seconds(5);
  ASSERT_EQ(board->Draw->length(), 1);
  EXPECT_TRUE(draw());
  seconds(1);
  board->mulliganLastCard();
  seconds(1);
  EXPECT_EQ(board->Draw->length(), 1);
}

TEST_F(DoubleDealTest, OpensASecondPileForALongFlawlessRun) {
  startDoubleDeal({"5C", "6S", "1H", "8D"});
  EXPECT_FALSE(takesTaps());
  seconds(4.2);
  EXPECT_TRUE(takesTaps());
  EXPECT_TRUE(board->DoubleDeal);
  EXPECT_EQ(board->DrawHitArea->x(), board->DrawButtonContainer->x()) << "the pile is where it is tapped";
  ASSERT_TRUE(board->VisibleDiscard && board->VisibleDiscard2);
  // The 4 was the first discard, so the 13 is the next card from the pile.
  EXPECT_EQ(board->VisibleDiscard2->Value, 13);
  EXPECT_EQ(board->VisibleDiscard2->y(), GameBoard::DECK_Y);
  // An ace fits on a king, while the 5 on the first pile would refuse it.
  EXPECT_TRUE(play("1H")) << "on the second pile";
  EXPECT_TRUE(play("6S")) << "on the first";
  seconds(1);
  EXPECT_EQ(board->VisibleDiscard2->Value, 1);

  const int left = board->Draw->length(), draws = board->Minilog.NumCardsDrawn;
  EXPECT_TRUE(draw());
  // Two cards leave the pile, one for each discard, yet the log counts a single draw.
  EXPECT_EQ(board->Draw->length(), left - 2);
  EXPECT_EQ(board->Minilog.NumCardsDrawn, draws + 1);
  const int first = board->CurrentDiscard->Value, second = board->CurrentDiscard2->Value;
  seconds(1);
  board->mulliganLastCard();
  seconds(1);
  EXPECT_EQ(board->CurrentDiscard->Value, 6);
  EXPECT_EQ(board->CurrentDiscard2->Value, 1);
  ASSERT_EQ(board->Draw->length(), left);
  // The cards go back in the order they were drawn, so the same draw would deal them again. Places
  // count from the bottom: the top is left - 1, the card below it left - 2.
  EXPECT_EQ(board->Draw->getTopCard()->Value, first);
  EXPECT_EQ(board->Draw->getCardAt(left - 2)->Value, second);

  // The piles show 6 and 1, so the 8 fits neither. The miss ends the flawless run and closes the
  // second pile.
  EXPECT_FALSE(play("8D"));
  EXPECT_FALSE(board->DoubleDeal || FlawlessMode::isFlawlessOrSuperFlawless());
  seconds(1);
  EXPECT_EQ(board->VisibleDiscard->x(), GameBoard::DISCARD_X);
  EXPECT_FALSE(board->VisibleDiscard2);
}

TEST_F(DoubleDealTest, LeavesTheNextHolePlayable) {
  // Three moments within the 4.2 seconds that the other tests wait for the opening, so the hole is
  // left while taps are still shut.
  for (const double moment : {0.3, 1.8, 3.0}) {
    startDoubleDeal({"5C", "6S"});
    seconds(moment);
    board->exitGame(false);
    EXPECT_TRUE(takesTaps()) << moment;
  }
  // Turns the second pile off, so that the play below cannot shut the taps by opening it again.
  GameSettings::SuperFlawlessTrigger = FlawlessMode::NEVER;
  startHole({row({"5C", "6S"}, "04")});
  waitForPlay();
  EXPECT_TRUE(play("5C"));
  EXPECT_TRUE(takesTaps());
}

}  // namespace
