/*
 * Runs dances, pulses, shakes and buzzes on plain objects, one frame of 1/60 second at a time, and
 * samples position, rotation and scale after each. The first cases measure the shape of a
 * movement; the later ones check that an effect puts its object back and reports its end, whether
 * it runs out, is replaced, is stopped by the end of the hole or loses its object.
 */
#include <cmath>

#include "EffectScene.h"
#include "game/hole/HoleTime.h"
#include "game/kit/effects/Buzz.h"
#include "game/kit/effects/Dance.h"
#include "game/kit/effects/Pulse.h"
#include "game/kit/effects/Resting.h"
#include "game/kit/effects/Shake.h"

namespace {

using LoopingEffects = EffectScene;

TEST_F(LoopingEffects, DanceRocksTwiceToEachSide) {
  const auto card = addObject(0, 0);
  card->setRotation(10);
  const auto dance = Dance::dance(card);
  std::vector<int> tilts;  // the far end of each
  double last = 0, before = 0;
  for (int i = 0; i < 170; ++i) {
    frame();
    const double tilt = card->rotation() - 10;
    // Finds a peak one frame late: with tilts of 2, 4, 3 the reading of 3 shows that 4 was the far
    // end. Tilts of 1 or less are ignored.
    if (std::abs(last) > std::abs(tilt) && std::abs(last) >= std::abs(before) && std::abs(last) > 1) {
      tilts.push_back(static_cast<int>(std::round(last)));
    }
    before = last;
    last = tilt;
  }
  EXPECT_EQ(tilts, (std::vector{-4, -4, 4, 4, -4, -4, 4, 4}));

  // Stopping may take some frames, as the card has to come back to exactly 10.
  dance->stop();
  for (int i = 0; i < 20 && !dance->Done; ++i) frame();
  EXPECT_TRUE(dance->Done);
  EXPECT_EQ(card->rotation(), 10);
}

TEST_F(LoopingEffects, PulseSwellsTwiceAndRests) {
  const auto card = addObject(0, 0);
  Pulse::pulse(card, 1.1, EffectBase::FOREVER, 0.9, 2);
  int swells = 0, restingFrames = 0;
  bool isSwollen = false;
  for (int i = 0; i < 70; ++i) {
    frame();
    EXPECT_LE(card->scaleY(), 1.1 + 1e-9);
    const bool swells_ = card->scaleX() > 1.05;
    // Counts only the frame in which the scale rises past 1.05, the middle of the swell.
    swells += swells_ && !isSwollen;
    isSwollen = swells_;
    restingFrames += card->scaleX() == 1;
  }
  EXPECT_EQ(swells, 2);
  // A rest of 0.9 seconds is 54 frames, which leaves about 16 of the 70 for the two swells.
  EXPECT_NEAR(restingFrames, 54, 3);
}

TEST_F(LoopingEffects, EndWhereAnObjectBelongsIfItKnows) {
  struct Card : VortElementContainer, Resting {
    // Knows its place for x only; for other properties the effect has to use the value it found at
    // its start.
    std::optional<double> atRest(std::string_view property) const override {
      return property == "x" ? std::optional(100.0) : std::nullopt;
    }
  };
  const auto card = make<Card>();
  card->setX(130);  // something is moving it
  card->setY(50);
  const auto shake = Shake::shake(card, 0, 4, 0.1);
  for (int i = 0; i < 20 && !shake->Done; ++i) frame();
  // Not 130, which was only a point on the way.
  EXPECT_EQ(card->x(), 100);
  EXPECT_EQ(card->y(), 50);
}

TEST_F(LoopingEffects, ShakeSwingsInItsDirection) {
  const auto card = addObject(100, 50);
  Shake::shake(card, M_PI / 2, 4, 0.2);
  double top = 50, bottom = 50;
  for (int i = 0; i < 14; ++i) {
    frame();
    top = std::min(top, card->y());
    bottom = std::max(bottom, card->y());
    EXPECT_NEAR(card->x(), 100, 1e-9);
  }
  // Frames rarely fall exactly on a peak, hence the tolerance. The shake lasts 12 frames, so after
  // 14 it is over.
  EXPECT_NEAR(top, 46, 0.6);
  EXPECT_NEAR(bottom, 54, 0.6);
  EXPECT_EQ(card->y(), 50);
}

// Whatever ends an effect, its object is as before; only the clean-up at the end of a hole tells nobody.
TEST_F(LoopingEffects, PutTheirObjectBack) {
  using Start = std::shared_ptr<EffectBase> (*)(const std::shared_ptr<SceneNode>&, const Callback<>&);
  const Start starts[] = {
      [](const auto& o, const auto& done) -> std::shared_ptr<EffectBase> {
        return Dance::dance(o, 12, 0.5, done);
      },
      [](const auto& o, const auto& done) -> std::shared_ptr<EffectBase> {
        return Buzz::buzz(o, 4, 0.5, 0.1, done);
      },
      [](const auto& o, const auto& done) -> std::shared_ptr<EffectBase> {
        return Pulse::pulse(o, 2, 0.5, 0.3, 2, done);
      },
  };
  for (const Start start : starts) {
    SCOPED_TRACE(&start - starts);
    // Fractions that a double holds exactly: rounding to whole pixels would show, and exact
    // comparison works.
    const auto card = addObject(100.5, 50.25);
    const auto place = [&] { return std::vector{card->x(), card->y(), card->rotation(), card->scaleX()}; };
    const auto atRest = place();
    int done = 0;
    const Callback<> count = [&] { ++done; };

    start(card, count);
    frames(7);
    EXPECT_NE(place(), atRest);
    // The first must put the card back before the second notes its place, or the card would end up
    // displaced.
    start(card, count);  // ends the first
    EXPECT_EQ(done, 1);
    EXPECT_EQ(place(), atRest);
    frames(31);  // its time is over
    EXPECT_EQ(done, 2);
    EXPECT_EQ(place(), atRest);

    // Now the hole owns the effect, so endHole puts the card back but the count stays at 2.
    HoleTime::own(start(card, count));
    frames(7);
    endHole();
    EXPECT_EQ(done, 2);
    EXPECT_EQ(place(), atRest);
  }
}

TEST_F(LoopingEffects, EndWithTheirObject) {
  auto card = make<VortElementContainer>();
  int done = 0;
  const Callback<> count = [&] { ++done; };
  Dance::dance(card, 4, EffectBase::FOREVER, count);
  // The effect must not keep the card alive, and as it runs forever only the loss of the card can
  // end it.
  card.reset();
  frame();
  EXPECT_EQ(done, 1);
  // Without an object there is no effect, but the callback still comes at once.
  EXPECT_EQ(Buzz::buzz(nullptr, 4, 1, 1, count), nullptr);
  EXPECT_EQ(done, 2);
}

}  // namespace
