/*
 * Reads the device's clocks through Linux calls. Run time is the boot clock's reading less the one
 * taken in the constructor.
 */
#include "platform/core/Clock.h"

#include <chrono>
#include <ctime>

namespace {
// The standard library's steady clock stands still while the machine sleeps.
std::int64_t sinceBootMs() {
  std::timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  // Whole milliseconds, the rest cut off: 5 s and 1999999 ns give 5001.
  return std::int64_t{now.tv_sec} * 1000 + now.tv_nsec / 1000000;
}
}  // namespace

SystemClock::SystemClock() : _startedAtMs(sinceBootMs()) {}

std::int64_t SystemClock::runTimeMs() const {
  return sinceBootMs() - _startedAtMs;
}

double SystemClock::wallClockMs() const {
  using namespace std::chrono;
  return static_cast<double>(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
}

double SystemClock::timeZoneMs() const {
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  // tm_gmtoff counts seconds east of UTC, summer time included: 3600 gives 3600000.
  return 1000.0 * static_cast<double>(local.tm_gmtoff);
}
