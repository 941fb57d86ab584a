/*
 * Turns a stereo sound into one row of numbers, writes such rows as a text table and reads them
 * back, and lists where two sets of rows differ. The helpers fill a row for measure; compare joins
 * the two sets by name. The order of the columns is shared by the head, the writer and the reader.
 * A sound to be measured needs at least one sample, since its ends are read unchecked.
 */
#include "synth/Measure.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <cstdio>
#include <map>
#include <sstream>
#include <stdexcept>

#include "synth/Filter.h"
#include "synth/Loudness.h"

namespace synth {

namespace {

// An amplitude of 0.00001 is -100 dB. An end below it is written as "-"; one above it counts as a
// click in checkEnds.
constexpr double Silence = 1e-5;
// readTable skips this line unread, so a column that moves here must move in tableOf and readRow
// too.
const char* const Head = "name\tsec\tLUFS\tmax\tpeak\tcentre\tphone\tstart\tend\n";

// Looks between the samples, four times as fine, wherever it may be loud.
double truePeak(const Samples& x) {
  constexpr int Reach = 8;
  // Each row holds the 16 weights of a windowed sinc for one place between two samples. The
  // fractions leave out 0, so t is never 0 in the division. Built once, at the first call.
  static const std::vector<Samples> Weights = [] {
    std::vector<Samples> weights;
    for (const double fraction : {0.25, 0.5, 0.75}) {
      Samples row;
      for (int k = 1 - Reach; k <= Reach; ++k) {
        const double t = k - fraction;
        const double window = cosine(t * Pi / (2 * Reach + 1));
        row.push_back(sine(Pi * t) / (Pi * t) * window * window);
      }
      weights.push_back(row);
    }
    return weights;
  }();

  const double top = peakOf(x);
  double best = top;
  // The weights reach from 7 samples before i to 8 after it, so the outermost samples count only
  // through peakOf, and so does the whole of a sound shorter than 17 samples.
  for (std::size_t i = Reach; i + Reach < x.size(); ++i) {
    if (std::abs(x[i]) <= 0.6 * top) continue;
    for (const Samples& row : Weights) {
      double y = 0;
      for (int k = 0; k < 2 * Reach; ++k) y += x[i + k + 1 - Reach] * row[k];
      best = std::max(best, std::abs(y));
    }
  }
  return best;
}

using Spectrum = std::vector<std::complex<double>>;

// Fast Fourier transform by halves: even and odd entries are transformed on their own, then each
// pair of results gives two entries of the whole. The size must be a power of two, since an odd
// size above 1 would lose its last entry on the way down.
Spectrum spectrumOf(const Spectrum& x) {
  const std::size_t half = x.size() / 2;
  if (half == 0) return x;
  Spectrum even(half), odd(half);
  for (std::size_t i = 0; i < half; ++i) {
    even[i] = x[2 * i];
    odd[i] = x[2 * i + 1];
  }
  even = spectrumOf(even);
  odd = spectrumOf(odd);
  Spectrum out(x.size());
  for (std::size_t k = 0; k < half; ++k) {
    const double angle = -Pi * k / half;
    const std::complex<double> turned = std::complex<double>(cosine(angle), sine(angle)) * odd[k];
    out[k] = even[k] + turned;
    out[k + half] = even[k] - turned;
  }
  return out;
}

// The mean frequency in Hz, weighted by power. Short sounds are read in windows that overlap by
// half; longer ones are read more thinly, so 441000 samples give a hop of 7350 and 60 windows.
// Silence gives 0.
double centreOf(const Samples& x) {
  constexpr std::size_t Size = 2048;
  constexpr std::size_t MostWindows = 60;
  const std::size_t hop = std::max(Size / 2, x.size() / MostWindows);
  double weighted = 0, total = 0;
  for (std::size_t start = 0; start < x.size(); start += hop) {
    Spectrum part(Size);
    for (std::size_t i = 0; i < std::min(Size, x.size() - start); ++i) {
      part[i] = x[start + i] * (0.5 - 0.5 * cosine(Turn * i / Size));
    }
    const Spectrum spectrum = spectrumOf(part);
    // Only the lower half counts, as the upper half mirrors it for real input. One step of k is
    // 44100 / 2048, about 21.5 Hz.
    for (std::size_t k = 0; k < Size / 2; ++k) {
      weighted += std::norm(spectrum[k]) * k;
      total += std::norm(spectrum[k]);
    }
  }
  return total > 0 ? weighted / total * SampleRate / Size : 0;
}

// A small speaker gives nothing below 450 Hz.
double phoneLoss(Stereo sound) {
  constexpr double LowestHertz = 450;
  const double whole = loudestMoment(sound);
  const Samples cutoff(sound.size(), LowestHertz);
  for (Samples* channel : {&sound.left, &sound.right}) {
    for (int pass = 0; pass < 2; ++pass) *channel = filtered(*channel, cutoff, 0.707, Pass::High);
  }
  return whole - loudestMoment(sound);
}

double energyOf(const Samples& x) {
  double sum = 0;
  for (const double value : x) sum += value * value;
  return sum;
}

// An end at 0.3, a start at 0.1 and a largest step of 0.4 inside give 0.5. A largest step of 0
// covers silence and fewer than two samples, so front and back are never asked of an empty sound.
double seamOf(const Samples& x) {
  double largest = 0;
  for (std::size_t i = 1; i < x.size(); ++i) largest = std::max(largest, std::abs(x[i] - x[i - 1]));
  return largest > 0 ? std::abs(x.front() - x.back()) / largest : 0;
}

std::string endText(double level) {
  if (level < Silence) return "-";
  char text[32];
  std::snprintf(text, sizeof text, "%.0f", decibelsOf(level));
  return text;
}

double endLevel(const std::string& text) {
  return text == "-" ? 0 : factorOf(std::stod(text));
}

// Splits at white space, so a name must be a single word. The word "seam" in the start column
// marks an endless sound, whose last column is then a ratio and not a level; its first and last
// stay 0.
Measured readRow(const std::string& line) {
  std::istringstream text(line);
  Measured row;
  std::string start, end;
  text >> row.name >> row.seconds >> row.loudness >> row.loudestMoment >> row.truePeak >> row.centreHertz >>
      row.phoneLoss >> start >> end;
  if (!text) throw std::runtime_error("a broken line of measurements: " + line);
  row.endless = start == "seam";
  if (row.endless) {
    row.seam = std::stod(end);
  } else {
    row.first = endLevel(start);
    row.last = endLevel(end);
  }
  return row;
}

void compareSound(const Measured& now, const Measured& then, std::vector<std::string>& complaints) {
  // Length and centre may move by 5 % of the old value, so a centre of 2000 Hz has 100 Hz of room.
  constexpr double MostDecibels = 1, MostPart = 0.05;
  const struct {
    const char* what;
    double now, then, tolerance;
  } numbers[] = {
      {"length in s", now.seconds, then.seconds, MostPart * then.seconds},
      {"loudness in LUFS", now.loudness, then.loudness, MostDecibels},
      {"loudest moment in LUFS", now.loudestMoment, then.loudestMoment, MostDecibels},
      {"true peak in dB", now.truePeak, then.truePeak, MostDecibels},
      {"centre in Hz", now.centreHertz, then.centreHertz, MostPart * then.centreHertz},
      {"loss on a phone in dB", now.phoneLoss, then.phoneLoss, MostDecibels},
  };
  for (const auto& number : numbers) {
    // A difference that is not a number fails this test too, and so is reported.
    if (std::abs(number.now - number.then) <= number.tolerance) continue;
    char text[200];
    std::snprintf(text, sizeof text, "%s: %s is %.2f, was %.2f", now.name.c_str(), number.what, number.now,
                  number.then);
    complaints.push_back(text);
  }
  if (now.endless != then.endless) complaints.push_back(now.name + ": only one of the two goes round");
}

void checkEnds(const Measured& sound, std::vector<std::string>& complaints) {
  constexpr double WidestSeam = 0.5;
  if (sound.endless && sound.seam > WidestSeam) complaints.push_back(sound.name + ": the seam can be heard");
  if (!sound.endless && std::max(sound.first, sound.last) > Silence) {
    complaints.push_back(sound.name + ": clicks, because it doesn't begin and end in silence");
  }
}

}  // namespace

Measured measure(const std::string& name, const Stereo& sound, bool endless) {
  Samples middle(sound.size());
  for (std::size_t i = 0; i < middle.size(); ++i) middle[i] = (sound.left[i] + sound.right[i]) / 2;
  Measured row;
  row.name = name;
  row.seconds = static_cast<double>(sound.size()) / SampleRate;
  row.loudness = integratedLoudness(sound);
  row.loudestMoment = loudestMoment(sound);
  row.truePeak = decibelsOf(std::max(truePeak(sound.left), truePeak(sound.right)));
  row.centreHertz = centreOf(middle);
  row.phoneLoss = phoneLoss(sound);
  row.endless = endless;
  row.first = std::max(std::abs(sound.left.front()), std::abs(sound.right.front()));
  row.last = std::max(std::abs(sound.left.back()), std::abs(sound.right.back()));
  row.seam = seamOf(middle);
  return row;
}

double widthOf(const Stereo& sound) {
  Samples middle(sound.size()), side(sound.size());
  for (std::size_t i = 0; i < sound.size(); ++i) {
    middle[i] = sound.left[i] + sound.right[i];
    side[i] = sound.left[i] - sound.right[i];
  }
  // decibelsOf expects amplitudes, and energies are their squares, so the result is halved: a side
  // with a hundredth of the middle's energy gives -40 / 2 = -20 dB.
  return decibelsOf(energyOf(side) / energyOf(middle)) / 2;
}

double presenceOf(const Stereo& sound) {
  const Samples from(sound.size(), 2000), to(sound.size(), 5000);
  double whole = 0, present = 0;
  for (const Samples* channel : {&sound.left, &sound.right}) {
    Samples x = *channel;
    whole += energyOf(x);
    for (int pass = 0; pass < 2; ++pass) {
      x = filtered(filtered(x, from, 0.707, Pass::High), to, 0.707, Pass::Low);
    }
    present += energyOf(x);
  }
  return decibelsOf(present / whole) / 2;
}

std::string tableOf(const std::vector<Measured>& rows) {
  std::string table = Head;
  for (const Measured& row : rows) {
    char text[200];
    std::snprintf(text, sizeof text, "\t%.2f\t%.1f\t%.1f\t%.1f\t%.0f\t%.1f\t", row.seconds, row.loudness,
                  row.loudestMoment, row.truePeak, row.centreHertz, row.phoneLoss);
    table += row.name + text;
    std::snprintf(text, sizeof text, "seam\t%.2f", row.seam);
    table += row.endless ? text : endText(row.first) + "\t" + endText(row.last);
    table += "\n";
  }
  return table;
}

std::vector<Measured> readTable(const std::string& text) {
  std::istringstream lines(text);
  std::string line;
  std::getline(lines, line);  // the head
  std::vector<Measured> rows;
  while (std::getline(lines, line)) rows.push_back(readRow(line));
  return rows;
}

std::vector<std::string> compare(const std::vector<Measured>& now, const std::vector<Measured>& yardstick) {
  std::map<std::string, Measured> known;
  for (const Measured& row : yardstick) known[row.name] = row;
  std::vector<std::string> complaints;
  for (const Measured& row : now) {
    checkEnds(row, complaints);
    const auto then = known.find(row.name);
    if (then == known.end()) {
      complaints.push_back(row.name + ": not measured yet");
      continue;
    }
    compareSound(row, then->second, complaints);
    // What is left at the end has no partner in now. A name that comes twice in now finds nothing
    // the second time and is reported as not measured yet.
    known.erase(then);
  }
  for (const auto& [name, row] : known) complaints.push_back(name + ": measured once, but made no more");
  return complaints;
}

}  // namespace synth
