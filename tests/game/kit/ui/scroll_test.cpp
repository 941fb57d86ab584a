/*
 * Drags a list through the display's pointer and compares its place frame by frame. The window is
 * 400 high and the content 1000 unless a case says otherwise, so the list can lie between 0 and
 * -600. `bindList` connects two counters, one for updates and one for coming to rest, which show
 * that the list stops moving and says so once.
 */
#include "UiTest.h"
#include "game/kit/ui/TouchScroll.h"

namespace {

class Scrolling : public UiTest {
 protected:
  struct Options {
    int content = 1000;
    std::vector<double> snapPoints = {};
    bool loops = false;
    double start = 0;
  };
  void bindList(const Options& options) {
    // The place comes before the binding, because a start other than 0 changes where the snap
    // points lie.
    list->setY(options.start);
    TouchScroll::setTouchScroll(
        list, 400, options.content, target, [this] { ++updates; }, false, options.snapPoints, options.loops,
        [this] { ++rests; });
  }
  void press(double y) { display->pointerDown(500, y); }
  void move(double y) { display->pointerMove(500, y); }
  // Lets go where the pointer already is, so the release adds no movement.
  void release() { display->pointerUp(500, display->pointer().y); }
  // Takes the list to a place and lets it go without speed.
  void leaveAt(double y) {
    // The first 20 units of a drag do not move the list, so 320 just uses them up. From there the
    // list follows one to one: from 0 to -140 the pointer goes to 180. Two frames without movement
    // take away the speed, and a rest counted up to the release is forgotten.
    press(300);
    move(320);
    move(320 + y - list->y());
    frames(2);
    release();
    rests = 0;
  }
  void expectPlaces(const std::vector<double>& places) {
    for (const double place : places) {
      frames(1);
      EXPECT_NEAR(list->y(), place, 0.01);
    }
  }
  void settle() { frames(120); }

