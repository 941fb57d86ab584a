/*
 * Runs card flights frame by frame, at 60 to the second, and checks where a card is at chosen
 * frames and where it ends up. A flight to a pile moves through the board's CardEffects and ends
 * in setVisibleDiscard() or returnToDrawPile(), which TestBoard records. Other tests stop a
 * movement midway or end the hole, and then check that nothing moves on or stays alive.
 */
#include "CardScene.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/cards/BlowAway.h"
#include "game/hole/cards/FlipOver.h"
#include "game/hole/cards/FlipToDiscard.h"
#include "game/hole/cards/SpinArc.h"
#include "game/hole/cards/TossUp.h"
#include "game/kit/effects/BezierTranslate.h"
#include "game/kit/effects/ObjectSpinArc.h"

namespace {

using CardFlights = CardScene;

TEST_F(CardFlights, ThrownCardLandsOnItsPile) {
  CardBoard::DECK_SCALE = 0.9;
  const auto card = addCard(300, 300);
  card->HazardType = HazardKind::WATER;
  card->setRotation(-20);
  SpinArc::spinArcToDiscard(card, board, 3, 512, 695);
  EXPECT_TRUE(card->IsDiscard);

  double highest = 300;
  // Frame 18 is halfway: x is 406 between 300 and 512, and the scale 0.95 between 1 and 0.9. The y
  // axis points down, so the highest point is the smallest y.
  for (int i = 0; i < 18; ++i) {
    frame();
    highest = std::min(highest, card->y());
  }
  EXPECT_NEAR(highest, 244.1, 0.1);
  EXPECT_NEAR(card->x(), 406, 0.01);
  EXPECT_NEAR(card->y(), 291.4, 0.01);
  EXPECT_NEAR(card->rotation(), -92, 0.01);
  EXPECT_NEAR(card->scaleX(), 0.95, 1e-9);

  frames(13);
  EXPECT_EQ(card->rotation(), 0) << "it stands upright before it lands";
  for (int i = 0; i < 6 && board->landed.empty(); ++i) frame();
  EXPECT_EQ(board->landed, std::vector{3});
  EXPECT_EQ(board->splashes, 1);
  EXPECT_EQ(card->rotation(), 0);
  EXPECT_NEAR(card->y(), 703, 8);  // settles
  frames(7);
  EXPECT_EQ(card->y(), 695);
  EXPECT_EQ(card->parent(), board->pile.get());
}

TEST_F(CardFlights, CardThatMayNotShowFallsAway) {
  board->shows = false;
  const auto thrown = addCard(300, 300), drawn = addCard(0, 0), swept = addCard(300, 300);
  SpinArc::spinArcToDiscard(thrown, board, 1, 512, 695);
  SpinArc::spinArcToDiscard(swept, board, -1, 512, 695);  // never asks for the pile
  FlipToDiscard::flipCardToDiscard(drawn, board, 2, 375, 512);
  frames(20);
  // Something else falls in place of the drawn card, which is already off the stage. It is the
  // last child here, while the thrown cards are still in flight.
  const auto falling = board->CardEffects->getChildAt(board->CardEffects->numChildren() - 1);
  EXPECT_GT(falling->y(), 700);
  EXPECT_FALSE(drawn->parent()) << "it may be shown on its pile again";
  frames(25);
  EXPECT_EQ(falling->parent(), nullptr);
  EXPECT_EQ(board->landed, (std::vector{2, 1}));
  for (const auto& card : {thrown, drawn, swept}) EXPECT_EQ(card->parent(), nullptr);
}

TEST_F(CardFlights, ThrowCanBeStopped) {
  const auto card = addCard(300, 300);
  EXPECT_FALSE(SpinArc::stopSpinArc(*card));
  SpinArc::arcTo(card, board, 600, 768);
  frames(10);
  EXPECT_TRUE(SpinArc::stopSpinArc(*card));
  const double y = card->y();
  frames(40);
  EXPECT_EQ(card->y(), y);
  EXPECT_EQ(card->parent(), board->CardEffects.get());

  SpinArc::spinArcToDiscard(card, board, 1, 512, 695);
  while (board->landed.empty()) frame();
  // Two frames after landing the card is still settling. Stopping now puts it on its final 695 at
  // once, whereas a stop in mid-flight leaves it where it was.
  frames(2);
  EXPECT_TRUE(SpinArc::stopSpinArc(*card));  // while it settles
  EXPECT_EQ(card->y(), 695);
  EXPECT_FALSE(SpinArc::stopSpinArc(*card));
}

TEST_F(CardFlights, DrawnCardTurnsFromBackToFace) {
  const auto card = make<TestCard>(7, 4);
  FlipToDiscard::flipCardToDiscard(card, board, 1, 375, 512);
  EXPECT_EQ(board->knocks, 1);
  // Looked up anew at each call, because what is seen in flight changes: first a card with Suit 0,
  // then, from the narrow moment of the turn, the drawn card itself.
  const auto inFlight = [&] {
    return std::dynamic_pointer_cast<TestCard>(board->CardEffects->getChildAt(0));
  };
  frames(8);
  EXPECT_EQ(inFlight()->Suit, 0);
  const double x = inFlight()->x();
  frames(2);
  EXPECT_EQ(inFlight(), card);
  EXPECT_GT(card->x(), x);
  EXPECT_LT(card->y(), 600);
  EXPECT_LT(card->scaleX(), 0.3);
  for (int i = 0; i < 10 && board->landed.empty(); ++i) frame();
  EXPECT_EQ(board->landed, std::vector{1});
  EXPECT_EQ(card->scaleX(), 1);
}

TEST_F(CardFlights, SecondPileReturnsFirst) {
  const auto main = addCard(465, 695), second = addCard(583, 695);
  main->Value = 2;
  second->Value = 1;
  FlipToDiscard::flipCardToDraw(second, board, 2, 280, 583, true);
  FlipToDiscard::flipCardToDraw(main, board, 1, 280, 465);
  frames(26);
  EXPECT_EQ(board->returned, (std::vector{1, 2}));
  EXPECT_TRUE(main->Facedown);
  EXPECT_EQ(board->CardEffects->numChildren(), 0);
}

TEST_F(CardFlights, TableauCardTurnsOver) {
  const auto card = addCard(0, 0);
  card->Facedown = true;
  FlipOver::flipCard(card);
  frames(3);
  EXPECT_TRUE(card->Facedown);
  EXPECT_LT(card->scaleX(), 0.75);
  frames(7);
  EXPECT_FALSE(card->Facedown);
  EXPECT_EQ(card->timesDrawn, 1);
  EXPECT_EQ(card->scaleX(), 1);
}

TEST_F(CardFlights, ThrownElementTakesItsNewLook) {
  const auto icon = addCard(100, 500);
  icon->setAlpha(0.8);
  int done = 0;
  ObjectSpinArc::arcTo(icon, 300, 500, 2, 0.5, 0, [&] { ++done; });
  frames(18);
  // Halfway again: alpha is 0.4 between 0.8 and 0, and the scale 1.5 between 1 and 2.
  EXPECT_NEAR(icon->y(), 500 - 206.1, 0.01);
  EXPECT_NEAR(icon->alpha(), 0.4, 1e-9);
  EXPECT_NEAR(icon->scaleX(), 1.5, 1e-9);
  frames(19);
  EXPECT_EQ(done, 1);
  EXPECT_NEAR(icon->x(), 300, 1e-9);
  EXPECT_NEAR(icon->y(), 500, 1e-9);
  EXPECT_EQ(icon->parent(), scene.layer.get());
}

TEST_F(CardFlights, PathCanBeHalted) {
  const auto card = addCard(0, 0);
  int done = 0;
  const auto path = make<BezierTranslate>(card, Point{100, 100}, Point{200, 0}, Point{300, 100}, 1.0, nullptr,
                                          [&] { ++done; });
  // The path puts the card on its start without waiting for a frame. At half time y is 0.25 * 100
  // + 0.5 * 0 + 0.25 * 100 = 50.
  EXPECT_EQ(card->x(), 100);
  frames(30);
  EXPECT_NEAR(card->x(), 200, 1e-6);
  EXPECT_NEAR(card->y(), 50, 1e-6);
  path->stop();
  frames(60);
  EXPECT_NEAR(card->x(), 200, 1e-6);
  // The halted second does not count, so the other half of the path is still to go.
  path->resume();
  frames(31);
  EXPECT_EQ(card->x(), 300);
  EXPECT_EQ(done, 1);
}

TEST_F(CardFlights, SweptCardsLeaveTheScreen) {
  const auto blown = addCard(500, 300), tossed = addCard(500, 300);
  BlowAway::blowAway(blown, 1);
  TossUp::tossUp(tossed, 0.5, -100);
  frames(30);
  EXPECT_NEAR(blown->x(), 500 - 512, 0.01);
  frames(32);
  EXPECT_EQ(blown->parent(), nullptr);
  EXPECT_EQ(tossed->parent(), nullptr);
  EXPECT_EQ(tossed->y(), -100);
}

// Nothing that flies may keep the board of a finished hole alive.
TEST_F(CardFlights, EndOfHoleLetsGoOfEverything) {
  // At 5 frames all three are in flight, at 20 the drawn card has landed, and at 38 the thrown one
  // has too and may still be settling.
  for (const int framesFlown : {5, 20, 38}) {
    auto thrown = addCard(300, 300), drawn = addCard(0, 0), returned = addCard(512, 695);
    const std::vector<std::weak_ptr<VortElement>> cards{thrown, drawn, returned};
    SpinArc::spinArcToDiscard(thrown, board, 1, 512, 695);
    FlipToDiscard::flipCardToDiscard(drawn, board, 2, 375, 512);
    FlipToDiscard::flipCardToDraw(returned, board, 3, 375, 512);
    frames(framesFlown);
    endHole();
    for (const auto& card : {thrown, drawn, returned}) card->removeFromParent();
    // The test and the stage let go first, so whatever still kept a card alive would be an
    // effect's own hold. A use count of 1 leaves just the scene's board.
    thrown = drawn = returned = nullptr;
    board->CardEffects->removeChildren();
    for (const auto& card : cards) EXPECT_TRUE(card.expired()) << framesFlown;
    EXPECT_EQ(board.use_count(), 1);
  }
}

}  // namespace
