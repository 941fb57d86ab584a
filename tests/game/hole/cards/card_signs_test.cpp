/*
 * Checks the conversion of a card to another value and the score that floats up over the table.
 * The fixtures put small plain textures and a one-character font into static fields and clear them
 * at the end, as these outlive the test. The conversion tests stop the effect at several stages
 * and look for leftovers; the score tests follow position, alpha and visibility.
 */
#include "CardScene.h"
#include "game/hole/cards/ConvertCard.h"
#include "game/hole/cards/FloatingScore.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/Textures.h"
#include "renderer/VortFont.h"

namespace {

struct Conversions : CardScene {
  Conversions() {
    CardImages::CardBackTexture = columns(80, 100, {0xFFFF0000});
    Textures::SquareMask = columns(32, 32, {0xFFFFFFFF});
  }
  ~Conversions() override {
    CardImages::CardBackTexture = nullptr;
    Textures::SquareMask = nullptr;
  }
};

TEST_F(Conversions, EndAtOnceWhenStopped) {
  constexpr int Bouncing = 10, BeforeWipe = 30, Wiping = 45, Over = 75;
  struct Case {
    int frames;
    bool force;
    int value;  // 7 before, 3 after
    bool facedown;
  };
  // In the first two stages a plain stop leaves the 7, while force brings the 3 at once, still
  // face down. From the wipe on, the 3 is in place and face up, forced or not.
  const Case cases[] = {{Bouncing, false, 7, true},  {Bouncing, true, 3, true}, {BeforeWipe, false, 7, true},
                        {BeforeWipe, true, 3, true}, {Wiping, false, 3, false}, {Wiping, true, 3, false},
                        {Over, false, 3, false}};
  for (const Case& expected : cases) {
    SCOPED_TRACE(&expected - cases);
    const auto card = addCard(300, 300);
    card->Facedown = true;
    int done = 0;
    ConvertCard::convertCard(card, 3, 5, true, 0.5, 0, [&] { ++done; });
    frames(expected.frames);
    EXPECT_EQ(done, expected.frames == Over);
    EXPECT_EQ(card->numChildren() > 0, expected.frames == Wiping);  // old face and its mask
    ConvertCard::stopConvert(*card, expected.force);
    // Stopping reports the end at once, but an end that has already been reported is not repeated.
    EXPECT_EQ(done, 1);
    EXPECT_EQ(card->Value, expected.value);
    EXPECT_EQ(card->Facedown, expected.facedown);
    EXPECT_EQ(card->numChildren(), 0);
    EXPECT_EQ((Point{card->scaleX(), card->scaleY()}), (Point{1, 1}));
    frames(80);
    EXPECT_EQ(card->Value, expected.value);
  }
}

TEST_F(Conversions, LeaveACardThatWasTurningOverAtItsSize) {
  const auto card = addCard(300, 300);
  // A width caught in the middle of a turn must not become the size the card returns to.
  card->setScaleX(0.3);
  ConvertCard::convertCard(card, 3, 5, true, 0.5, 0, nullptr);
  frames(80);
  EXPECT_EQ((Point{card->scaleX(), card->scaleY()}), (Point{1, 1}));
}

TEST_F(Conversions, StopTogether) {
  const auto first = addCard(300, 300), second = addCard(400, 300);
  std::string ended;
  ConvertCard::convertCard(first, 3, 5, true, 0.5, 0, [&] { ended += "first "; });
  ConvertCard::convertCard(second, 3, 5, true, 0.5, 0.3, [&] { ended += "second "; });
  frames(5);
  ConvertCard::stopAll();
  // The second still waits out its delay of 0.3 after five frames and is ended all the same.
  EXPECT_EQ(ended, "second first ");
  EXPECT_EQ(TimeMan::pendingCallCount() + TimeMan::frameListenerCount(), 0);
}

struct Scores : CardScene {
  Scores() {
    const auto font = make<VortFont>();
    font->addCharacter("1", columns(20, 30, {0xFFFFFFFF}));
    Textures::FloatingScoreFont = Textures::FloatingClearStackFont = font;
  }
  ~Scores() override { Textures::FloatingScoreFont = Textures::FloatingClearStackFont = nullptr; }

  std::shared_ptr<VortElement> add(int type, double x) {
    FloatingScore::add(111, type, *scene.layer, x, 300);  // 60 units wide
    return scene.layer->getChildAt(scene.layer->numChildren() - 1);
  }
};

TEST_F(Scores, StayOnTheScreen) {
  // A score 60 wide keeps 5 units from the edge: 30 + 5 = 35 on the left, and 989 + 35 = 1024 on
  // the right. 500.9 loses its fraction.
  for (const auto& [x, shownAt] : {std::pair(500.9, 500), {1000.0, 989}, {3.0, 35}, {-50.0, 35}}) {
    EXPECT_EQ(add(FloatingScore::FLOATING_SCORE_CLEAR_CARD, x)->x(), shownAt);
  }
}

TEST_F(Scores, RiseAndFade) {
  const auto card = add(FloatingScore::FLOATING_SCORE_CLEAR_CARD, 500);
  const auto stack = add(FloatingScore::FLOATING_SCORE_CLEAR_STACK, 500);
  // The stack's score is hidden at first and comes up later. The card's is gone after 55 frames,
  // the stack's after 100.
  frames(9);
  EXPECT_EQ(card->alpha(), 1);
  EXPECT_FALSE(stack->visible);
  frames(40);
  EXPECT_NEAR(card->y(), 230, 12);
  EXPECT_TRUE(stack->visible);
  frames(6);
  EXPECT_EQ(card->parent(), nullptr);
  frames(45);
  EXPECT_EQ(stack->parent(), nullptr);
  EXPECT_EQ(stack->y(), 240);
}

}  // namespace
