/*
 * Turns a short list of values and times into one value for each sample. The list keeps values at
 * even places and the seconds between them at odd ones, so its size is always odd. follow walks it
 * stretch by stretch and leaves the shape of each to appendStretch; drift draws its own values
 * from the random source.
 */
#include "synth/Motion.h"

#include <algorithm>
#include <stdexcept>

namespace synth {

namespace {

// Begins at from and leaves out to, which opens the next stretch: 100 to 400 in two steps by Ratio
// gives 100 and 200. Ratio needs ends of the same sign, neither of them 0.
void appendStretch(Samples& out, double from, double to, std::size_t steps, Motion::Shape shape) {
  if (shape == Motion::Shape::Ratio) {
    const double ratio = power(to / from, 1.0 / steps);
    for (std::size_t i = 0; i < steps; ++i, from *= ratio) out.push_back(from);
  } else if (shape == Motion::Shape::Ring && to < from) {
    // A fall of five time constants, stretched so that it really arrives.
    const double fall = exponential(-5.0 / steps);
    const double rest = exponential(-5);
    const double span = (from - to) / (1 - rest);
    double x = 1;
    for (std::size_t i = 0; i < steps; ++i, x *= fall) out.push_back(to + span * (x - rest));
  } else {
    const double slope = (to - from) / steps;
    for (std::size_t i = 0; i < steps; ++i) out.push_back(from + slope * i);
  }
}

}  // namespace

Motion::Motion(std::vector<double> points) : _points(std::move(points)) {
  if (_points.size() % 2 == 0) throw std::runtime_error("a movement is value, seconds, value ... value");
}

double Motion::seconds() const {
  double sum = 0;
  for (std::size_t i = 1; i < _points.size(); i += 2) sum += _points[i];
  return sum;
}

void Motion::moveTo(double value, double seconds) {
  _points.push_back(seconds);
  _points.push_back(value);
}

Motion Motion::scaled(double factor) const {
  Motion result = *this;
  for (std::size_t i = 0; i < _points.size(); i += 2) result._points[i] *= factor;
  return result;
}

Samples Motion::follow(std::size_t count, Shape shape) const {
  Samples out;
  out.reserve(count);
  for (std::size_t i = 1; i < _points.size() && out.size() < count; i += 2) {
    // At least one step, because appendStretch divides by it.
    const std::size_t steps = std::max<std::size_t>(1, samplesIn(_points[i]));
    appendStretch(out, _points[i - 1], _points[i + 1], steps, shape);
  }
  // Cuts off what the last stretch wrote beyond count, or holds the last value up to it.
  out.resize(count, last());
  return out;
}

Samples drift(std::size_t count, double turnsPerSecond, Random& random, bool closed) {
  const int knots = std::max(2, static_cast<int>(count * turnsPerSecond / SampleRate + 0.5));
  Samples values(knots + 1);
  for (double& value : values) value = random.next();
  if (closed) values.back() = values.front();

  Samples out(count);
  for (std::size_t i = 0; i < count; ++i) {
    double x = static_cast<double>(i) * knots / count;
    const int knot = static_cast<int>(x);
    x -= knot;
    // The slope becomes 0 at each knot, so the stretches join without a corner.
    x *= x * (3 - 2 * x);
    out[i] = values[knot] + (values[knot + 1] - values[knot]) * x;
  }
  return out;
}

}  // namespace synth
