// The clock of a hole.

#include "HudTest.h"
#include "game/hole/hud/TimerDisplay.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ClockTest : public HudTest {
 protected:
  // The clock belongs to the board; the fixture keeps a plain pointer to it. With 12 seconds left,
  // the mark of ten is two seconds away.
  ClockTest() {
    prepareHole("{}");
    clock = board->TimeKeeper.get();
    clock->setSecondRemaining(12);
  }
  TimerDisplay* clock;
};

TEST_F(ClockTest, WarnsAndEndsATimedHole) {
  clock->start();
  seconds(1.9);
  // Seconds are shown rounded down: 10.1 left reads as 10, and the warning waits for the mark
  // itself.
  EXPECT_EQ(clock->getSecondsRemaining(), 10);
  EXPECT_THAT(soundsPlayed(), IsEmpty());
  seconds(0.2);
  EXPECT_THAT(soundsPlayed(), ElementsAre("ten_seconds"));
  clock->addTime(1);  // over the mark again, within five seconds
  seconds(1.5);
  EXPECT_THAT(soundsPlayed(), ElementsAre("ten_seconds"));

  clock->setSecondRemaining(6);
  sound->plays.clear();
  // The countdown ticks five times before the end, and the 0.1 seconds left already read as 0.
  seconds(5.9);
  EXPECT_EQ(clock->getSecondsRemaining(), 0);
  EXPECT_FALSE(board->InLeewayPeriod);
  EXPECT_THAT(soundsPlayed(), testing::AllOf(testing::SizeIs(5), testing::Each("timed_countdown")));
  seconds(0.2);
  EXPECT_TRUE(board->InLeewayPeriod) << "the board's game over has been called";
  EXPECT_THAT(soundsPlayed(), testing::Contains("timed_countdown_last").Times(1));

  seconds(0.5);
  const double played = clock->GameClock;
  // Time added during the leeway sets the clock going again: 5 seconds less half a second reads as
  // 4.
  clock->addTime(5);
  seconds(0.5);
  EXPECT_EQ(clock->getSecondsRemaining(), 4);
  EXPECT_NEAR(clock->GameClock, played + 0.5, 0.05) << "the leeway itself doesn't count";
}

TEST_F(ClockTest, CountsOnlyPlay) {
  clock->Untimed = true;
  seconds(1);
  EXPECT_EQ(clock->GameClock, 0) << "not started";
  clock->start();
  seconds(1);
  clock->pause();
  // Pauses are counted: after two of them a single unpause() isn't enough, so the 20 seconds don't
  // count. A surplus unpause() must not offset a later pause or speed up the clock.
  clock->pause();
  clock->unpause();
  seconds(20);
  clock->unpause();
  clock->unpause();  // one too many
  seconds(1);
  EXPECT_NEAR(clock->GameClock, 2, 0.05);

  TimeMan::pause();
  seconds(3);
  TimeMan::unpause();
  clock->setBetweenRounds(true);
  seconds(5);
  // start() also ends the time between rounds. Neither the 3 seconds of the paused TimeMan nor the
  // 5 between the rounds count, so this last second takes the clock from 2 to 3.
  clock->start();
  EXPECT_FALSE(clock->BetweenRounds);
  seconds(1);
  EXPECT_NEAR(clock->GameClock, 3, 0.05);
  clock->stop();
  seconds(1);
  EXPECT_NEAR(clock->GameClock, 3, 0.05);
  // An untimed hole measures play but uses up no time, so all 12 seconds are left and no warning
  // sounds.
  EXPECT_EQ(clock->getSecondsRemaining(), 12);
  EXPECT_THAT(soundsPlayed(), IsEmpty());
}

}  // namespace
