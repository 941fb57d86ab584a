/*
 * Checks the frame clock's delayed calls, resume calls and listeners by stepping it one frame at a
 * time. A `Stepping` comes first in each test, because it installs the clock and initialises
 * `TimeMan`, whose state is static, and initialises it again when it goes. Delays are in seconds
 * and a step is a sixtieth of a second unless a test says otherwise, so 0.1 is 6 frames. Many
 * tests run a frame or more beyond that, to be clear of rounding.
 */
#include "framework/TimeMan.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

#include "Stepping.h"
#include "platform/display/TextField.h"

namespace {

struct Listening : Object {
  void call() { ++calls; }
  void callAndSchedule() {
    ++calls;
    // A delay of 0 set from within a running call, to see whether it still runs in the same pass.
    TimeMan::callAfter(bind(&Listening::call), 0);
  }
  void clear() {
    ++calls;
    TimeMan::clearAllCalls();
  }
  void fail(UpdateEvent&) {
    ++calls;
    throw std::runtime_error("broken");
  }
  int calls = 0;
};

TEST(TimeMan, CallsFallDueInTheFrameThatReachesThem) {
  // Both turns move the clock by 16.7 ms a frame. At a rate of 30 the call still comes in frame
  // 31, after some 517 ms, so game time counts frames of the display's rate and not the clock.
  for (const auto& [rate, frames] : {std::pair(60, 60), std::pair(30, 31)}) {
    Stepping time(rate);
    const auto listening = make<Listening>();
    TimeMan::callAfter(listening->bind(&Listening::call), 1);
    time.frames(frames - 1);
    EXPECT_EQ(listening->calls, 0) << rate;
    time.frame();
    EXPECT_EQ(listening->calls, 1) << rate;
  }
}

TEST(TimeMan, SchedulingAgainReplacesAndNegativeDelaysCancel) {
  Stepping time;
  const auto listening = make<Listening>();
  const Callback<> call = listening->bind(&Listening::call);
  TimeMan::callAfter(call, 0.05);
  // The same callback replaces its earlier entry: the 0.05 would have run in about 3 frames, the
  // 0.5 needs 30, so 10 frames bring nothing.
  TimeMan::callAfter(call, 0.5);
  time.frames(10);
  EXPECT_EQ(listening->calls, 0);
  TimeMan::callAfter(call, -1);
  time.frames(60);
  EXPECT_EQ(listening->calls, 0);
  TimeMan::callAfter(call, 0.1, 3);
  time.frames(60);
  EXPECT_EQ(listening->calls, 3);
  EXPECT_EQ(TimeMan::pendingCallCount(), 0);
}

TEST(TimeMan, NewestFirstAmongEqualsAndZeroDelaysInTheSamePass) {
  Stepping time;
  std::string order;
  TimeMan::callAfter([&] { order += "a"; }, 0.1);
  TimeMan::callAfter([&] { order += "b"; }, 0.1);
  time.frames(7);
  EXPECT_EQ(order, "ba");

  const auto listening = make<Listening>();
  TimeMan::callAfter(listening->bind(&Listening::callAndSchedule), 0);
  time.frame();
  // One run of `callAndSchedule` and one of the `call` it set, both within a single frame.
  EXPECT_EQ(listening->calls, 2);

  TimeMan::callAfter(listening->bind(&Listening::call), 0, 0);  // endless without a period: once a frame
  time.frames(5);
  EXPECT_EQ(listening->calls, 7);
}

TEST(TimeMan, APauseStopsGameTimeOnly) {
  Stepping time;
  int ideal = 0, real = 0, next = 0;
  TimeMan::callAfter([&] { ++ideal; }, 0.1);
  TimeMan::callAfter([&] { ++real; }, 1, 0, true);
  TimeMan::callAfterNextFrame([&] { ++next; });
  TimeMan::pause();
  // Pauses don't add up: the single `unpause` below ends both.
  TimeMan::pause();
  time.frames(2);
  EXPECT_EQ(next, 0);
  time.frame();
  EXPECT_EQ(next, 1);
  time.frame(10000);
  // Three frames of 16.7 ms and one of 10000 make 10050 ms, so the period of 1 s has passed ten
  // times. Real time goes on through the pause, and the late frame makes up for all of them.
  EXPECT_EQ(real, 10) << "one run for every period missed";
  EXPECT_EQ(ideal, 0);
  TimeMan::unpause();
  time.frames(7);
  EXPECT_EQ(ideal, 1);
}

TEST(TimeMan, ResumeCallsRunTwoFramesAfterTheUnpause) {
  Stepping time;
  const auto listening = make<Listening>();
  const Callback<> call = listening->bind(&Listening::call);
  TimeMan::pause();
  TimeMan::callOnResume(call);
  // Registered twice, but run once.
  TimeMan::callOnResume(call);
  time.frames(5);
  TimeMan::unpause();
  time.frame();
  EXPECT_EQ(listening->calls, 0);
  time.frames(5);
  EXPECT_EQ(listening->calls, 1);
}

TEST(TimeMan, TheEndOfAHoleEndsWhatItHasStartedAndNothingElse) {
  Stepping time;
  using Lifetime = TimeMan::Lifetime;
  int hole = 0, program = 0;
  for (const auto& [lifetime, count] :
       {std::pair(Lifetime::Hole, &hole), std::pair(Lifetime::Program, &program)}) {
    // Copies the pointer, as the loop's own binding ends with each turn while the callbacks live
    // on.
    const auto add = [count = count] { ++*count; };
    TimeMan::callAfter(add, 0.05, 1, false, lifetime);
    TimeMan::callAfter(add, 0.05, 1, true, lifetime);
    TimeMan::callAfterNextFrame(add, lifetime);
    TimeMan::frameListen(add, false, lifetime);
    TimeMan::frameListen(add, true, lifetime);
    TimeMan::addEventListener(UpdateEvent::UPDATE, add, lifetime);
  }
  TimeMan::callOnResume([&] { ++program; });
  TimeMan::addEventListener(
      "clear", [&](Event&) { TimeMan::callAfter([&] { ++program; }, 0); }, Lifetime::Hole);
  // The hole's "clear" listener schedules a call while the clearing goes on, and that call
  // survives it.
  TimeMan::clearAllCalls();
  TimeMan::clearAllListeners();
  TimeMan::unpause();
  time.frames(7);
  EXPECT_EQ(hole, 0);
  // Three single calls, three listeners over 7 frames, the resume call and the one scheduled on
  // "clear": 3 + 21 + 1 + 1 = 26.
  EXPECT_EQ(program, 3 + 3 * 7 + 1 + 1);
  TimeMan::clearAllCalls();
  time.frame();
  EXPECT_EQ(program, 3 + 3 * 8 + 1 + 1) << "the first hole's listener has gone with it";
}

TEST(TimeMan, AClearEndsTheRepeatingCallThatRunsIt) {
  Stepping time;
  const auto listening = make<Listening>();
  TimeMan::callAfter(listening->bind(&Listening::clear), 0.1, 0, false, TimeMan::Lifetime::Hole);
  time.frames(60);
  // Without the clear, a period of 0.1 s would give about ten runs in these 60 frames.
  EXPECT_EQ(listening->calls, 1);
}

TEST(TimeMan, TheFrameRateIsThatOfThePictures) {
  Stepping time;
  const auto display = std::make_shared<Display>(1024, 768);
  Platform::the().display = display;
  TimeMan::FPSDisplay = make<TextField>();
  for (int step = 0; step < 61;
       ++step) {  // at 20 pictures a second, two steps of three make up for lost time
    // Only steps 2, 5, 8 and so on are seen: 20 of the first 60, which make up one second.
    display->isUnseenStep = step % 3 != 2;
    time.frame();
  }
  EXPECT_EQ(TimeMan::FPSDisplay->text(), "20");
  // Both are global and would otherwise reach into the next test.
  TimeMan::FPSDisplay.reset();
  Platform::the().display.reset();
}

TEST(TimeMan, AListenerThatThrowsIsDroppedAndTheOthersGoOn) {
  Stepping time;
  const auto listening = make<Listening>();
  int others = 0, named = 0;
  TimeMan::frameListen(listening->bind(&Listening::fail));
  TimeMan::frameListen([&](UpdateEvent&) { ++others; });
  TimeMan::addEventListener(UpdateEvent::UPDATE, [](Event&) { throw std::runtime_error("broken"); });
  TimeMan::addEventListener(UpdateEvent::UPDATE, [&](Event&) { ++named; });
  time.frames(3);
  // The listener that threw isn't called in the second and third frame, while its neighbours get
  // all three.
  EXPECT_EQ(listening->calls, 1);
  EXPECT_EQ(others, 3);
  EXPECT_EQ(named, 3);
}

// What a hole has started may be the last to hold somebody, who calls for others as he goes.
TEST(TimeMan, WhoGoesWithAHolesCallsMayScheduleOthers) {
  struct LastWords : Object {
    explicit LastWords(int& heard) : heard(heard) {}
    ~LastWords() override {
      // Captures the counter itself and not `this`, because the object is gone by the time the
      // call runs.
      TimeMan::callAfter([&heard = heard] { ++heard; }, 0);
      TimeMan::callAfterNextFrame([&heard = heard] { ++heard; });
      TimeMan::addEventListener(UpdateEvent::UPDATE, [&heard = heard] { ++heard; });
    }
    void call() { ADD_FAILURE() << "the hole is over"; }
    int& heard;
  };
  Stepping time;
  constexpr int Count = 6;
  constexpr auto Hole = TimeMan::Lifetime::Hole;
  int heard = 0;
  for (int i = 0; i < Count; ++i) {
    TimeMan::callAfter(make<LastWords>(heard)->bind(&LastWords::call), 1, 1, false, Hole);
    TimeMan::callAfterNextFrame(make<LastWords>(heard)->bind(&LastWords::call), Hole);
    TimeMan::addEventListener(UpdateEvent::UPDATE, make<LastWords>(heard)->bind(&LastWords::call), Hole);
  }
  TimeMan::clearAllCalls();
  TimeMan::clearAllListeners();
  time.frames(3);
  // Three kinds of registration with 6 objects each make 18 destructors. Each adds one delayed
  // call, one next-frame call and a listener heard in 3 frames: 18 * 5 = 90.
  EXPECT_EQ(heard, 3 * Count * (1 + 1 + 3));
}

TEST(TimeMan, RegistrationsKeepTheirObjectsAlive) {
  Stepping time;
  auto listening = make<Listening>();
  const std::weak_ptr<Listening> watched = listening;
  TimeMan::callAfter(listening->bind(&Listening::call), 0.1);
  listening.reset();
  EXPECT_FALSE(watched.expired());
  time.frames(8);
  // Once the single call has run, its registration lets go of the last reference.
  EXPECT_TRUE(watched.expired());
}

}  // namespace
