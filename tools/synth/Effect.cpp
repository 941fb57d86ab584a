/*
 * Turns a recipe into a finished stereo effect. Each layer in turn adds its strokes, a take with
 * its time, level and pan, to one list; these are mixed, given their room and brought to level.
 * One random source runs through all layers, so the order of draws is part of the result, and a
 * change to one layer can alter the chance values of those after it. A recipe with a loop gets a
 * buffer of exactly that length and skips the trimming and the fades, which would break the seam.
 */
#include "synth/Effect.h"

#include <algorithm>
#include <stdexcept>

#include "synth/Loudness.h"
#include "synth/Room.h"
#include "synth/Take.h"

namespace synth {

namespace {

constexpr double NoRoom = -60;  // dB
constexpr const char* Rest = ".";

struct Stroke {
  Samples take;
  double second;
  double level;
  std::array<double, 2> pan;
};

// When a layer sounds: once, at a list of times, in steps along its notes, in a run, or scattered.
std::vector<double> timesOf(const Layer& layer, Random& random) {
  const double start = layer.atSeconds.empty() ? 0 : layer.atSeconds.front();
  std::vector<double> times;
  if (layer.scatter) {
    for (int i = 0; i < layer.scatter->count; ++i) {
      times.push_back(random.between(layer.scatter->fromSeconds, layer.scatter->toSeconds));
    }
    // Notes and fade go by a stroke's index, so the random times must be in order for both to
    // follow the clock.
    std::sort(times.begin(), times.end());
  } else if (layer.run) {
    const double change = layer.run->lastGapSeconds / layer.run->firstGapSeconds;
    double time = start;
    for (int i = 0; i < layer.run->count; ++i) {
      times.push_back(time);
      // The gaps change by an equal factor each time, and the last one has i = count - 2. Four
      // strokes from 0.4 to 0.1 s have gaps of 0.4, 0.2 and 0.1 s and fall at 0, 0.4, 0.6 and 0.7
      // s. The max keeps two strokes from dividing by 0.
      time += layer.run->firstGapSeconds * power(change, i / std::max(1.0, layer.run->count - 2.0));
    }
  } else if (layer.stepSeconds) {
    for (std::size_t i = 0; i < layer.notes.size(); ++i) times.push_back(start + i * *layer.stepSeconds);
  } else if (layer.atSeconds.size() > 1) {
    times = layer.atSeconds;
  } else {
    // Notes without a rhythm start together, as a chord; a layer without notes still sounds once.
    times.assign(std::max<std::size_t>(1, layer.notes.size()), start);
  }
  return times;
}

// `endlessSize`: the samples of a sound that goes round, or 0.
void strike(const Layer& layer, Random& random, std::size_t endlessSize, std::vector<Stroke>& strokes) {
  const bool steady = endlessSize > 0 && !layer.envelope && layer.atSeconds.empty() && !layer.scatter;
  const std::vector<double> times = timesOf(layer, random);
  Samples last;
  for (std::size_t i = 0; i < times.size(); ++i) {
    Layer now = layer;
    if (!layer.notes.empty()) {
      // Notes start over when there are more strokes than notes: five strokes on three notes play
      // 1, 2, 3, 1, 2.
      const std::string& note = layer.notes[i % layer.notes.size()];
      if (note == Rest) continue;
      now.pitch = hertzOf(note);
    }
    if (layer.varyPitch != 0) now.transpose(layer.varyPitch * random.next());
    const bool alike = layer.notes.empty() && layer.varyPitch == 0 && layer.source != Layer::Source::Noise;
    // Strokes that would come out the same share one take. Noise is made anew for each, so that
    // its repeats aren't copies.
    if (last.empty() || !alike) last = steady ? endlessTake(now, random, endlessSize) : take(now, random);

    std::array<double, 2> pan = layer.pan;
    if (layer.varyPan != 0) {
      const double shift = layer.varyPan * random.next();
      for (double& side : pan) side = std::clamp(side + shift, -1.0, 1.0);
    }
    // Drawn even where nothing varies: every stroke takes its turn.
    const double varied = layer.varyGain * random.next();
    // Levels add up in dB before they become a factor: with gain -6 and fade -2 the third stroke
    // has -10 dB, plus its variation. Rests count in i, so the fade goes on through them.
    strokes.push_back({last, times[i], factorOf(layer.gain + layer.fade * i + varied), pan});
  }
}

// What goes round has echoes that run round twice, and the second time counts.
Stereo echoes(const Stereo& sound, bool endless) {
  if (!endless) return echoesOf(sound);
  Stereo both;
  both.left = twice(sound.left);
  both.right = twice(sound.right);
  Stereo result = echoesOf(both);
  for (Samples* channel : {&result.left, &result.right}) {
    // The first round began in a silent room. The second already has the tail of the round before
    // it, so that is the one to keep.
    channel->erase(channel->begin(), channel->begin() + sound.size());
  }
  return result;
}

void checkWords(const Json& recipe) {
  for (const auto& [word, value] : recipe.items()) {
    const std::string known[] = {"for", "level", "peak", "room", "loop", "layers"};
    if (std::find(std::begin(known), std::end(known), word) == std::end(known)) {
      throw std::runtime_error("a recipe knows no '" + word + "'");
    }
  }
}

}  // namespace

Stereo renderEffect(const std::string& name, const Json& recipe, const Instruments& instruments) {
  checkWords(recipe);
  Random random(name);
  const std::size_t endlessSize = samplesIn(recipe.value("loop", 0.0));
  const bool endless = endlessSize > 0;
  std::vector<Stroke> strokes;
  for (const Json& layer : recipe.at("layers")) {
    strike(instruments.layer(layer), random, endlessSize, strokes);
  }

  const double roomLevel = recipe.value("room", -16.0);
  const bool inRoom = roomLevel > NoRoom;
  double seconds = 0;
  for (const Stroke& stroke : strokes) {
    seconds = std::max(seconds, stroke.second + static_cast<double>(stroke.take.size()) / SampleRate);
  }
  // Leaves 0.5 s after the last stroke for the echoes to die away; trim later takes off what is
  // too quiet.
  Stereo sound(endless ? endlessSize : samplesIn(seconds + (inRoom ? 0.5 : 0.02)));
  for (const Stroke& stroke : strokes) {
    sound.add(stroke.take, stroke.second, stroke.level, stroke.pan, endless);
  }
  // The echoes are worked out in full from the dry sound before they are added to it.
  if (inRoom) sound.add(echoes(sound, endless), factorOf(roomLevel));
  // The trimming comes first, or closeEnds would fade a tail that is then cut off.
  if (!endless) {
    trim(sound);
    closeEnds(sound);
  }
  bringToLevel(sound, loudestMoment(sound), recipe.at("level"), recipe.value("peak", -4.0));
  return sound;
}

}  // namespace synth
