// How a value moves while a sound lasts: pitch, cutoff or level.
#pragma once

#include <vector>

#include "synth/Maths.h"
#include "synth/Random.h"

namespace synth {

// One value that stays, or value, seconds, value, seconds, value ...
class Motion {
 public:
  // How the way from one value to the next is shaped.
  enum class Shape {
    Ratio,  // equal ratios: pitches and cutoffs
    Line,   // equal steps
    Ring,   // rises in a straight line, falls like something that rings out
  };

  Motion(double value) : _points{value} {}
  explicit Motion(std::vector<double> points);

  double first() const { return _points.front(); }
  double last() const { return _points.back(); }
  double seconds() const;

  void moveTo(double value, double seconds);
  Motion scaled(double factor) const;

  // The value at each of `count` samples; the last value stays.
  Samples follow(std::size_t count, Shape shape) const;

 private:
  std::vector<double> _points;
};

// A smooth random movement between -1 and 1 with so many turns a second. `closed`: it ends where it
// began, for sounds that go round.
Samples drift(std::size_t count, double turnsPerSecond, Random& random, bool closed = false);

}  // namespace synth
