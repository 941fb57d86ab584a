/*
 * Checks that a gate stays shut until its last hold is released, and that waiting callbacks run
 * after that, in a later frame.
 */
#include "framework/Gate.h"

#include <gtest/gtest.h>

#include "Stepping.h"

namespace {

struct Waiting : Object {
  void go() { ++calls; }
  int calls = 0;
};

TEST(Gate, IsShutWhileAnybodyHoldsIt) {
  Gate gate;
  std::string told;
  gate.follow([&told](bool isOpen) { told += isOpen ? 'o' : 's'; });
  auto purchase = gate.hold("purchase");
  {
    auto flight = gate.hold("flight");
    EXPECT_EQ(gate.reasons(), "purchase, flight");
    purchase.release();
    purchase.release();  // a second word frees nobody else's hold
    EXPECT_FALSE(gate.isOpen());
  }
  EXPECT_TRUE(gate.isOpen());
  // The follower hears the open state first, then only changes: the second hold adds no further
  // 's'.
  EXPECT_EQ(told, "oso");
}

TEST(Gate, CopiesOfAHoldEndTogether) {
  Gate gate;
  auto hold = gate.hold("lesson");
  auto copy = hold;
  // Drops one copy only; `copy` still keeps the gate shut.
  hold = {};
  EXPECT_FALSE(gate.isOpen());
  auto another = copy;
  another.release();
  EXPECT_TRUE(gate.isOpen());
}

TEST(Gate, TellsWhoWaitsOnceItHasOpened) {
  Stepping time;
  Gate gate;
  const auto waiting = make<Waiting>();
  auto hold = gate.hold("flight");
  gate.whenOpen(waiting->bind(&Waiting::go));
  gate.whenOpen(waiting->bind(&Waiting::go));
  time.frames(5);
  EXPECT_EQ(waiting->calls, 0);
  hold.release();
  EXPECT_EQ(waiting->calls, 0);
  time.frames(5);
  // The same method registered twice runs once, and not inside `release()`.
  EXPECT_EQ(waiting->calls, 1);
}

TEST(Gate, AHoldMayOutliveItsGate) {
  Gate::Hold hold;
  {
    Gate gate;
    hold = gate.hold("purchase");
  }
  hold.release();
}

}  // namespace
