// One voice of a sound, as a recipe describes it: a source, what shapes it, and when it sounds.
#pragma once

#include <array>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <vector>

#include "synth/Motion.h"

namespace synth {

using Json = nlohmann::json;

struct Layer {
  enum class Source { Tone, String, Bar, Noise, Voice };

  struct Mode {  // one way in which a bar rings
    double ratio, decibels, seconds;
  };
  struct Resonance {
    double hertz, q, decibels;
  };
  struct Wobble {
    double turnsPerSecond, depth;
  };
  struct Vibrato {
    double turnsPerSecond, semitones, delaySeconds;
  };
  struct ModulatedPhase {
    double ratio;
    Motion depth;
  };
  struct Run {  // strokes that speed up or slow down
    int count;
    double firstGapSeconds, lastGapSeconds;
  };
  struct Scatter {  // strokes at random times
    int count;
    double fromSeconds, toSeconds;
  };
  struct Bleat {
    double turnsPerSecond = 6, semitones = 0.2, swell = 0.1;
  };

  Source source = Source::Tone;
  std::optional<Motion> pitch;  // Hz

  // Tones; `air` is the breath of a voice too.
  std::vector<double> harmonics = {1};
  std::optional<Vibrato> vibrato;
  std::optional<Wobble> shake;  // random; depth in semitones
  std::optional<ModulatedPhase> fm;
  double air = 0;

  // Bars.
  std::vector<Mode> modes;
  double malletSeconds = 0.001;
  double shorter = 0.5;  // how much faster high bars die away

  // Strings: length of the sound, softness of the finger (0 steel, 0.5 felt), the fingertip's
  // brightness in Hz, and where along the string it plucks.
  double ringSeconds = 1.5;
  double dull = 0.3;
  double bright = 4000;
  double place = 0.2;

  // Voices: what is said, the throat's size (above 1: smaller), and its manner.
  std::string say;
  double tract = 1;
  Bleat bleat;
  double growl = 0;
  double soft = 1.2;

  // Filters and level.
  std::optional<Motion> high, band, low;  // cutoffs in Hz
  double q = 0.7;
  std::vector<Resonance> body;
  std::optional<Wobble> flutter;  // random
  std::optional<Wobble> tremble;  // regular
  std::optional<Motion> envelope;
  std::optional<double> driveDecibels;
  std::optional<double> lengthSeconds;
  std::optional<double> dampSeconds;  // how long a finger takes to stop it

  // When it sounds, how loud and where.
  std::vector<double> atSeconds;  // empty: at the beginning
  std::vector<std::string> notes;
  std::optional<double> stepSeconds;
  std::optional<Run> run;
  std::optional<Scatter> scatter;
  double gain = 0;       // dB
  double fade = 0;       // dB more for each repeat
  double varyGain = 0;   // dB
  double varyPitch = 0;  // semitones
  double varyPan = 0;
  std::array<double, 2> pan = {0, 0};  // from, to; -1 left, 1 right

  // Melody instruments in scores: notes without a rest between them are one breath.
  bool line = false;
  double glideSeconds = 0.04;
  double scoop = 0.97;  // a phrase begins this much too low
  double attackSeconds = 0.035;
  double tongue = 0.35;  // how far the level dips between notes
  double breathSeconds = 0.06;
  double releaseSeconds = 0.07;

  // How long it sounds once.
  double seconds() const;
  // All that has a pitch in it, moved.
  void transpose(double semitones);
};

// The sources that recipes and scores share by name.
class Instruments {
 public:
  explicit Instruments(Json instruments) : _instruments(std::move(instruments)) {}

  // A layer names an instrument with "on" and changes what it likes; gains add up.
  Layer layer(const Json& description) const;
  Layer named(const std::string& instrument) const { return layer(Json{{"on", instrument}}); }

 private:
  Json resolved(const Json& description) const;

  Json _instruments;
};

}  // namespace synth
