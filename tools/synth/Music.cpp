/*
 * Plays each part of a score onto a stage and makes a finished stereo sound of it. An instrument
 * with a line goes through sing, where joined notes become one take; the others go through strike,
 * which fetches strokes from a shelf the parts share. renderMusic then mixes dry sound and room,
 * widens the sides and sets the level last, because widening changes loudness and peaks.
 * loudnessOf plays a single part the same way, but reads only the dry sound.
 */
#include "synth/Music.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "synth/Loudness.h"
#include "synth/Room.h"
#include "synth/Take.h"

namespace synth {

namespace {

using Notes = std::vector<Score::Note>;

constexpr double Ceiling = -7;  // dB
constexpr double RoomSeconds = 0.55;
constexpr double SameTime = 1e-6;  // beats

// What the players play, dry and as the room hears it.
class Stage {
 public:
  Stage(std::size_t size, bool endless) : _dry(size), _toRoom(size), _endless(endless) {}

  void add(const Samples& take, double second, double decibels, const Score::Part& part) {
    const double level = factorOf(part.gain + decibels);
    _dry.add(take, second, level, {part.pan, part.pan}, _endless);
    _toRoom.add(take, second, level * factorOf(part.room), {part.pan, part.pan}, _endless);
  }

  const Stereo& dry() const { return _dry; }
  // Leaves the stage empty.
  Stereo sound() {
    Stereo sound = std::move(_dry);
    sound.add(echoesOf(std::move(_toRoom), RoomSeconds));
    return sound;
  }

 private:
  Stereo _dry, _toRoom;
  const bool _endless;
};

// How hard a stroke is, in steps: softest to hardest.
constexpr int Softest = -3, Hardest = 2;
constexpr double DecibelsPerStep = 3;
constexpr int TakesPerTone = 4;

// A harder stroke is brighter, and no two are quite alike.
void colour(Layer& layer, int hardness, Random& random) {
  for (Layer::Mode& mode : layer.modes) {
    if (mode.ratio <= 1) continue;
    // Ratio 2 has a share of 0.8 and ratios from 10 up have 1.6, so hardness 2 adds 4.8 dB to the
    // one and 9.6 dB to the others, before the random part.
    const double share = std::min(1.6, 0.6 + 0.1 * mode.ratio);  // the highest modes gain most
    mode.decibels += DecibelsPerStep * hardness * share + 2 * random.next();
    mode.seconds *= 1 + 0.1 * random.next();
  }
  const double brighter = power(2, 0.35 * hardness);
  layer.malletSeconds /= brighter;
  layer.bright *= brighter * (1 + 0.07 * random.next());
  layer.place *= 1 + 0.12 * random.next();
  if (layer.source == Layer::Source::Bar || layer.source == Layer::Source::String) {
    layer.transpose(0.03 * random.next());
  }
}

// Each stroke is made once, and taken from the shelf after that.
class StrokeShelf {
 public:
  explicit StrokeShelf(const Instruments& instruments) : _instruments(instruments) {}

  // The key seeds the random source as well, so a stroke is the same whichever part asks for it
  // first. The reference stays good while later strokes are added, because a std::map doesn't move
  // its entries. Pitch "x" keeps the instrument's own pitch.
  const Samples& stroke(const std::string& instrument, const std::string& pitch, int variant, int hardness) {
    const std::string name =
        instrument + " " + pitch + " " + std::to_string(variant) + " " + std::to_string(hardness);
    const auto known = _strokes.find(name);
    if (known != _strokes.end()) return known->second;
    Layer layer = _instruments.named(instrument);
    if (pitch != "x") layer.pitch = hertzOf(pitch);
    Random random(name);
    colour(layer, hardness, random);
    return _strokes[name] = take(layer, random);
  }

