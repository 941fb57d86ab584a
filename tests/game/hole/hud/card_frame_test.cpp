// The frame of the draw pile: its counter, the pile itself, and X-ray vision.

#include "HudTest.h"
#include "game/hole/hud/CardFrame.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortText.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

class CardFrameTest : public HudTest {
 protected:
  CardFrameTest() { prepareHole("{}"); }
  const std::shared_ptr<CardFrame>& frame() const { return board->_cardFrame; }

  // Searches depth first: a child that matches is taken before its own children are looked at, and
  // null comes back if nothing matches.
  template <class T>
  static std::shared_ptr<T> first(const VortElementContainer& in) {
    for (int i = 0; i < in.numChildren(); ++i) {
      const auto child = in.getChildAt(i);
      if (const auto found = std::dynamic_pointer_cast<T>(child)) return found;
      const auto container = std::dynamic_pointer_cast<VortElementContainer>(child);
      if (const auto found = container ? first<T>(*container) : nullptr) return found;
    }
    return nullptr;
  }
  // A hidden container hides its cards whatever their own flags say, so both are checked. The top
  // card is DrawButton, which lies outside the container.
  std::string pile() const {  // from the bottom; the last is the top card
    std::string shown;
    for (int i = 0; i < board->DrawButtonContainer->numChildren(); ++i) {
      shown += board->DrawButtonContainer->visible && board->DrawButtonContainer->getChildAt(i)->visible
                   ? '#'
                   : '.';
    }
    return shown + (board->DrawButton->visible ? '#' : '.');
  }
};

TEST_F(CardFrameTest, ShowsHowManyCardsAreLeft) {
  frame()->setCardsLeft(3);
  EXPECT_EQ(pile(), "#######") << "a pile without a limit doesn't thin";
  frame()->showCardCount();
  const auto count = first<VortText>(*frame()->front());
  const auto label = first<VortTextRendered>(*frame()->front());
  EXPECT_FALSE(label->visible) << "there is no number yet";
  // The first child beside the number is the tag for many cards; it shows from 6 cards on and
  // gives way at 5.
  const auto shownTag = [&] { return count->parent()->getChildAt(0)->visible ? "many" : "few"; };
  const struct {
    int cards;
    // The seven drawn cards thin from the bottom: 20 cards show all of them, 19 show six, the last
    // card shows the top one alone, and 0 shows none.
    std::string pile, tag;
  } cases[] = {{20, "#######", "many"}, {19, ".######", "many"}, {6, "....###", "many"},
               {5, "....###", "few"},   {1, "......#", "few"},   {0, ".......", "few"}};
  for (const auto& expected : cases) {
    frame()->setCardsLeft(expected.cards);
    EXPECT_EQ(pile(), expected.pile) << expected.cards;
    EXPECT_EQ(shownTag(), expected.tag) << expected.cards;
    EXPECT_EQ(count->getText(), std::to_string(expected.cards));
    EXPECT_TRUE(label->visible);
  }
}

TEST_F(CardFrameTest, LetsTheNextCardComeAndGo) {
  const auto card = first<GameCard>(*frame()->front());
  // With an empty pile there is no next card, so X-ray vision is on but shows nothing until a card
  // is set.
  board->Draw->setLength(0);
  frame()->activateXRayVision(true);
  EXPECT_FALSE(card->visible);

  board->Draw->addTopCard(DeckCard(7, GameCard::SUIT_HEARTS));
  frame()->setXRayCard(board->Draw->peekTopCard());
  EXPECT_EQ(card->Value, 7);
  seconds(0.5);
  // The card fades in to 0.5 over one second, so it stands at 0.25 after half of it. The pause
  // hides it and stops the cycle: the three seconds don't count, and it resumes at 0.25.
  EXPECT_NEAR(card->alpha(), 0.25, 0.01);
  frame()->xRayPause();
  seconds(3);
  EXPECT_FALSE(card->visible);
  frame()->xRayResume();
  EXPECT_TRUE(card->visible);
  EXPECT_NEAR(card->alpha(), 0.25, 0.01);
  seconds(1);
  EXPECT_EQ(card->alpha(), 0.5);
  seconds(3);
  EXPECT_EQ(card->alpha(), 0);
  seconds(3);
  EXPECT_GT(card->alpha(), 0) << "the next cycle";

  frame()->setXRayCard(nullptr);
  EXPECT_FALSE(card->visible);
  frame()->xRayPause();
  // Resuming must not bring back a card that has been taken away.
  frame()->xRayResume();
  EXPECT_FALSE(card->visible);
}

TEST_F(CardFrameTest, StartsXRayVisionWithAFlash) {
  int started = 0;
  frame()->xRayStart([&] { ++started; });
  // The flash comes first: the card shows between 2 and 2.3 seconds, and the callback follows by
  // 3.1 seconds, with the darkening gone.
  seconds(2);
  EXPECT_TRUE(board->PowerupDarken->visible);
  EXPECT_FALSE(first<GameCard>(*frame()->front())->visible);
  seconds(0.3);
  EXPECT_TRUE(first<GameCard>(*frame()->front())->visible);
  EXPECT_EQ(started, 0);
  seconds(0.8);
  EXPECT_EQ(started, 1);
  EXPECT_FALSE(board->PowerupDarken->visible) << "it would take all taps";
  // X-ray vision is already running, so there is no second flash and the callback is made before
  // the call returns.
  frame()->xRayStart([&] { ++started; });
  EXPECT_EQ(started, 2);
}

}  // namespace
