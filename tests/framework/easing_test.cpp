/*
 * Checks the easing curves by themselves and then the tweens that apply them to a shape. The
 * tweens run on `TimeMan`, so the fixture's `Stepping` moves them frame by frame at 60 a second.
 */
#include <gtest/gtest.h>

#include "Stepping.h"
#include "framework/easing/GenericEaserStepProp.h"
#include "platform/display/Shape.h"

namespace {

TEST(Easers, FollowTheirCurves) {
  struct Case {
    Easer easer;
    double quarter, half, threeQuarters, end;
  };
  // Each row gives the curve at a quarter, a half, three quarters and the end. `POWERIN` is the
  // square, 0.25 * 0.25 = 0.0625; `BACK` overshoots 1 and returns; `WAVE` ends where it began, at
  // 0.
  const Case cases[] = {
      {GenericEaser::LINEAR, 0.25, 0.5, 0.75, 1},
      {GenericEaser::ACCEL, 0.083333, 0.333333, 0.666667, 1},
      {GenericEaser::DEACCEL, 0.333333, 0.666667, 0.916667, 1},
      {GenericEaser::ACCELDEACCEL, 0.125, 0.5, 0.875, 1},
      {GenericEaser::POWERIN, 0.0625, 0.25, 0.5625, 1},
      {GenericEaser::POWEROUT, 0.4375, 0.75, 0.9375, 1},
      {GenericEaser::POWERINOUT, 0.125, 0.5, 0.875, 1},
      {GenericEaser::SINE, 0.146447, 0.5, 0.853553, 1},
      {GenericEaser::BACK, 0.817410, 1.087697, 1.064137, 1},
      {GenericEaser::BACKIN, -0.064137, -0.087698, 0.182590, 1},
      {GenericEaser::BOUNCE, 0.472656, 0.765625, 0.972656, 1},
      {GenericEaser::ELASTIC, 0.911612, 1.015625, 1.005524, 1},
      {GenericEaser::WAVE, 0.707107, 1, 0.707107, 0},
  };
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    SCOPED_TRACE(i);
    EXPECT_NEAR(cases[i].easer->ease(0), 0, 1e-6);
    EXPECT_NEAR(cases[i].easer->ease(0.25), cases[i].quarter, 1e-6);
    EXPECT_NEAR(cases[i].easer->ease(0.5), cases[i].half, 1e-6);
    EXPECT_NEAR(cases[i].easer->ease(0.75), cases[i].threeQuarters, 1e-6);
    EXPECT_NEAR(cases[i].easer->ease(1), cases[i].end, 1e-6);
  }
}

struct Tweens : testing::Test {
  // The shape must be on the stage, as a tween ends at once for a target that isn't.
  Tweens() { time.display.root()->addChild(shape); }
  Stepping time;
  std::shared_ptr<Shape> shape = make<Shape>();
};

TEST_F(Tweens, ScaleBounceTakesFourSteps) {
  int done = 0;
  GenericEaser::scaleBounce(shape, 1.1, 0.4, [&] { ++done; });
  // Each of the four steps ends 7 frames after the one before, so the callback comes in frame 28.
  // Frame 1 is a sixth of the way to 1.1.
  const std::pair<int, double> expected[] = {{1, 1.0167}, {7, 1.1}, {14, 1.025}, {21, 1.05}, {28, 1}};
  int frame = 0;
  for (const auto& [at, scale] : expected) {
    EXPECT_EQ(done, 0);
    for (; frame < at; ++frame) time.frame();
    EXPECT_NEAR(shape->scaleX(), scale, 1e-4) << at;
    EXPECT_NEAR(shape->scaleY(), scale, 1e-4) << at;
  }
  EXPECT_EQ(done, 1);
}

TEST_F(Tweens, EndAtOnceOffTheStage) {
  const auto lost = make<Shape>();
  bool done = false;
  GenericEaser::translateTo(lost, 100, 50, 3, nullptr, [&] { done = true; });
  time.frame();
  EXPECT_TRUE(done);
  // The end value is set although the 3 s haven't passed.
  EXPECT_EQ(lost->x(), 100);
}

TEST_F(Tweens, TurnTheShorterWay) {
  const auto tween = GenericEaser::ease(shape, 1)->addRotation(170, -170);
  time.frames(30);
  // The way leads over 180, 20 degrees in all, and is half done after 30 frames. `abs` accepts
  // -180 too.
  EXPECT_NEAR(std::abs(shape->rotation()), 180, 0.5);
  tween->terminate();
  time.frames(60);
  EXPECT_NEAR(std::abs(shape->rotation()), 180, 0.5) << "left where it was";
}

TEST_F(Tweens, AnEndMayDropItsTargetAndStartAnother) {
  std::weak_ptr<Shape> watched = shape;
  GenericEaser::fadeOut(
      shape, 0.1, [this] { shape.reset(); }, true);
  time.frames(8);
  // Expires only if the tween and the display tree have let go of the shape as well.
  EXPECT_TRUE(watched.expired());
  EXPECT_EQ(TimeMan::frameListenerCount(), 0);
}

TEST_F(Tweens, RepeatCarriesTheOvershoot) {
  const auto tween = GenericEaser::ease(shape, 0.1)->addProp("x", 0, 60);
  tween->Repeat = true;
  time.frames(9);  // 0.15 s
  // One run of 0.1 s and half of the next: 60 * 0.5 = 30.
  EXPECT_NEAR(shape->x(), 30, 1e-6);
}

}  // namespace
