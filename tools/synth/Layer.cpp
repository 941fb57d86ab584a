/*
 * Builds a Layer from the words of a JSON description. Instruments::layer first merges in the
 * instrument named by "on", as often as one is named, then looks up each word in a table and lets
 * its setter write into a fresh Layer, so words left out keep their defaults and unknown words
 * throw. No two setters write the same field, so the order of words doesn't matter. The finished
 * Layer can tell how long one stroke of it lasts and can be moved in pitch.
 */
#include "synth/Layer.h"

#include <algorithm>
#include <map>
#include <sstream>
#include <stdexcept>

#include "synth/Speech.h"

namespace synth {

namespace {

// A string is read as a note, so "A4" gives 440; a number passes unchanged.
double hertzFrom(const Json& value) {
  return value.is_string() ? hertzOf(value) : value.get<double>();
}

// One array may mix notes and numbers. Envelopes and modulation depths come through here too,
// which works because numbers are never converted.
Motion motionFrom(const Json& value) {
  if (!value.is_array()) return hertzFrom(value);
  std::vector<double> points;
  for (const Json& point : value) points.push_back(hertzFrom(point));
  return Motion(points);
}

Layer::Source sourceFrom(const Json& value) {
  static const std::map<std::string, Layer::Source> Sources = {{"tone", Layer::Source::Tone},
                                                               {"string", Layer::Source::String},
                                                               {"bar", Layer::Source::Bar},
                                                               {"noise", Layer::Source::Noise},
                                                               {"voice", Layer::Source::Voice}};
  // An unknown source throws here instead of quietly staying a tone.
  return Sources.at(value);
}

// Splits at white space of any length, so extra spaces give no empty words and an empty string
// gives an empty list.
std::vector<std::string> wordsFrom(const Json& value) {
  std::istringstream text(value.get<std::string>());
  std::vector<std::string> words;
  for (std::string word; text >> word;) words.push_back(word);
  return words;
}

Layer::Wobble wobbleFrom(const Json& value) {
  return {value.at(0), value.at(1)};
}

// A layer's "vary" replaces its instrument's as a whole, since resolved merges word by word:
// {"pitch": 0.3} on an instrument with {"gain": 2} leaves varyGain at 0.
void setVariation(Layer& layer, const Json& value) {
  for (const auto& [what, amount] : value.items()) {
    if (what == "gain") {
      layer.varyGain = amount;
    } else if (what == "pitch") {
      layer.varyPitch = amount;
    } else if (what == "pan") {
      layer.varyPan = amount;
    } else {
      throw std::runtime_error("nothing varies by '" + what + "'");
    }
  }
}

using Setter = void (*)(Layer&, const Json&);

// Every word that a layer may use.
const std::map<std::string, Setter> Fields = {
    {"is", [](Layer& l, const Json& v) { l.source = sourceFrom(v); }},
    {"pitch", [](Layer& l, const Json& v) { l.pitch = motionFrom(v); }},
    {"harmonics", [](Layer& l, const Json& v) { l.harmonics = v.get<std::vector<double>>(); }},
    {"vibrato",
     [](Layer& l, const Json& v) {
       // Values go by position: turns per second, semitones, delay. A missing one makes at()
       // throw.
       l.vibrato = Layer::Vibrato{v.at(0), v.at(1), v.at(2)};
     }},
    {"shake", [](Layer& l, const Json& v) { l.shake = wobbleFrom(v); }},
    {"fm",
     [](Layer& l, const Json& v) {
       // Only the depth may move through several points; the ratio is a single number.
       l.fm = Layer::ModulatedPhase{v.at(0), motionFrom(v.at(1))};
     }},
    {"air", [](Layer& l, const Json& v) { l.air = v; }},
    {"modes",
     [](Layer& l, const Json& v) {
       l.modes.clear();
       for (const Json& mode : v) l.modes.push_back({mode.at(0), mode.at(1), mode.at(2)});
     }},
    {"mallet", [](Layer& l, const Json& v) { l.malletSeconds = v; }},
    {"shorter", [](Layer& l, const Json& v) { l.shorter = v; }},
    {"ring", [](Layer& l, const Json& v) { l.ringSeconds = v; }},
    {"dull", [](Layer& l, const Json& v) { l.dull = v; }},
    {"bright", [](Layer& l, const Json& v) { l.bright = v; }},
    {"place", [](Layer& l, const Json& v) { l.place = v; }},
    {"say", [](Layer& l, const Json& v) { l.say = v; }},
    {"tract", [](Layer& l, const Json& v) { l.tract = v; }},
    {"bleat",
     [](Layer& l, const Json& v) {
       l.bleat = {v.at(0), v.at(1), v.at(2)};
     }},
    {"growl", [](Layer& l, const Json& v) { l.growl = v; }},
    {"soft", [](Layer& l, const Json& v) { l.soft = v; }},
    {"high", [](Layer& l, const Json& v) { l.high = motionFrom(v); }},
    {"band", [](Layer& l, const Json& v) { l.band = motionFrom(v); }},
    {"low", [](Layer& l, const Json& v) { l.low = motionFrom(v); }},
    {"q", [](Layer& l, const Json& v) { l.q = v; }},
    {"body",
     [](Layer& l, const Json& v) {
       l.body.clear();
       for (const Json& wood : v) l.body.push_back({wood.at(0), wood.at(1), wood.at(2)});
     }},
    {"flutter", [](Layer& l, const Json& v) { l.flutter = wobbleFrom(v); }},
    {"tremble", [](Layer& l, const Json& v) { l.tremble = wobbleFrom(v); }},
    {"env", [](Layer& l, const Json& v) { l.envelope = motionFrom(v); }},
    {"drive", [](Layer& l, const Json& v) { l.driveDecibels = v.get<double>(); }},
    {"length", [](Layer& l, const Json& v) { l.lengthSeconds = v.get<double>(); }},
    {"damp", [](Layer& l, const Json& v) { l.dampSeconds = v.get<double>(); }},
    {"at",
     [](Layer& l, const Json& v) {
       // timesOf takes a list of one as the start of whatever rhythm the layer has, and a longer
       // list as the times themselves if there is no scatter, run or step.
       l.atSeconds = v.is_array() ? v.get<std::vector<double>>() : std::vector<double>{v.get<double>()};
     }},
    {"notes", [](Layer& l, const Json& v) { l.notes = wordsFrom(v); }},
    {"step", [](Layer& l, const Json& v) { l.stepSeconds = v.get<double>(); }},
    {"run",
     [](Layer& l, const Json& v) {
       l.run = Layer::Run{v.at(0), v.at(1), v.at(2)};
     }},
    {"scatter",
     [](Layer& l, const Json& v) {
       l.scatter = Layer::Scatter{v.at(0), v.at(1), v.at(2)};
     }},
    {"gain", [](Layer& l, const Json& v) { l.gain = v; }},
    {"fade", [](Layer& l, const Json& v) { l.fade = v; }},
    {"vary", setVariation},
    {"pan",
     [](Layer& l, const Json& v) {
       // A pair gives the places at the start and the end; a single number fills both, so the
       // sound stays where it is.
       if (v.is_array()) {
         l.pan = {v.at(0), v.at(1)};
       } else {
         l.pan = {v, v};
       }
     }},
    {"line", [](Layer& l, const Json& v) { l.line = v; }},
    {"glide", [](Layer& l, const Json& v) { l.glideSeconds = v; }},
    {"scoop", [](Layer& l, const Json& v) { l.scoop = v; }},
    {"attack", [](Layer& l, const Json& v) { l.attackSeconds = v; }},
    {"tongue", [](Layer& l, const Json& v) { l.tongue = v; }},
    {"breath", [](Layer& l, const Json& v) { l.breathSeconds = v; }},
    {"release", [](Layer& l, const Json& v) { l.releaseSeconds = v; }},
};

}  // namespace

// The first rule that fits wins: a set length goes before the envelope, and the envelope before
// what the source would need by itself. Tones and noise have no length of their own, nor have bars
// and strings without a pitch, so these throw if neither is given.
double Layer::seconds() const {
  if (lengthSeconds) return *lengthSeconds;
  if (envelope) return envelope->seconds();
  if (source == Source::Voice) return Speech(say).seconds() + 0.03;
  if (pitch && source == Source::Bar) {
    double longest = 0;
    for (const Mode& mode : modes) longest = std::max(longest, mode.seconds);
    // Bars above 440 Hz ring for less time, lower ones for longer. At 880 Hz with shorter = 0.5
    // the factor is 0.71, so a longest mode of 2 s gives 2 * 0.71 * 1.1 = 1.56 s.
    return longest * power(440 / pitch->first(), shorter) * 1.1;
  }
  // A string at 220 Hz sounds for just ringSeconds; at 440 Hz, 1.5 s shrinks by 0.76 to 1.14 s.
  if (pitch && source == Source::String) return ringSeconds * power(220 / pitch->first(), 0.4);
  throw std::runtime_error("a layer needs a length or an env");
}

void Layer::transpose(double semitones) {
  // The band and low cutoffs move with the pitch, so that a transposed layer keeps its colour; 12
  // semitones double all three. The high cutoff stays where it is.
  for (std::optional<Motion>* motion : {&pitch, &band, &low}) {
    if (*motion) *motion = (*motion)->scaled(semitoneFactor(semitones));
  }
}

Json Instruments::resolved(const Json& description) const {
  const auto on = description.find("on");
  // This ends the recursion. It is reached only if no chain of instruments leads back to itself.
  if (on == description.end()) return description;
  const auto instrument = _instruments.find(on->get<std::string>());
  if (instrument == _instruments.end()) {
    throw std::runtime_error("there is no instrument '" + on->get<std::string>() + "'");
  }
  Json result = *instrument;
  for (const auto& [word, value] : description.items()) {
    // Copying the description's "on" would name the same instrument again without end. The
    // instrument's own "on", if it has one, stays in the result and is resolved next.
    if (word != "on") result[word] = value;
  }
  // Gains add up where other words replace: an instrument at -6 dB under a layer at -3 gives -9.
  // This must come after the loop, which has just overwritten the instrument's gain.
  result["gain"] = instrument->value("gain", 0.0) + description.value("gain", 0.0);
  return resolved(result);
}

Layer Instruments::layer(const Json& description) const {
  Layer layer;
  const Json words = resolved(description);
  for (const auto& [word, value] : words.items()) {
    const auto field = Fields.find(word);
    if (field == Fields.end()) throw std::runtime_error("a layer knows no '" + word + "'");
    // The setter converts the value, so one of the wrong type throws from here.
    field->second(layer, value);
  }
  return layer;
}

}  // namespace synth
