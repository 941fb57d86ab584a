/*
 * Works out sine, exponential and logarithm by series and builds powers, decibels and note pitches
 * on them, with a few helpers for samples. Each of the three first brings its argument into a
 * small range, where few terms are enough, sums the series from the smallest term up, and then
 * puts back what it took out.
 */
#include "synth/Maths.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

namespace synth {

namespace {

constexpr double LogOfTwo = 0.69314718055994530942;

// 1 / n! for the power series below.
constexpr int SeriesTerms = 24;
constexpr std::array<double, SeriesTerms> inverseFactorials() {
  std::array<double, SeriesTerms> result{};
  double factorial = 1;
  for (int n = 0; n < SeriesTerms; ++n) {
    // Leaves 0! at 1; a factor of 0 would spoil all the later ones.
    if (n > 0) factorial *= n;
    result[n] = 1 / factorial;
  }
  return result;
}
constexpr std::array<double, SeriesTerms> InverseFactorial = inverseFactorials();

}  // namespace

double sine(double angle) {
  const double halfTurns = std::floor(angle / Pi + 0.5);
  const double x = angle - halfTurns * Pi;  // -pi/2 ... pi/2
  const double square = x * x;
  double sum = 0;
  // Only odd powers occur in a sine, so n goes 23, 21 ... 1, and the minus makes their signs
  // alternate.
  for (int n = SeriesTerms - 1; n > 0; n -= 2) sum = InverseFactorial[n] - square * sum;
  // Each half turn flips the sign. An angle of 3 has one half turn, x = -0.1416 and the result
  // 0.1411. For negative odd numbers fmod gives -1, so the test is against 0.
  const bool odd = std::fmod(halfTurns, 2) != 0;
  return odd ? -x * sum : x * sum;
}

double cosine(double angle) {
  return sine(angle + Pi / 2);
}

double tangent(double angle) {
  return sine(angle) / cosine(angle);
}

double exponential(double x) {
  // Takes out whole powers of two, which ldexp puts back: for x = 1 that is one doubling and a
  // rest of 0.307, and 1.359 * 2 = 2.718.
  const double doublings = std::floor(x / LogOfTwo + 0.5);
  const double rest = x - doublings * LogOfTwo;
  double sum = 0;
  for (int n = 17; n >= 0; --n) sum = InverseFactorial[n] + rest * sum;
  return std::ldexp(sum, static_cast<int>(doublings));
}

double logarithm(double x) {
  int doublings = 0;
  double mantissa = std::frexp(x, &doublings);  // 0.5 ... 1
  // Moves the mantissa to 0.707 ... 1.414, so that ratio stays within 0.172 of 0 and the series
  // settles fast. For 8, frexp gives 0.5 and 4, which become 1 and 3, so the result is 3 *
  // LogOfTwo.
  if (mantissa < 0.70710678118654752) {
    mantissa *= 2;
    --doublings;
  }
  const double ratio = (mantissa - 1) / (mantissa + 1);
  const double square = ratio * ratio;
  double sum = 0;
  for (int n = 23; n > 0; n -= 2) sum = 1.0 / n + square * sum;
  return 2 * ratio * sum + doublings * LogOfTwo;
}

// The base must be above 0, since its logarithm is taken.
double power(double base, double exponent) {
  return exponential(exponent * logarithm(base));
}

double factorOf(double decibels) {
  return power(10, decibels / 20);
}

double decibelsOf(double factor) {
  return 20 * logarithm(factor) / logarithm(10);
}

double hertzOf(const std::string& note) {
  static constexpr std::array<int, 7> SemitonesFromC = {9, 11, 0, 2, 4, 5, 7};  // A to G
  const bool sharp = note.size() == 3 && note[1] == '#';
  const bool flat = note.size() == 3 && note[1] == 'b';
  const bool natural = note.size() == 2;
  // The length is tested first, so an empty string never gets as far as front().
  if (!(sharp || flat || natural) || note.front() < 'A' || note.front() > 'G' || note.back() < '0' ||
      note.back() > '9') {
    throw std::runtime_error("'" + note + "' is no note");
  }
  const int octave = note.back() - '0';
  // Octaves begin at C, and A4 is 9 semitones above C4. Bb3 gives 11 - 1 - 12 - 9 = -11, or 233
  // Hz.
  const int semitonesFromA4 = SemitonesFromC[note.front() - 'A'] + sharp - flat + 12 * (octave - 4) - 9;
  return 440 * semitoneFactor(semitonesFromA4);
}

double semitoneFactor(double semitones) {
  return exponential(semitones / 12 * LogOfTwo);
}

std::size_t samplesIn(double seconds) {
  // Parts of a sample are dropped, and negative times give 0, as a size can't hold them.
  return static_cast<std::size_t>(std::max(0.0, seconds * SampleRate));
}

const Samples& sineCycle() {
  static const Samples cycle = [] {
    // The extra step at the end repeats the start of the cycle. sineOfTurns can land on it when a
    // tiny negative number of turns rounds up to 1.
    Samples steps(CycleSteps + 1);
    for (int i = 0; i <= CycleSteps; ++i) steps[i] = sine(Turn * i / CycleSteps);
    return steps;
  }();
  return cycle;
}

double sineOfTurns(double turns) {
  // Takes the step at or below the place without blending it with the next.
  return sineCycle()[static_cast<int>((turns - std::floor(turns)) * CycleSteps)];
}

double peakOf(const Samples& samples) {
  double peak = 0;
  for (const double x : samples) peak = std::max(peak, std::abs(x));
  return peak;
}

Samples twice(const Samples& samples) {
  Samples result = samples;
  result.resize(2 * samples.size());
  std::copy(samples.begin(), samples.end(), result.begin() + samples.size());
  return result;
}

}  // namespace synth
