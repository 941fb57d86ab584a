#include "platform/core/Clock.h"

#include <chrono>
#include <ctime>

namespace {
std::int64_t steadyMs() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}
}  // namespace

SystemClock::SystemClock() : _startedAtMs(steadyMs()) {}

std::int32_t SystemClock::runTimeMs() const {
  return static_cast<std::int32_t>(steadyMs() - _startedAtMs);
}

double SystemClock::wallClockMs() const {
  using namespace std::chrono;
  return static_cast<double>(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
}

double SystemClock::timeZoneMs() const {
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  return 1000.0 * static_cast<double>(local.tm_gmtoff);
}
