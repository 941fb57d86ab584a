/*
 * Turns a layer into samples: the source comes at full length, then passes the filters, the level
 * changes and the drive. take() also fades the end, while endlessTake() leaves it, because there
 * the last sample is followed by the first. Source and flutter share one Random, so another order
 * of calls can change the sound.
 */
#include "synth/Take.h"

#include <algorithm>
#include <utility>

#include "synth/Filter.h"
#include "synth/Source.h"

namespace synth {

namespace {

// What goes round is filtered twice round, and the second time counts.
Samples filter(const Layer& layer, Samples x, std::size_t count, bool endless) {
  // The filters start from rest. The first round brings them to the state they have at the seam
  // and is dropped below, so the last sample runs on into the first.
  if (endless) x = twice(x);
  const std::pair<const std::optional<Motion>&, Pass> filters[] = {
      {layer.high, Pass::High}, {layer.band, Pass::Band}, {layer.low, Pass::Low}};
  for (const auto& [motion, pass] : filters) {
    if (!motion) continue;
    Samples cutoff = motion->follow(count, Motion::Shape::Ratio);
    if (endless) cutoff = twice(cutoff);
    x = filtered(x, cutoff, layer.q, pass);
  }
  for (const Layer::Resonance& wood : layer.body) {
    Filter answer(Pass::Band);
    answer.tune(wood.hertz, wood.q);
    const double level = factorOf(wood.decibels);
    // Each resonance adds to what the earlier ones left, so the sound itself stays.
    for (double& value : x) value += level * answer.next(value);
  }
  if (endless) x.erase(x.begin(), x.begin() + count);
  return x;
}

void shape(const Layer& layer, Samples& x, Random& random, bool endless) {
  if (layer.flutter) {
    const Samples gusts = drift(x.size(), layer.flutter->turnsPerSecond, random, endless);
    for (std::size_t i = 0; i < x.size(); ++i) x[i] *= 1 - layer.flutter->depth * (0.5 + 0.5 * gusts[i]);
  }
  if (layer.tremble) {
    for (std::size_t i = 0; i < x.size(); ++i) {
      const double turns = i * layer.tremble->turnsPerSecond / SampleRate;
      // Sine 1 takes the whole depth away, -1 nothing: depth 0.4 moves the level between 0.6 and
      // 1.
      x[i] *= 1 - layer.tremble->depth * (0.5 + 0.5 * sineOfTurns(turns));
    }
  }
  if (layer.envelope) {
    const Samples level = layer.envelope->follow(x.size(), Motion::Shape::Ring);
    for (std::size_t i = 0; i < x.size(); ++i) x[i] *= level[i];
  }
  if (layer.driveDecibels) {
    const double push = factorOf(*layer.driveDecibels);
    for (double& value : x) value = softClip(value * push);
  }
}

// No layer ends in a click.
void close(const Layer& layer, Samples& x) {
  constexpr double ShortestFadeSeconds = 0.004;
  const std::size_t fade = std::min(x.size(), samplesIn(layer.dampSeconds.value_or(ShortestFadeSeconds)));
  // Counted back from the end, so the very last sample becomes 0.
  for (std::size_t i = 0; i < fade; ++i) x[x.size() - 1 - i] *= static_cast<double>(i) / fade;
}

}  // namespace

Samples take(const Layer& layer, Random& random) {
  const std::size_t count = samplesIn(layer.seconds());
  Samples x = filter(layer, sourceOf(layer, count, random), count, false);
  shape(layer, x, random, false);
  close(layer, x);
  return x;
}

Samples endlessTake(const Layer& layer, Random& random, std::size_t count) {
  Samples x = filter(layer, sourceOf(layer, count, random), count, true);
  shape(layer, x, random, true);
  return x;
}

}  // namespace synth
