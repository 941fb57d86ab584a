/*
 * Makes the raw samples of one layer, by one of several methods that the layer's source chooses. A
 * tone reads a prepared cycle at a moving phase, a string feeds a delay line back into itself, a
 * bar adds up decaying sines, and noise is drawn at random. All random numbers come from the
 * caller's generator, so the order of calls has a part in the result. Strings and bars draw none
 * and take just the first value of the pitch, so they don't glide.
 */
#include "synth/Source.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace synth {

namespace {

// A tone's cycle gets as many harmonics as fit below this at its highest pitch.
constexpr double HighestHarmonic = 16000;  // Hz
// Modes of a bar above this are left out.
constexpr double HighestMode = 15000;

// Lies from 0 up to 1 for negative numbers too: -0.25 gives 0.75. FM can push a phase below zero,
// and readCycle needs a place within the cycle.
double fraction(double x) {
  return x - std::floor(x);
}

const Motion& pitchOf(const Layer& layer) {
  if (!layer.pitch) throw std::runtime_error("a layer needs a pitch");
  return *layer.pitch;
}

Samples pitchCurve(const Layer& layer, std::size_t count, Random& random) {
  Samples hertz = pitchOf(layer).follow(count, Motion::Shape::Ratio);
  if (layer.vibrato) {
    constexpr double RiseSeconds = 0.25;
    for (std::size_t i = 0; i < count; ++i) {
      const double second = static_cast<double>(i) / SampleRate;
      // With a delay of 0.3 s the vibrato is absent until then, half as deep at 0.425 s and full
      // from 0.55 s. Growing from nothing, it makes no jump in pitch wherever its sine happens to
      // stand.
      const double depth = std::clamp((second - layer.vibrato->delaySeconds) / RiseSeconds, 0.0, 1.0);
      if (depth == 0) continue;
      const double bend = sineOfTurns(second * layer.vibrato->turnsPerSecond);
      hertz[i] *= semitoneFactor(layer.vibrato->semitones * depth * bend);
    }
  }
  if (layer.shake) {
    const Samples bends = drift(count, layer.shake->turnsPerSecond, random);
    for (std::size_t i = 0; i < count; ++i) hertz[i] *= semitoneFactor(layer.shake->depth * bends[i]);
  }
  return hertz;
}

// An oscillator with a colour of its own.
Samples tone(const Layer& layer, std::size_t count, Random& random) {
  const Samples hertz = pitchCurve(layer, count, random);
  // One cycle serves the whole layer, so its highest pitch decides: at 440 Hz, 16000 / 440 leaves
  // 36 harmonics. The fundamental stays however high the pitch. There must be at least one sample
  // to look at.
  const double highest = *std::max_element(hertz.begin(), hertz.end());
  const std::size_t harmonics = std::max(1, static_cast<int>(HighestHarmonic / highest));
  const Samples cycle = cycleOf(layer.harmonics, harmonics);
  const Samples depth = layer.fm ? layer.fm->depth.follow(count, Motion::Shape::Line) : Samples();

  Samples out(count);
  double phase = 0, modulator = 0;
  double gust = 0, breath = 0;
  for (std::size_t i = 0; i < count; ++i) {
    double shifted = phase;
    if (layer.fm) {
      modulator = fraction(modulator + hertz[i] * layer.fm->ratio / SampleRate);
      // The depth is in radians and the phase in turns, hence the division. Only the reading place
      // is shifted, while the phase itself runs on, so the modulation can't pile up in it.
      shifted = fraction(phase + depth[i] / Turn * sineOfTurns(modulator));
    }
    out[i] = readCycle(cycle, shifted);
    phase = fraction(phase + hertz[i] / SampleRate);
    if (layer.air > 0) {  // lips: a narrow band of breath round the pitch
      // Two smoothings in a row, each going 3 hundredths of the way at every sample, leave only
      // the slow part of the noise. It sways the loudness and is not added as a hiss.
      gust += 0.03 * (random.next() - gust);
      breath += 0.03 * (gust - breath);
      out[i] *= 1 + layer.air * 16 * breath;
    }
  }
  return out;
}

// The kink that a fingertip leaves in a string, as long as one period.
Samples pluckedShape(const Layer& layer, std::size_t size) {
  // The two levels sum to zero: with 100 samples and a place of 0.2, 20 stand at 0.05 and 80 at
  // -0.0125. A constant part would go round the string with hardly any loss. The place must stay
  // below 1, or nothing is left for the second level.
  const std::size_t place = std::max<std::size_t>(1, size * layer.place);
  Samples shape(size, -1.0 / (size - place));
  std::fill_n(shape.begin(), place, 1.0 / place);
  const std::size_t width = std::clamp<std::size_t>(SampleRate / layer.bright / 2, 1, size);
  for (int pass = 0; pass < 3; ++pass) {
    double total = 0;
    // A running mean round the ring: the total starts with the last samples, which come just
    // before the first, so the end joins the start without a step. Adding the size before taking
    // the width off keeps the index from going below zero.
    for (std::size_t i = size - width; i < size; ++i) total += shape[i];
    Samples soft(size);
    for (std::size_t i = 0; i < size; ++i) {
      total += shape[i] - shape[(i + size - width) % size];
      soft[i] = total / width;
    }
    shape = soft;
  }
  const double peak = peakOf(shape);
  for (double& x : shape) x /= peak;
  return shape;
}

// A plucked string: the kink runs round a delay line and loses its highs at each turn.
Samples string(const Layer& layer, std::size_t count) {
  const double hertz = pitchOf(layer).first();
  // Higher strings ring shorter: at 440 Hz about 0.76 of the time given for 220.
  const double ring = layer.ringSeconds * power(220 / hertz, 0.4);
  // The softening filter in the loop delays by about `dull` samples itself; without this the
  // string would sound flat.
  const double period = SampleRate / hertz - layer.dull;
  // Holding back 0.2 leaves the all-pass between 0.2 and 1.2 samples. A period of 100.5 gives 100
  // whole samples, a rest of 0.5 and a coefficient of 1/3.
  const std::size_t size = static_cast<std::size_t>(std::max(0.0, period - 0.2));
  if (size < 2) throw std::runtime_error("a string can't sound that high");
  const double rest = period - size;  // what the whole samples leave, an all-pass delays
  const double allPass = (1 - rest) / (1 + rest);
  // The loss of one turn, such that the turns made in `ring` seconds multiply to a thousandth, 60
  // dB down. The softening takes more from the highs.
  const double loss = power(10, -3 / (hertz * ring));

  Samples line = pluckedShape(layer, size);
  Samples out(count);
  double last = 0, before = 0, delayed = 0;
  for (std::size_t i = 0, at = 0; i < count; ++i) {
    out[i] = line[at];
    const double softened = loss * ((1 - layer.dull) * out[i] + layer.dull * last);
    last = out[i];
    delayed = allPass * (softened - delayed) + before;
    before = softened;
    // The sample just played is replaced by what will sound one turn later.
    line[at] = delayed;
    if (++at == size) at = 0;
  }
  constexpr std::size_t LeavingSamples = 40;  // the fingertip leaves in a millisecond
  for (std::size_t i = 0; i < std::min(count, LeavingSamples); ++i) {
    out[i] *= static_cast<double>(i) / LeavingSamples;
  }
  return out;
}

// A struck bar, bell or block: a few ringing modes.
Samples bar(const Layer& layer, std::size_t count) {
  const double hertz = pitchOf(layer).first();
  Samples out(count);
  for (const Layer::Mode& mode : layer.modes) {
    const double modeHertz = hertz * mode.ratio;
    if (modeHertz > HighestMode) continue;
    // With `shorter` at 1 a bar at 880 Hz rings half as long as at 440; with 0 the pitch doesn't
    // matter.
    const double seconds = mode.seconds * power(440 / hertz, layer.shorter);
    const double radius = power(10, -3 / (seconds * SampleRate));
    const double angle = Turn * modeHertz / SampleRate;
    const double c1 = 2 * radius * cosine(angle);
    const double c2 = radius * radius;
    double y1 = 0;
    // These two starting values make the recursion yield a decaying sine that sets out from zero,
    // with no sine to work out for each sample.
    double y2 = -factorOf(mode.decibels) * sine(angle) / radius;
    // At `seconds` a mode is 60 dB down, and at 1.3 times that 78, where it can stop unheard.
    for (std::size_t i = 0; i < std::min(count, samplesIn(seconds * 1.3)); ++i) {
      const double y = c1 * y1 - c2 * y2;
      out[i] += y;
      y2 = y1;
      y1 = y;
    }
  }
  const std::size_t touch = std::max<std::size_t>(1, samplesIn(layer.malletSeconds));
  for (std::size_t i = 0; i < std::min(touch, count); ++i) {
    const double x = static_cast<double>(i) / touch;
    // Rises fast and levels off: halfway through the touch it is already at 0.75. A touch of no
    // length counts as one sample, so nothing is divided by zero.
    out[i] *= x * (2 - x);
  }
  return out;
}

Samples noise(std::size_t count, Random& random) {
  Samples out(count);
  for (double& x : out) x = random.next();
  return out;
}

}  // namespace

Samples cycleOf(const std::vector<double>& harmonics, std::size_t count) {
  // The extra step at the end repeats the first, so readCycle may look one step ahead without
  // wrapping.
  Samples cycle(CycleSteps + 1);
  for (std::size_t k = 1; k <= std::min(count, harmonics.size()); ++k) {
    for (std::size_t i = 0; i <= CycleSteps; ++i) {
      // Harmonic k walks through the same sine table k times as fast. The list starts with the
      // fundamental at index 0.
      cycle[i] += harmonics[k - 1] * sineCycle()[i * k % CycleSteps];
    }
  }
  const double peak = peakOf(cycle);
  // A cycle without any harmonics stays silent and is not divided by zero.
  if (peak > 0) {
    for (double& x : cycle) x /= peak;
  }
  return cycle;
}

Samples sourceOf(const Layer& layer, std::size_t count, Random& random) {
  switch (layer.source) {
    case Layer::Source::Tone:
      return tone(layer, count, random);
    case Layer::Source::String:
      return string(layer, count);
    case Layer::Source::Bar:
      return bar(layer, count);
    case Layer::Source::Noise:
      return noise(count, random);
    case Layer::Source::Voice:
      return voice(layer, count, random);
  }
  return {};
}

}  // namespace synth
