/*
 * Checks the parts of the prize wheel one by one: which slot a prize falls on, how far the wheel
 * turns, how the pointer bends, what counts as a swipe, how coins fly and how a prize is credited.
 * The table, pointer and swipe are plain calculations and need no game. Only the coin stream and
 * the crediting start one first.
 */
#include <gmock/gmock.h>

#include "game/OnlineTest.h"
#include "game/screens/wheel/CoinStream.h"
#include "game/screens/wheel/SpinPrize.h"
#include "game/screens/wheel/WheelPointer.h"
#include "game/screens/wheel/WheelSwipe.h"
#include "game/screens/wheel/WheelTable.h"

namespace {

using messages::Prize;
using testing::ElementsAre;

Prize wheelPrize(Prize::PrizeType type, int quantity) {
  Prize prize;
  prize.set_type(type);
  prize.set_quantity(quantity);
  return prize;
}

TEST(WheelTable, APrizeLandsOnTheNearestOfItsType) {
  const WheelTable paid(false, {}, {});
  EXPECT_THAT(paid.slotsFor(wheelPrize(Prize::COINS, 1500)),
              ElementsAre(0, 2));  // 2500 is as near, but later
  EXPECT_THAT(paid.slotsFor(wheelPrize(Prize::COINS, 3000)), ElementsAre(5));
  EXPECT_THAT(paid.slotsFor(wheelPrize(Prize::MULTIPLIER, 3)), ElementsAre(6));
  // This wheel has no slot of that type, so the list is empty and no other type stands in.
  EXPECT_THAT(paid.slotsFor(wheelPrize(Prize::TEES, 3)), ElementsAre());
  EXPECT_THAT(WheelTable(true, {}, {}).slotsFor(wheelPrize(Prize::COINS, 3000)), ElementsAre(7, 19));
}

TEST(WheelTable, ALandingClearsThePegAtTheSlotsEdge) {
  const WheelTable paid(false, {}, {});
  // The result is the whole way the wheel turns, in degrees, with its sign as the direction. So
  // 977.5 is two full turns and 257.5, and -1188 is three turns backwards and 108 more.
  EXPECT_DOUBLE_EQ(paid.landingRotation(3, 0, true), 995);
  EXPECT_DOUBLE_EQ(paid.landingRotation(3, 0.4, true), 977.5);
  EXPECT_DOUBLE_EQ(paid.landingRotation(3, 0.4, false), -1188);
  EXPECT_DOUBLE_EQ(WheelTable(true, {}, {}).landingRotation(2, 0.4, true), 1061);
}

TEST(WheelTable, TheServersListsCountOnlyWhenTheyFillTheWheel) {
  const auto teeSlots = [](std::size_t prizes, std::size_t icons) {
    const Prize tees = wheelPrize(Prize::TEES, 3);
    return WheelTable(false, std::vector(prizes, tees), std::vector(icons, 11)).slotsFor(tees).size();
  };
  EXPECT_EQ(teeSlots(10, 10), 10u);
  // A longer list is used only up to the ten slots of the wheel.
  EXPECT_EQ(teeSlots(30, 30), 10u);
  // One prize too few, or no icons, and both lists are set aside. The wheel's own prizes include
  // no tees, hence 0.
  EXPECT_EQ(teeSlots(9, 10), 0u);
  EXPECT_EQ(teeSlots(10, 0), 0u);
}

TEST(WheelTable, ASpinWithoutEndIsNotActedOut) {
  const auto canShow = [](int steps, int multiplier) {
    messages::SpinDescription spin;
    for (; steps > 0; --steps) *spin.add_spin_sequence() = wheelPrize(Prize::MULTIPLIER, multiplier);
    return !WheelTable(false, {}, {}).faultOf(spin);
  };
  EXPECT_TRUE(canShow(3, 5));
  EXPECT_FALSE(canShow(1000, 1));
  // Multiplied, the two steps give 4 × 10^18, far more than an int can hold.
  EXPECT_FALSE(canShow(2, 2'000'000'000));
  EXPECT_FALSE(canShow(2, -2));
}

TEST(WheelPointer, APegBendsItAgainstTheTurn) {
  EXPECT_NEAR(WheelPointer::bendAt(6.5, true), 0, 1e-9);
  EXPECT_NEAR(WheelPointer::bendAt(10, true), -13.1, 0.05);
  EXPECT_NEAR(WheelPointer::bendAt(16.5, true), -33.8, 0.05);
  // Turning the other way mirrors the bend, so its sign changes.
  EXPECT_NEAR(WheelPointer::bendAt(-9, false), 33.8, 0.05);
}

TEST(WheelSwipe, ItSweepsTenDegreesFromItsFirstMoveOnTheWheel) {
  using enum WheelSwipe::Turn;
  const auto swiped = [](Point press, std::initializer_list<Point> moves) {
    WheelSwipe swipe;
    swipe.press(press);
    WheelSwipe::Turn turn = None;
    for (const Point move : moves) turn = swipe.move(move);
    return turn;
  };
  // Seen from the centre, 18 across at 100 is 10.2 degrees, while 17 is only 9.6. The press must
  // lie between 20 and 280 from the centre, and y points down, which makes a growing angle
  // clockwise.
  EXPECT_EQ(swiped({20, 0}, {{100, 0}, {100, 18}}), Clockwise);
  EXPECT_EQ(swiped({280, 0}, {{100, 0}, {100, -18}}), CounterClockwise);
  // The press lies 90 degrees from the first move, but the sweep is measured from that move.
  EXPECT_EQ(swiped({0, 100}, {{100, 0}, {100, 17}}), None);
  EXPECT_EQ(swiped({19.9, 0}, {{100, 0}, {100, 18}}), None);
  EXPECT_EQ(swiped({280.1, 0}, {{100, 0}, {100, 18}}), None);
  // The move in the middle is off the wheel and changes nothing about the sweep.
  EXPECT_EQ(swiped({100, 0}, {{100, 0}, {0, -400}, {100, 18}}), Clockwise);
  // The angle goes from 178.9 to -178.9 degrees, which is a step of 2.3 and not of nearly 360.
  EXPECT_EQ(swiped({100, 0}, {{-100, 2}, {-100, -2}}), None);  // across the left, where the angle jumps
}

using WheelPrizes = OnlineTest;

TEST_F(WheelPrizes, EveryCoinArrivesOnceAtAnyHeight) {
  start();
  const auto stream = make<CoinStream>(900, 300);
  // The coins fly to a target at height 300, from below it, from the same height and from above.
  for (const double sourceY : {574, 300, 20}) {
    int arrived = 0;
    stream->streamCoins(50, 600, sourceY);
    // A new stream replaces the one under way, so 12 coins arrive and not 62. The 90 frames below
    // make 1.5 s.
    stream->streamCoins(12, 600, sourceY);
    for (int frame = 0; frame < 90; ++frame) stream->frameUpdate(1 / 60.0, [&] { ++arrived; });
    EXPECT_EQ(arrived, 12) << sourceY;
    for (int i = 0; i < stream->numChildren(); ++i) EXPECT_FALSE(stream->getChildAt(i)->visible);
  }
}

TEST_F(WheelPrizes, AHugePrizeDoesNotWrapAround) {
  start();
  PlayerItems::setBucks(10);
  // Added to the 10 already there, the prize would exceed an int. The balance stops at the maximum
  // instead.
  EXPECT_TRUE(creditSpinPrize(wheelPrize(Prize::COINS, INT_MAX)));
  EXPECT_EQ(PlayerItems::getBucks(), INT_MAX);
}

}  // namespace
