// Measures sounds, as ears can't always, and compares them with what was measured when somebody
// last listened and was content.
#pragma once

#include <string>
#include <vector>

#include "synth/Stereo.h"

namespace synth {

struct Measured {
  std::string name;
  double seconds = 0;
  double loudness = 0;       // LUFS, the whole sound
  double loudestMoment = 0;  // LUFS, 0.4 s
  double truePeak = 0;       // dB under full scale, between the samples too
  double centreHertz = 0;    // centre of the spectrum
  double phoneLoss = 0;      // dB that a small speaker swallows
  bool endless = false;
  double first = 0, last = 0;  // level of the outermost samples
  // Endless sounds: the step from last to first sample as a part of the largest step inside.
  double seam = 0;
};

Measured measure(const std::string& name, const Stereo& sound, bool endless);

// The sides' energy against the middle's, in dB.
double widthOf(const Stereo& sound);
// What lies between 2 and 5 kHz, against all, in dB: there a sound is clear, or muffled.
double presenceOf(const Stereo& sound);

// One line a sound, tabs between the numbers.
std::string tableOf(const std::vector<Measured>& rows);
std::vector<Measured> readTable(const std::string& text);

// What differs so much that it can be heard, one sentence each: 1 dB, or 5 % of length or colour.
// Clicks and seams are reported whatever the yardstick says, and so is a sound that only one has.
std::vector<std::string> compare(const std::vector<Measured>& now, const std::vector<Measured>& yardstick);

}  // namespace synth
