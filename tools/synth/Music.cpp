#include "synth/Music.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "synth/Loudness.h"
#include "synth/Room.h"
#include "synth/Take.h"

namespace synth {

namespace {

using Notes = std::vector<Score::Note>;

constexpr double Ceiling = -7;  // dB
constexpr double RoomSeconds = 0.55;
constexpr double SameTime = 1e-6;  // beats

struct Event {
  Samples take;
  double second;
  double level;
};

// Strokes that sound the same each time are made once.
class StrokeShelf {
 public:
  explicit StrokeShelf(const Instruments& instruments) : _instruments(instruments) {}

  // Noises differ from stroke to stroke: `variant` chooses one.
  const Samples& stroke(const std::string& instrument, const std::string& pitch, int variant) {
    const std::string name = instrument + " " + pitch + " " + std::to_string(variant);
    const auto known = _strokes.find(name);
    if (known != _strokes.end()) return known->second;
    Layer layer = _instruments.named(instrument);
    if (pitch != "x") layer.pitch = hertzOf(pitch);
    Random random(name);
    return _strokes[name] = take(layer, random);
  }

 private:
  const Instruments& _instruments;
  std::map<std::string, Samples> _strokes;
};

// Notes without a rest between them are one breath: the pitch glides, the tongue dips.
Layer breathOf(Layer layer, const Notes& phrase, const Score& score) {
  constexpr double ScoopSeconds = 0.07;
  const double start = score.secondAt(phrase.front().beat);
  const double firstHertz = hertzOf(phrase.front().pitches.front());
  const auto levelOf = [&](const Score::Note& note) {  // up is louder
    const double octaves = logarithm(hertzOf(note.pitches.front()) / firstHertz) / logarithm(2);
    return factorOf(note.force + 3 * octaves);
  };

  Motion pitch = firstHertz * layer.scoop;
  pitch.moveTo(firstHertz, ScoopSeconds);
  Motion level = 0;
  level.moveTo(levelOf(phrase.front()), layer.attackSeconds);
  for (std::size_t i = 1; i < phrase.size(); ++i) {
    const double second = score.secondAt(phrase[i].beat) - start;
    const double glide = layer.glideSeconds * (phrase[i].slides ? 3 : 1);
    pitch.moveTo(pitch.last(), std::max(0.001, second - glide / 2 - pitch.seconds()));
    pitch.moveTo(hertzOf(phrase[i].pitches.front()), glide);
    if (phrase[i].slides) continue;
    level.moveTo(level.last(), std::max(0.002, second - level.seconds() - 0.03));
    level.moveTo(level.last() * layer.tongue, 0.02);
    level.moveTo(levelOf(phrase[i]), 0.035);
  }
  const double end = score.secondAt(phrase.back().beat + phrase.back().beats) - start;
  level.moveTo(level.last() * 0.8, std::max(0.02, end - layer.breathSeconds - level.seconds()));
  level.moveTo(0, layer.releaseSeconds);

  layer.pitch = pitch;
  layer.envelope = level;
  layer.lengthSeconds = level.seconds();
  return layer;
}

std::vector<Event> sing(const Layer& instrument, const Notes& notes, const Score& score, Random& random) {
  std::vector<Event> events;
  Notes phrase;
  for (std::size_t i = 0; i < notes.size(); ++i) {
    phrase.push_back(notes[i]);
    const double end = notes[i].beat + notes[i].beats;
    if (i + 1 < notes.size() && notes[i + 1].beat <= end + SameTime) continue;
    events.push_back(
        {take(breathOf(instrument, phrase, score), random), score.secondAt(phrase.front().beat), 1});
    phrase.clear();
  }
  return events;
}

// A finger stops the string when the note is over.
void damp(Samples& take, double seconds, double dampSeconds) {
  const std::size_t keep = samplesIn(std::max(0.03, seconds));
  const std::size_t fall = samplesIn(dampSeconds);
  if (take.size() > keep + fall) take.resize(keep + fall);
  for (std::size_t i = keep; i < take.size(); ++i) {
    const double left = 1 - static_cast<double>(i - keep) / fall;
    take[i] *= left * left;
  }
}

// The pulse: the first of two beats is stronger than the second, what lies between is weaker.
double accentAt(double beat) {
  constexpr double OnTheBeat = 0.01;
  if (std::fmod(beat, 2) < OnTheBeat) return 1;
  return std::fmod(beat, 1) < OnTheBeat ? 0 : -1;
}

std::vector<Event> strike(const Score::Part& part, const Layer& instrument, const Notes& notes,
                          const Score& score, Random& random, StrokeShelf& shelf) {
  std::vector<Event> events;
  for (const Score::Note& note : notes) {
    const double start = score.secondAt(note.beat) + part.looseSeconds * random.next();
    const double end = score.secondAt(note.beat + note.beats);
    for (std::size_t i = 0; i < note.pitches.size(); ++i) {
      const bool noise = instrument.source == Layer::Source::Noise;
      const int variant = noise ? static_cast<int>((random.next() + 1) * 2) : 0;
      Samples take = shelf.stroke(part.instrument, note.pitches[i], variant);
      if (instrument.dampSeconds) damp(take, end - start, *instrument.dampSeconds);
      const double force = note.force + accentAt(note.beat) + 0.8 * random.next();
      events.push_back({std::move(take), std::max(0.0, start + i * part.strumSeconds), factorOf(force)});
    }
  }
  return events;
}

}  // namespace

Stereo renderMusic(const std::string& name, const Score& score, const Instruments& instruments) {
  const bool endless = score.has("loop");
  const double ringSeconds = endless ? 0 : score.number("ring").value_or(2);
  const std::size_t size = (score.seconds() + ringSeconds) * SampleRate + 0.5;
  Stereo sound(size), toRoom(size);
  StrokeShelf shelf(instruments);
  for (const Score::Part& part : score.parts()) {
    const Layer instrument = instruments.named(part.instrument);
    const Notes notes = score.notesOf(part);
    Random random(name + part.name);
    const std::vector<Event> events = instrument.line ? sing(instrument, notes, score, random)
                                                      : strike(part, instrument, notes, score, random, shelf);
    for (const Event& event : events) {
      const double level = factorOf(part.gain) * event.level;
      sound.add(event.take, event.second, level, {part.pan, part.pan}, endless);
      toRoom.add(event.take, event.second, level * factorOf(part.room), {part.pan, part.pan}, endless);
    }
  }
  sound.add(echoesOf(toRoom, RoomSeconds));
  if (!endless) closeEnds(sound);
  bringToLevel(sound, integratedLoudness(sound), score.number("level").value_or(-21), Ceiling);
  return sound;
}

}  // namespace synth
