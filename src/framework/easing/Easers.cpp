/*
 * Computes the curves that turn an elapsed fraction of time into a fraction of change. The
 * two-phase curves supply an ease-in and an ease-out shape, each over 0 to 1, and the base class
 * scales and joins them. The others calculate the whole run themselves. The results may leave 0 to
 * 1 where a curve overshoots.
 */
#include "framework/easing/Easers.h"

#include <cmath>

double EaseInOutBase::ease(double fraction) const {
  const double e = easeInFraction;
  if (fraction <= e && e > 0) return e * easeIn(fraction / e);
  return e + (1 - e) * easeOut((fraction - e) / (1 - e));
}

double Power::easeIn(double fraction) const {
  return std::pow(fraction, exponent);
}
double Power::easeOut(double fraction) const {
  return 1 - std::pow(1 - fraction, exponent);
}

double Sine::easeIn(double fraction) const {
  return 1 - std::cos(fraction * M_PI_2);
}
double Sine::easeOut(double fraction) const {
  return std::sin(fraction * M_PI_2);
}

double Back::easeIn(double fraction) const {
  return fraction * fraction * ((_overshoot + 1) * fraction - _overshoot);
}
double Back::easeOut(double fraction) const {
  const double left = fraction - 1;
  return left * left * ((_overshoot + 1) * left + _overshoot) + 1;
}

double Linear::ease(double fraction) const {
  const double in = easeInFraction, out = easeOutFraction;
  if (in == 0 && out == 0) return fraction;
  // Makes the area under the speed curve exactly 1: with 0.5 and 0.5 the top speed is 2, and half
  // the time covers half the way.
  const double topSpeed = 1 / (1 - in / 2 - out / 2);
  if (fraction < in) return topSpeed * fraction * fraction / (2 * in);
  if (fraction > 1 - out) {
    const double slowing = fraction - (1 - out);
    return topSpeed * (1 - in / 2 - out + slowing * (2 - slowing / out) / 2);
  }
  return topSpeed * (fraction - in / 2);
}

double Bounce::easeOut(double time, double begin, double change, double duration) {
  // Each arc: where it ends, the middle it swings about, and its lowest height, in 1 / 2.75 of the time.
  struct Arc {
    double end, middle, height;
  };
  // The infinite last end stops the search below for times at or past the duration.
  static constexpr Arc Arcs[] = {{1, 0, 0}, {2, 1.5, 0.75}, {2.5, 2.25, 0.9375}, {INFINITY, 2.625, 0.984375}};
  const double x = time / duration;
  const Arc* arc = Arcs;
  while (x >= arc->end / 2.75) ++arc;
  const double fromMiddle = x - arc->middle / 2.75;
  return change * (7.5625 * fromMiddle * fromMiddle + arc->height) + begin;
}

double Elastic::easeOut(double time, double begin, double change, double duration, double amplitude,
                        double period) {
  if (time == 0) return begin;
  const double x = time / duration;
  if (x == 1) return begin + change;
  if (period == 0) period = 0.3 * duration;
  double shift;
  if (amplitude == 0 || amplitude < std::abs(change)) {
    amplitude = change;
    // A quarter period makes the sine start at -1, which cancels `change`, so the curve leaves
    // from `begin`.
    shift = period / 4;
  } else {
    shift = period / (2 * M_PI) * std::asin(change / amplitude);
  }
  return amplitude * std::pow(2, -10 * x) * std::sin((x * duration - shift) * 2 * M_PI / period) + change +
         begin;
}

double Wave::ease(double fraction) const {
  return std::sin(fraction * M_PI);
}
