// Arithmetic that gives the same bits on every machine. The C library's sine, power and logarithm
// differ in their last digit between processors and versions, and a sound's file must never change
// by itself; these use only operations that IEEE 754 defines exactly.
#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace synth {

using Samples = std::vector<double>;

constexpr int SampleRate = 44100;
constexpr double Pi = 3.14159265358979323846;
constexpr double Turn = 2 * Pi;

double sine(double angle);
double cosine(double angle);
double tangent(double angle);
double exponential(double x);
double logarithm(double x);  // natural
double power(double base, double exponent);

// Decibels as a factor on the amplitude, and back.
double factorOf(double decibels);
double decibelsOf(double factor);

// "F#4" in Hz, with A4 at 440. Throws std::runtime_error for anything that is no note.
double hertzOf(const std::string& note);

// The factor on a frequency that raises it by this many semitones.
double semitoneFactor(double semitones);

// The number of whole samples in a time.
std::size_t samplesIn(double seconds);

// A cycle in steps, for oscillators that run once a sample. One more entry than steps, so that a
// reader may look one ahead.
constexpr int CycleSteps = 4096;
const Samples& sineCycle();

// The sine of a phase counted in turns; only its fraction matters.
double sineOfTurns(double turns);

// The largest distance from zero.
double peakOf(const Samples& samples);

// Once more after itself: filters and echoes of what goes round have settled the second time.
Samples twice(const Samples& samples);

}  // namespace synth