 private:
  const Instruments& _instruments;
  std::map<std::string, Samples> _strokes;
};

// Notes without a rest between them are one breath: the pitch glides, the tongue dips, and louder is
// brighter.
Layer breathOf(Layer layer, const Notes& phrase, const Score& score) {
  constexpr double ScoopSeconds = 0.07;
  constexpr double LongSeconds = 0.9, Relaxed = 0.75;  // a long note leans on its start
  const double start = score.secondAt(phrase.front().beat);
  const double firstHertz = hertzOf(phrase.front().pitches.front());
  const auto levelOf = [&](const Score::Note& note) {  // up is louder
    const double octaves = logarithm(hertzOf(note.pitches.front()) / firstHertz) / logarithm(2);
    return factorOf(note.force + 3 * octaves);
  };
  Motion level = 0;
  Motion brightness = 0.4;
  const auto blow = [&](double to, double seconds) {
    level.moveTo(to, seconds);
    brightness.moveTo(power(std::clamp(to, 0.15, 2.0), 0.5), seconds);
  };

  Motion pitch = firstHertz * layer.scoop;
  pitch.moveTo(firstHertz, ScoopSeconds);
  blow(levelOf(phrase.front()), layer.attackSeconds);
  for (std::size_t i = 1; i < phrase.size(); ++i) {
    // moveTo takes lengths, not moments, so each wait is what remains after the seconds already
    // laid down. The least waits keep lengths above 0 when notes come faster than the glide; the
    // next wait is then shorter and catches up.
    const double second = score.secondAt(phrase[i].beat) - start;
    const double glide = layer.glideSeconds * (phrase[i].slides ? 3 : 1);
    pitch.moveTo(pitch.last(), std::max(0.001, second - glide / 2 - pitch.seconds()));
    pitch.moveTo(hertzOf(phrase[i].pitches.front()), glide);
    // A slide isn't tongued: the level holds on, and the note's own force is not used.
    if (phrase[i].slides) continue;
    // The dip starts 0.03 s before the beat and takes 0.02 s, so the lowest level comes 0.01 s
    // before the beat and the new one is reached 0.025 s after it.
    const double held = second - level.seconds() - 0.03;
    blow(level.last() * (held > LongSeconds ? Relaxed : 1), std::max(0.002, held));
    blow(level.last() * layer.tongue, 0.02);
    blow(levelOf(phrase[i]), 0.035);
  }
  const double end = score.secondAt(phrase.back().beat + phrase.back().beats) - start;
  blow(level.last() * Relaxed, std::max(0.02, end - layer.breathSeconds - level.seconds()));
  blow(0, layer.releaseSeconds);

  layer.pitch = pitch;
  layer.envelope = level;
  if (layer.low) layer.low = brightness.scaled(layer.low->first());
  layer.lengthSeconds = level.seconds();
  return layer;
}

void sing(const Score::Part& part, const Layer& instrument, const Score& score, Stage& stage,
          Random& random) {
  const Notes notes = score.notesOf(part);
  Notes phrase;
  for (std::size_t i = 0; i < notes.size(); ++i) {
    phrase.push_back(notes[i]);
    const double end = notes[i].beat + notes[i].beats;
    // The phrase goes on if the next note starts by the end of this one, overlaps included; the
    // last note always closes it. SameTime forgives rounding in the beats.
    if (i + 1 < notes.size() && notes[i + 1].beat <= end + SameTime) continue;
    // 0 dB here, since the envelope already holds the force of the notes.
    stage.add(take(breathOf(instrument, phrase, score), random), score.secondAt(phrase.front().beat), 0,
              part);
    phrase.clear();
  }
}

// A finger stops the string when the note is over.
Samples damped(const Samples& take, double seconds, double dampSeconds) {
  const std::size_t keep = std::min(take.size(), samplesIn(std::max(0.03, seconds)));
  const std::size_t fall = samplesIn(dampSeconds);
  Samples result(take.begin(), take.begin() + std::min(take.size(), keep + fall));
  for (std::size_t i = keep; i < result.size(); ++i) {
    // Halfway through the fall a quarter of the level is left. With a fall of 0 samples the result
    // ends at keep, so this division is never reached.
    const double left = 1 - static_cast<double>(i - keep) / fall;
    result[i] *= left * left;
  }
  return result;
}

void strike(const Score::Part& part, const Layer& instrument, const Score& score, StrokeShelf& shelf,
            Stage& stage, Random& random) {
  for (const Score::Note& note : score.notesOf(part)) {
    const double start = score.secondAt(note.beat) + part.looseSeconds * random.next();
    const double seconds = score.secondAt(note.beat + note.beats) - start;
    const double force = note.force + 0.8 * random.next();
    // Steps of 3 dB: a force of -2 gives 0, a force of 0 rounds 0.67 up to 1, and a force of 4
    // gives 2, as does anything above it.
    const int hardness =
        std::clamp(static_cast<int>(std::lround((force + 2) / DecibelsPerStep)), Softest, Hardest);
    for (std::size_t i = 0; i < note.pitches.size(); ++i) {
      const int variant = static_cast<int>((random.next() + 1) / 2 * TakesPerTone);
      const Samples& whole = shelf.stroke(part.instrument, note.pitches[i], variant, hardness);
      // A loose hand may come in before the piece begins, so the time is held at 0 or later.
      const double second = std::max(0.0, start + i * part.strumSeconds);
      if (instrument.dampSeconds) {
        stage.add(damped(whole, seconds, *instrument.dampSeconds), second, force, part);
      } else {
        stage.add(whole, second, force, part);
      }
    }
  }
}

void play(const std::string& piece, const Score::Part& part, const Score& score,
          const Instruments& instruments, StrokeShelf& shelf, Stage& stage) {
  const Layer instrument = instruments.named(part.instrument);
  // Each part has its own source, so a change in one part doesn't shift the loose timing of the
  // others.
  Random random(piece + part.name);
  if (instrument.line) {
    sing(part, instrument, score, stage, random);
  } else {
    strike(part, instrument, score, shelf, stage, random);
  }
}

// Small speakers and headphones alike show a room only by its sides. The bass stays in the middle.
void widen(Stereo& sound) {
  constexpr double Wider = 1.5, FromHertz = 220;
  const double keep = exponential(-Turn * FromHertz / SampleRate);
  double low = 0;
  for (std::size_t i = 0; i < sound.size(); ++i) {
    const double middle = (sound.left[i] + sound.right[i]) / 2;
    const double side = (sound.left[i] - sound.right[i]) / 2;
    // low follows what the side holds below about 220 Hz and passes unchanged; only the rest
    // grows, by half. The middle is untouched, so left plus right stays what it was.
    low = side + keep * (low - side);
    const double wide = low + Wider * (side - low);
    sound.left[i] = middle + wide;
    sound.right[i] = middle - wide;
  }
}

}  // namespace

Stereo renderMusic(const std::string& name, const Score& score, const Instruments& instruments) {
  const bool endless = score.has("loop");
  // An endless piece is exactly as long as its score; any other gets time to ring out, 2 s unless
  // the score gives a number.
  const double ringSeconds = endless ? 0 : score.number("ring").value_or(2);
  Stage stage((score.seconds() + ringSeconds) * SampleRate + 0.5, endless);
  StrokeShelf shelf(instruments);
  for (const Score::Part& part : score.parts()) play(name, part, score, instruments, shelf, stage);
  Stereo sound = stage.sound();
  widen(sound);
  if (!endless) closeEnds(sound);
  const double level = score.number("level").value_or(-21);
  // The limit allows for the gain still to come: at a loudness of -18 and a level of -21 that gain
  // is -3 dB, so the limit is -4 dB, which the gain brings down to -7. Holding peaks can change
  // the loudness, so it is measured again for the next step.
  holdPeaks(sound, factorOf(Ceiling + integratedLoudness(sound) - level));
  bringToLevel(sound, integratedLoudness(sound), level, Ceiling);
  return sound;
}

std::vector<double> loudnessOf(const Score::Part& part, const Score& score, const Instruments& instruments) {
  Stage stage(samplesIn(score.seconds()), true);
  StrokeShelf shelf(instruments);
  play("", part, score, instruments, shelf, stage);
  std::vector<double> result;
  for (const Score::Passage& passage : score.passages()) {
    const std::size_t from = samplesIn(score.secondAt(passage.beat));
    // Rounding could put the end of the last passage beyond the stage, hence the limit.
    const std::size_t to =
        std::min(stage.dry().size(), samplesIn(score.secondAt(passage.beat + passage.beats)));
    Stereo heard(0);
    heard.left.assign(stage.dry().left.begin() + from, stage.dry().left.begin() + to);
    heard.right.assign(stage.dry().right.begin() + from, stage.dry().right.begin() + to);
    result.push_back(integratedLoudness(heard));
  }
  return result;
}

}  // namespace synth
