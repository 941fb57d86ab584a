/*
 * Keeps the running timers in an unsorted list and ticks those that are due. A started timer
 * enters the list with its due time; `run` takes it out and calls `tick`, which enters it again if
 * ticks remain and then calls back. Timers find the list through Platform, so the service must be
 * installed before one starts or stops.
 */
#include "platform/core/Timer.h"

#include <algorithm>
#include <exception>

#include "platform/core/EventDispatcher.h"
#include "platform/core/Platform.h"

void Timers::start(const std::shared_ptr<Timer>& timer, double delayMs) {
  // Keeps one entry for each timer; setDelay relies on this to replace the old wait.
  stop(timer.get());
  _running.push_back({timer, _clock->runTimeMs() + std::max(delayMs, 0.0), _starts++});
}

void Timers::stop(const Timer* timer) {
  std::erase_if(_running, [&](const Entry& entry) { return entry.timer.get() == timer; });
}

void Timers::run() {
  const double now = _clock->runTimeMs();
  const std::uint64_t firstNewStart = _starts;  // timers started by a tick wait for the next run
  while (true) {
    const auto sooner = [](const Entry& a, const Entry& b) {
      return a.dueAtMs != b.dueAtMs ? a.dueAtMs < b.dueAtMs : a.startOrder < b.startOrder;
    };
    // Searched afresh after each tick, because a tick may start or stop timers and so change the
    // list.
    auto next = _running.end();
    for (auto it = _running.begin(); it != _running.end(); ++it) {
      const bool due = it->dueAtMs <= now && it->startOrder < firstNewStart;
      if (due && (next == _running.end() || sooner(*it, *next))) next = it;
    }
    if (next == _running.end()) return;
    // Holds the timer through its tick, as erasing the entry may drop the last other reference.
    const auto timer = next->timer;
    _running.erase(next);
    timer->tick();
  }
}

std::shared_ptr<Timer> Timer::once(double delayMs, Callback<> onTick) {
  auto timer = make<Timer>(delayMs, 1, std::move(onTick));
  timer->start();
  return timer;
}

void Timer::start() {
  if (_running) return;
  // Only a finished timer counts from 0 again: one stopped after 2 of 5 ticks has 3 left.
  if (_repeats > 0 && _count >= _repeats) _count = 0;
  _running = true;
  Platform::the().timers->start(self(this), _delayMs);
}

void Timer::stop() {
  _running = false;
  Platform::the().timers->stop(this);
}

void Timer::reset() {
  stop();
  _count = 0;
}

void Timer::setDelay(double delayMs) {
  _delayMs = delayMs;
  if (_running) Platform::the().timers->start(self(this), _delayMs);
}

void Timer::tick() {
  ++_count;
  _running = _repeats == 0 || _count < _repeats;
  // Entered before the callback, so that the callback can stop it. The delay runs from now: a 100
  // ms timer ticked at 130 is next due at 230.
  if (_running) Platform::the().timers->start(self(this), _delayMs);
  try {
    _onTick();
  } catch (...) {
    reportUncaughtError(std::current_exception());
  }
}
