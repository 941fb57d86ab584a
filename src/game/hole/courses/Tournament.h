#pragma once

#include <limits>
#include <string>

// One round of an event: a time window, and the id under which the server keeps its scores and prizes.
struct Tournament {
  // Compares with no moment: what begins or ends then is never started, running or over.
  static constexpr double NoTime = std::numeric_limits<double>::quiet_NaN();

  int id = 0;
  std::string name;
  double timeStart = NoTime, timeEnd = NoTime;  // wall clock, ms

  bool hasTimes() const;
  bool isActive() const;
  bool hasStarted() const;
  bool isOver() const;
  int getSecondsRemaining() const;  // below 0 once it is over
  int getSecondsUntil() const;
};