  std::shared_ptr<VortTarget> target = layer()->addChild(make<VortTarget>(1024, 768));
  std::shared_ptr<VortElementContainer> list = layer()->addChild(make<VortElementContainer>());
  int updates = 0, rests = 0;
};

TEST_F(Scrolling, FollowsTheFingerAndRunsOn) {
  bindList({});
  press(300);
  std::vector<double> places;
  for (const double y : {290, 280, 260}) {
    move(y);
    places.push_back(list->y());
  }
  // 290 and 280 lie within the first 20 units; 260 is 20 beyond them.
  EXPECT_THAT(places, testing::ElementsAre(0, 0, -20));
  frames(1);
  release();
  // The steps are 40, 33.04, 27.3 and 22.54, each about 0.826 of the one before.
  expectPlaces({-60, -93.04, -120.34, -142.88});
  frames(15);
  EXPECT_EQ(rests, 0);
  frames(1);
  EXPECT_EQ(rests, 1);
  EXPECT_NEAR(list->y(), -244.9, 0.05);
  const int updatesAtRest = updates;
  settle();
  EXPECT_EQ(rests, 1);
  // Once at rest the list must stop reporting, or its owner would go on working for nothing.
  EXPECT_EQ(updates, updatesAtRest);
}

TEST_F(Scrolling, SpringsBackFromBeyondAnEnd) {
  bindList({});
  TimeMan::pause();  // lists go on
  press(100);
  move(120);
  move(500);
  // The pull goes on for 380 units, but the list gives way by just 60 beyond its end.
  EXPECT_EQ(list->y(), 60);
  frames(2);
  release();
  EXPECT_EQ(rests, 1);  // the list stood still under the finger
  // What is left of the way halves with each frame; from 0.9375 it goes straight to 0 instead of
  // creeping on.
  expectPlaces({30, 15, 7.5, 3.75, 1.875, 0.9375, 0});
  EXPECT_EQ(rests, 2);

  TouchScroll::setContentPosition(list, -600);
  leaveAt(-640);
  // The same at the lower end: 40 beyond -600 shrinks to 20, 10 and 5.
  expectPlaces({-620, -610, -605});
}

TEST_F(Scrolling, ComesToRestOnSnapPoints) {
  struct Case {
    Options options;
    bool bounds;
    double from, to;
  };
  // The nearest point wins, in whatever order they are given: -140 is 40 from -100 and 60 from
  // -200. At -150, halfway, the list goes on to -200. A looping -75 repeats every 75 in both
  // directions, so -580 goes to -600, and without bounds 1000 goes to 975.
  const std::vector<Case> cases = {
      {{.snapPoints = {-200, 0, -100}}, true, -140, -100},
      {{.snapPoints = {0, -100, -200}}, true, -150, -200},
      {{.snapPoints = {-75}, .loops = true}, true, -110, -75},
      {{.snapPoints = {-75}, .loops = true}, true, -580, -600},
      {{.snapPoints = {-75}, .loops = true}, false, -110, -75},
      {{.snapPoints = {-75}, .loops = true}, false, 80, 75},
      {{.snapPoints = {-75}, .loops = true}, false, 1000, 975},
      // A period of 0 leads nowhere, and a start above 0 mirrors the points: both still end.
      {{.snapPoints = {0}, .loops = true}, true, -110, 0},
      {{.snapPoints = {-75}, .loops = true, .start = 100}, true, 50, 75}};
  for (const Case& expected : cases) {
    bindList(expected.options);
    TouchScroll::enableBoundCheck(list, expected.bounds);
    leaveAt(expected.from);
    settle();
    EXPECT_EQ(list->y(), expected.to) << "from " << expected.from;
    EXPECT_EQ(rests, 1);
    // A jump has to end on the same point as a drag, but at once.
    TouchScroll::setContentPosition(list, expected.from);
    EXPECT_EQ(list->y(), expected.to) << "jump to " << expected.from;
  }
}

TEST_F(Scrolling, GoesWhereItIsToldUntilSomebodyPresses) {
  int arrivals = 0;
  bindList({});
  // The goal lies beyond the content, so the list stops at its end, -600, and still reports its
  // arrival.
  TouchScroll::AutoScrollContentTo(list, -2000, 0.5, [&] { ++arrivals; });
  seconds(0.6);
  EXPECT_EQ(list->y(), -600);
  EXPECT_EQ(arrivals, 1);
  EXPECT_EQ(rests, 1);

  TouchScroll::AutoScrollContentTo(list, 0, 0.5, [&] { ++arrivals; });
  seconds(0.2);
  press(300);
  const double stopped = list->y();
  // The press ends the journey and counts as an arrival, so that a caller who waits for it is not
  // left hanging.
  EXPECT_EQ(arrivals, 2);
  settle();
  EXPECT_EQ(list->y(), stopped);
  release();

  TouchScroll::AutoScrollContentTo(list, 0, 0.5);
  endHole();
  seconds(0.6);
  EXPECT_EQ(list->y(), 0);
}

TEST_F(Scrolling, EndsWithItsBindingAndItsObject) {
  bindList({});
  bindList({.content = 300});  // shorter than its window
  leaveAt(-60);
  settle();
  EXPECT_EQ(list->y(), 0);
  // One rest, not two: the second binding has replaced the first.
  EXPECT_EQ(rests, 1);

  TouchScroll::pauseTouchScroll(list);
  leaveAt(-60);
  EXPECT_EQ(list->y(), 0);
  TouchScroll::resumeTouchScroll(list);

  press(300);
  move(320);
  move(330);
  TouchScroll::clearTouchScroll(list);
  // The drag goes on, but the list is no longer bound and stays where 330 had taken it.
  move(340);
  EXPECT_EQ(list->y(), 10);

  bindList({});
  press(300);
  const std::weak_ptr<VortElement> gone = list;
  list->removeFromParent();
  list.reset();
  // The binding must not keep the list alive, even with a finger down; the moves and frames that
  // follow must not reach for it.
  EXPECT_TRUE(gone.expired());
  move(200);
  frames(2);
}

}  // namespace
