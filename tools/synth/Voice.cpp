// An animal's mutter: a buzzing throat and four resonances that move from sound to sound.
#include <algorithm>
#include <array>

#include "synth/Source.h"
#include "synth/Speech.h"

namespace synth {

namespace {

constexpr std::size_t SamplesPerMove = 64;  // the mouth moves every 1.5 ms
constexpr int ResonanceCount = 4;
constexpr double FixedResonance = 3500;  // Hz: the mouth moves only the lower three
constexpr std::array<double, ResonanceCount> Widths = {70, 100, 150, 250};

// A resonance of the mouth: it rings at one frequency and passes lows at their own level.
class Resonator {
 public:
  void tune(double hertz, double width) {
    const double radius = exponential(-Pi * width / SampleRate);
    _c1 = 2 * radius * cosine(Turn * hertz / SampleRate);
    _c2 = radius * radius;
    _level = 1 - _c1 + _c2;
  }

  double next(double x) {
    const double y = _level * x + _c1 * _last - _c2 * _before;
    _before = _last;
    _last = y;
    return y;
  }

 private:
  double _level = 1, _c1 = 0, _c2 = 0;
  double _last = 0, _before = 0;
};

double between(double from, double to, double x) {
  return from + (to - from) * x;
}

// The throat's buzz. High speakers get fewer harmonics, so that nothing folds back.
Samples buzz(const Layer& layer, const Speech& speech, double hertz) {
  constexpr double HighestHarmonic = 9000;
  constexpr double SpareSemitones = 1.2;
  double highest = speech.moments().front().semitones;
  for (const Speech::Moment& moment : speech.moments()) highest = std::max(highest, moment.semitones);
  const int count =
      std::max(3, static_cast<int>(HighestHarmonic / (hertz * semitoneFactor(highest + SpareSemitones))));
  std::vector<double> harmonics(count);
  for (int k = 1; k <= count; ++k) harmonics[k - 1] = 1 / power(k, layer.soft);
  return cycleOf(harmonics, count);
}

class Speaker {
 public:
  explicit Speaker(const Layer& layer)
      : _layer(layer),
        _speech(layer.say),
        _ownHertz(layer.pitch.value_or(200).first()),
        _cycle(buzz(layer, _speech, _ownHertz)) {
    _teeth[0].tune(4600 * layer.tract, 900);
    _teeth[1].tune(6800 * layer.tract, 1400);
  }

  // Brings throat and mouth to where they are at this time. `jitter`: -1 to 1.
  void move(double second, double jitter) {
    const std::vector<Speech::Moment>& moments = _speech.moments();
    while (_at + 1 < moments.size() && moments[_at + 1].second <= second) ++_at;
    const Speech::Moment& from = moments[_at];
    const Speech::Moment& to = moments[std::min(_at + 1, moments.size() - 1)];
    const double gap = to.second - from.second;
    const double x = gap > 0 ? std::clamp((second - from.second) / gap, 0.0, 1.0) : 0;

    const double turn = sineOfTurns(second * _layer.bleat.turnsPerSecond);
    const double semitones = between(from.semitones, to.semitones, x);
    _hertz = _ownHertz * semitoneFactor(semitones + _layer.bleat.semitones * turn + 0.25 * jitter);
    _sung = between(from.voice, to.voice, x) * (1 - _layer.bleat.swell * (0.5 + 0.5 * turn));
    _breath = between(from.breath, to.breath, x);
    _open = std::clamp((between(from.mouth[0], to.mouth[0], x) - 240) / 120, 0.0, 1.0);
    for (int i = 0; i < ResonanceCount; ++i) {
      double resonance = i < 3 ? between(from.mouth[i], to.mouth[i], x) : FixedResonance;
      resonance *= _layer.tract;
      if (i == 0) resonance = std::max(resonance, _hertz * 1.02);  // a singer opens up for high notes
      _resonators[i].tune(resonance, Widths[i] * _layer.tract);
    }
  }

  double next(Random& random) {
    _phase += _hertz / SampleRate;
    if (_phase >= 1) {
      _phase -= 1;
      _offBeat = !_offBeat;
    }
    const double throat = readCycle(_cycle, _phase) * _sung * (1 - _layer.growl * _offBeat);
    const double source = throat + random.next() * (_breath + _layer.air * _sung * (1 - _phase));
    double x = source;
    for (Resonator& resonator : _resonators) x = resonator.next(x);
    return x + _open * hiss(source);
  }

 private:
  // Teeth and lips: what lies above the fourth resonance goes past an open mouth.
  double hiss(double source) {
    constexpr double Level = 0.12;
    const double edge = source - 2 * _lastSource + _sourceBefore;
    _sourceBefore = _lastSource;
    _lastSource = source;
    return Level * (_teeth[0].next(edge) + 0.7 * _teeth[1].next(edge));
  }

  const Layer& _layer;
  const Speech _speech;
  const double _ownHertz;
  const Samples _cycle;
  std::array<Resonator, ResonanceCount> _resonators;
  std::size_t _at = 0;  // the moment of speech
  double _hertz = 0, _sung = 0, _breath = 0;
  double _open = 0;  // the mouth, 0 to 1
  double _phase = 0;
  std::array<Resonator, 2> _teeth;
  double _lastSource = 0, _sourceBefore = 0;
  bool _offBeat = false;  // a growl: every other cycle is weaker
};

}  // namespace

Samples voice(const Layer& layer, std::size_t count, Random& random) {
  const Samples jitter = drift(count, 30, random);
  Speaker speaker(layer);
  Samples out(count);
  for (std::size_t i = 0; i < count; ++i) {
    if (i % SamplesPerMove == 0) speaker.move(static_cast<double>(i) / SampleRate, jitter[i]);
    out[i] = speaker.next(random);
  }

  double last = out.empty() ? 0 : out[0];
  for (double& x : out) {  // the lips: highs leave, lows stay
    const double now = x;
    x -= 0.9 * last;
    last = now;
  }
  const double peak = peakOf(out);
  if (peak > 0) {
    for (double& x : out) x /= peak;
  }
  return out;
}

}  // namespace synth
