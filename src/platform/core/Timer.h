#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/core/Callback.h"
#include "platform/core/Clock.h"

class Timer;

// Runs the timers whose time has come; the main loop calls `run` between frames. Timers follow run time:
// no pause of the game touches them.
class Timers {
 public:
  explicit Timers(std::shared_ptr<Clock> clock) : _clock(std::move(clock)) {}

  // Runs every timer due by now, in due order. Never more than once each.
  void run();
  int runningCount() const { return static_cast<int>(_running.size()); }

 private:
  friend class Timer;
  struct Entry {
    std::shared_ptr<Timer> timer;  // a running timer stays alive
    double dueAtMs;
    std::uint64_t startOrder;
  };
  void start(const std::shared_ptr<Timer>& timer, double delayMs);
  void stop(const Timer* timer);

  std::shared_ptr<Clock> _clock;
  std::vector<Entry> _running;
  std::uint64_t _starts = 0;
};

// A wait in real time. `stop` and `start` run the whole delay again; after `stop` no tick comes.
class Timer : public Object {
 public:
  // repeats: number of ticks; 0 is endless.
  Timer(double delayMs, int repeats, Callback<> onTick)
      : _delayMs(delayMs), _repeats(repeats), _onTick(std::move(onTick)) {}

  // One tick after the delay, started at once. The timer keeps itself until it has ticked.
  static std::shared_ptr<Timer> once(double delayMs, Callback<> onTick);

  void start();
  void stop();
  void reset();  // stop, and count from 0 again

  bool running() const { return _running; }
  int currentCount() const { return _count; }
  double delay() const { return _delayMs; }
  void setDelay(double delayMs);  // on a running timer: a fresh wait of that length

 private:
  friend class Timers;
  void tick();

  double _delayMs;
  int _repeats;
  Callback<> _onTick;
  int _count = 0;
  bool _running = false;
};
