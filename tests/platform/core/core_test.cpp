/*
 * Checks how an EventDispatcher copes with listeners that come, go or throw during an event, when
 * timers tick, and which time-zone offset the system clock reports. Listeners and timers write
 * names into a list, whose order is then compared. The timer test installs a stepped clock, so
 * time moves only when the test advances it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>
#include <stdexcept>

#include "platform/core/Clock.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/EventDispatcher.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"

using testing::ElementsAre;

namespace {

// Holds the list by reference, so the list must outlive it.
struct Hearer : Object {
  explicit Hearer(std::vector<std::string>& heard, std::string name) : heard(heard), name(std::move(name)) {}
  void hear() { heard.push_back(name); }
  std::vector<std::string>& heard;
  std::string name;
};

TEST(EventDispatcher, ListenersComeAndGoWhileAnEventIsTold) {
  captureDebugOutput([](std::string_view) {});
  std::vector<std::string> heard;
  const auto source = make<EventDispatcher>();
  const auto first = make<Hearer>(heard, "first"), removed = make<Hearer>(heard, "removed"),
             late = make<Hearer>(heard, "late");
  auto gone = make<Hearer>(heard, "gone");
  source->addEventListener("news", Listener([] { throw std::runtime_error("ends this listener only"); }));
  // Runs ahead of the listeners added below it with the same priority. Its removal must therefore
  // hold for the event in progress, while the listener it adds hears only the next one.
  source->addEventListener("news", Listener([&] {
                             source->removeEventListener("news", removed->bind(&Hearer::hear));
                             source->addEventListener("news", late->bind(&Hearer::hear));
                           }));
  // Added twice, yet a single removal must silence it.
  for (int i = 0; i < 2; ++i) source->addEventListener("news", removed->bind(&Hearer::hear));
  source->addEventListener("news", gone->bind(&Hearer::hear));
  source->addEventListener("news", first->bind(&Hearer::hear), {.priority = 1});
  // bind() doesn't keep its object alive, and a listener whose object is gone is passed over.
  gone.reset();
  source->dispatch("news");
  EXPECT_THAT(heard, ElementsAre("first"));
  source->dispatch("news");
  EXPECT_THAT(heard, ElementsAre("first", "first", "late"));
  captureDebugOutput(nullptr);
}

struct TimerTest : testing::Test {
  TimerTest() {
    Platform services;
    services.clock = clock;
    services.timers = timers;
    Platform::install(services);
  }
  ~TimerTest() override { Platform::install({}); }

  std::shared_ptr<Timer> timer(const char* name, double delayMs, int repeats = 1) {
    return make<Timer>(delayMs, repeats, [this, name] { ticks.push_back(name); });
  }
  std::vector<std::string> after(double ms) {
    // The clock jumps the whole way before the timers run once. The ticks are handed over and
    // cleared, so a call returns only what came since the last one.
    clock->advance(ms);
    timers->run();
    return std::exchange(ticks, {});
  }

  std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
  std::shared_ptr<Timers> timers = std::make_shared<Timers>(clock);
  std::vector<std::string> ticks;
};

TEST_F(TimerTest, TickInDueOrderAndNeverAfterAStop) {
  const auto slow = timer("slow", 50), quick = timer("quick", 20), equal = timer("equal", 20),
             endless = timer("endless", 30, 0);
  for (const auto& each : {slow, quick, equal, endless}) each->start();
  // Due at 20, 20, 30 and 50 ms; equal times keep the order of starting. The endless timer would
  // also be due at 60 and 90 but ticks once.
  EXPECT_THAT(after(100), ElementsAre("quick", "equal", "endless", "slow"));  // missed ticks don't pile up
  slow->start();
  clock->advance(40);
  slow->stop();
  slow->start();  // the whole delay again
  // Started at 100 and again at 140, the slow timer is now due at 190 and not at 150.
  EXPECT_THAT(after(10), ElementsAre("endless"));
  // The new delay counts from this moment: set at 150, it gives a tick at 155 instead of 190.
  slow->setDelay(5);
  EXPECT_THAT(after(5), ElementsAre("slow"));
  // Stops the timer as well as clearing its count, so nothing is left running.
  endless->reset();
  EXPECT_THAT(after(100), ElementsAre());
  EXPECT_EQ(endless->currentCount(), 0);
  EXPECT_EQ(timers->runningCount(), 0);
}

TEST(Clock, KnowsThePlayersDay) {
  // Tokyo is nine hours ahead of UTC all year, so the result doesn't depend on the date of the
  // run. tzset() makes the C library read the variable again.
  setenv("TZ", "Asia/Tokyo", 1);
  tzset();
  const SystemClock clock;
  EXPECT_EQ(clock.timeZoneMs(), 9 * 3600 * 1000);
  unsetenv("TZ");
  tzset();
}

}  // namespace
