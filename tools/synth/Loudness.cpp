/*
 * Measures how loud a sound is and gives it its final shape. Both meters work on the weighted
 * energy of overlapping windows: one takes the loudest window, the other averages those that pass
 * a gate. The meters leave the sound as it is, while the other functions change it in place.
 * bringToLevel relies on the loudness it is handed, so the reading must be taken after the last
 * step that changes the sound.
 */
#include "synth/Loudness.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "synth/Filter.h"

namespace synth {

namespace {

// The ear's weighting for 44.1 kHz: a shelf for the head, then a high pass.
class EarWeighting {
 public:
  // Each stage remembers its last two inputs and outputs, so samples must come in order and each
  // channel needs an EarWeighting of its own.
  double next(double x) {
    for (Biquad& f : _stages) {
      const double y = f.b0 * x + f.b1 * f.x1 + f.b2 * f.x2 - f.a1 * f.y1 - f.a2 * f.y2;
      f.x2 = f.x1;
      f.x1 = x;
      f.y2 = f.y1;
      f.y1 = y;
      // The first stage's output is the second one's input.
      x = y;
    }
    return x;
  }

 private:
  struct Biquad {
    double b0, b1, b2, a1, a2;
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
  };
  std::array<Biquad, 2> _stages = {
      {{1.5308412300503478, -2.6509799951547297, 1.169079079921587, -1.6636551132560204, 0.7125954280732254},
       {1.0, -2.0, 1.0, -1.9891696736297957, 0.9891990357870394}}};
};

// Mean energy of each window of 0.4 s, a new one every 0.1 s.
std::vector<double> windowEnergies(const Stereo& sound) {
  constexpr std::size_t Hop = SampleRate / 10;
  constexpr std::size_t HopsPerWindow = 4;
  EarWeighting leftEar, rightEar;
  std::vector<double> hops;
  for (std::size_t i = 0; i < sound.size(); ++i) {
    if (i % Hop == 0) hops.push_back(0);
    const double left = leftEar.next(sound.left[i]), right = rightEar.next(sound.right[i]);
    // The channels are summed, not averaged: the same signal on both sides counts 3 dB more than
    // on one.
    hops.back() += left * left + right * right;
  }
  // Guarantees at least one window, which loudestMoment needs to find a largest. A sound of 0.1 s
  // is spread over four hops and so measures 6 dB lower than if it went on.
  hops.resize(std::max(hops.size(), HopsPerWindow));
  std::vector<double> energies;
  for (std::size_t i = 0; i + HopsPerWindow <= hops.size(); ++i) {
    double sum = 0;
    for (std::size_t k = 0; k < HopsPerWindow; ++k) sum += hops[i + k];
    energies.push_back(sum / (HopsPerWindow * Hop));
  }
  return energies;
}

double loudnessOf(double energy) {
  // decibelsOf is made for amplitudes, so its result is halved for energy. The tiny addend keeps
  // silence away from the logarithm of 0 and puts it at about -120.7.
  return -0.691 + decibelsOf(energy + 1e-12) / 2;
}

// The loudness of all windows that are louder than the gate.
double gatedLoudness(const std::vector<double>& energies, double gate) {
  double sum = 0;
  int count = 0;
  for (const double energy : energies) {
    if (loudnessOf(energy) <= gate) continue;
    sum += energy;
    ++count;
  }
  return loudnessOf(count > 0 ? sum / count : 0);
}

}  // namespace

double loudestMoment(const Stereo& sound) {
  const std::vector<double> energies = windowEnergies(sound);
  return loudnessOf(*std::max_element(energies.begin(), energies.end()));
}

double integratedLoudness(const Stereo& sound) {
  constexpr double Silence = -70;
  const std::vector<double> energies = windowEnergies(sound);
  // The first pass leaves out silence, the second also what lies 10 or more below the first
  // result: -20 sets the gate at -30. For a silent piece the gate stays at -70.
  return gatedLoudness(energies, std::max(Silence, gatedLoudness(energies, Silence) - 10));
}

void trim(Stereo& sound) {
  // The limit follows the peak, so quiet sounds aren't cut sooner than loud ones: a peak of 0.5
  // sets it at 0.0006 for both sides together. In pure silence it is 0, nothing lies below it, and
  // the length stays.
  const double quiet = 0.0012 * sound.peak();
  std::size_t end = sound.size();
  while (end > 1 && std::abs(sound.left[end - 1]) + std::abs(sound.right[end - 1]) < quiet) --end;
  sound.left.resize(end);
  sound.right.resize(end);
}

void closeEnds(Stereo& sound) {
  constexpr std::size_t OpenSamples = 22;    // 0.5 ms
  constexpr std::size_t CloseSamples = 529;  // 12 ms
  // Short sounds fade over their last quarter: 400 samples get 100, and the full 529 need at least
  // 2116. Below four samples the fade is 0 and its loop never divides.
  const std::size_t fade = std::min(sound.size() / 4, CloseSamples);
  for (Samples* channel : {&sound.left, &sound.right}) {
    for (std::size_t i = 0; i < fade; ++i) {
      (*channel)[channel->size() - 1 - i] *= static_cast<double>(i) / fade;
    }
    for (std::size_t i = 0; i < std::min(channel->size(), OpenSamples); ++i) {
      (*channel)[i] *= static_cast<double>(i) / OpenSamples;
    }
  }
}

void bringToLevel(Stereo& sound, double loudness, double level, double ceiling) {
  constexpr double MostBend = 1.5;  // more would be heard as dirt
  constexpr double Knee = 0.8;
  const double top = factorOf(ceiling);
  double push = factorOf(level - loudness);
  const double peak = sound.peak() * push;
  // A sound with peaks too high for its level is turned down as a whole and ends up quieter than
  // asked. With top at 0.5, a pushed peak of 1 is brought back to 0.75.
  if (peak > top * MostBend) push *= top * MostBend / peak;
  for (Samples* channel : {&sound.left, &sound.right}) {
    // Measured against the ceiling, samples up to 0.8 are only scaled and those above bend towards
    // 1 without reaching it. The highest peak let through, 1.5, comes out at about 0.96.
    for (double& x : *channel) x = top * softClip(x * push / top, Knee);
  }
}

void holdPeaks(Stereo& sound, double level) {
  constexpr std::size_t Block = SampleRate / 100;
  constexpr double Down = 1.12, Up = 1.02;  // the hand's speed, a block
  const std::size_t blocks = (sound.size() + Block - 1) / Block;
  // The hand's place where each block begins, all round: the last block is followed by the first.
  Samples hand(blocks, 1);
  for (std::size_t i = 0; i < sound.size(); ++i) {
    const double peak = std::max(std::abs(sound.left[i]), std::abs(sound.right[i]));
    if (peak <= level) continue;
    const std::size_t block = i / Block;
    // The gain runs in a straight line between the two edges of a block, so both must be low
    // enough for the peak, wherever in the block it lies.
    for (const std::size_t edge : {block, (block + 1) % blocks})
      hand[edge] = std::min(hand[edge], level / peak);
  }
  // Each step looks forwards from one place and backwards from another, so the hand goes down
  // ahead of a peak and comes up slowly after it. A place at 0.5 holds the next to 0.51 and the
  // one before to 0.56. Values only fall, so no peak gets free again, and the second round carries
  // them across the seam.
  for (std::size_t k = 0; k < 2 * blocks; ++k) {
    const std::size_t forth = k % blocks, back = blocks - 1 - forth;
    hand[(forth + 1) % blocks] = std::min(hand[(forth + 1) % blocks], hand[forth] * Up);
    hand[back] = std::min(hand[back], hand[(back + 1) % blocks] * Down);
  }
  for (std::size_t i = 0; i < sound.size(); ++i) {
    const std::size_t block = i / Block;
    const double place = static_cast<double>(i % Block) / Block;
    const double gain = hand[block] + (hand[(block + 1) % blocks] - hand[block]) * place;
    sound.left[i] *= gain;
    sound.right[i] *= gain;
  }
}

}  // namespace synth
