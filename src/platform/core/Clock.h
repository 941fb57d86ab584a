#pragma once

#include <cstdint>

// The clocks of the device. Run time never stops or goes back; the wall clock may jump.
class Clock {
 public:
  virtual ~Clock() = default;
  virtual std::int64_t runTimeMs() const = 0;  // since start, background and the machine's sleep included
  virtual double wallClockMs() const = 0;      // since 1970
  virtual double timeZoneMs() const = 0;       // how far local time is ahead of UTC now
};

class SystemClock : public Clock {
 public:
  SystemClock();
  std::int64_t runTimeMs() const override;
  double wallClockMs() const override;
  double timeZoneMs() const override;

 private:
  const std::int64_t _startedAtMs;
};

// A clock that moves only when told to.
class SteppedClock : public Clock {
 public:
  std::int64_t runTimeMs() const override { return static_cast<std::int64_t>(_runTimeMs); }
  double wallClockMs() const override { return _wallClockMs; }
  double timeZoneMs() const override { return _timeZoneMs; }

  void advance(double ms) {
    _runTimeMs += ms;
    _wallClockMs += ms;
  }
  void setWallClock(double ms) { _wallClockMs = ms; }
  void setTimeZone(double msAheadOfUtc) { _timeZoneMs = msAheadOfUtc; }

 private:
  double _runTimeMs = 0;
  double _wallClockMs = 1767225600000;  // 1 January 2026
  double _timeZoneMs = 0;
};
