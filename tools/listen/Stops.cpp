/*
 * Walks through a recording once and keeps the bounds of the stretch last heard. When silence has
 * lasted long enough after a long enough stretch, the treble around its last frame is compared
 * with the strongest of the moments before it, which gives the burst in dB.
 */
#include "Stops.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace {

constexpr double MomentSeconds = 0.003, SilenceSeconds = 0.05;
constexpr std::size_t MomentsBefore = 6;
constexpr int Silent = 2;  // the last bit may waver

bool isSilent(const SoundSamples& recording, std::size_t frame) {
  return std::abs(recording.stereo[2 * frame]) <= Silent &&
         std::abs(recording.stereo[2 * frame + 1]) <= Silent;
}

// The second difference passes treble only.
double trebleOf(const SoundSamples& recording, std::size_t from, std::size_t to) {
  double sum = 1;  // silence isn't infinitely soft
  // The samples of both channels alternate, so i - 2 and i - 4 are one and two frames back in the
  // same channel. Hence the start at frame 2 or later.
  for (std::size_t i = 2 * std::max<std::size_t>(from, 2); i < 2 * to; ++i) {
    const auto& s = recording.stereo;
    const double difference = s[i] - 2.0 * s[i - 2] + s[i - 4];
    sum += difference * difference;
  }
  return sum;
}

// An instrument may just have been struck: what was there a moment ago is no click.
double burstAt(const SoundSamples& recording, std::size_t end) {
  const auto moment = static_cast<std::size_t>(MomentSeconds * recording.rate);
  double before = 0;
  for (std::size_t back = 1; back <= MomentsBefore; ++back) {
    // Reaches back 6.5 moments, about 20 ms. The caller has made sure of more than 100 ms of
    // sound, so this unsigned difference can't wrap.
    const std::size_t from = end - moment / 2 - back * moment;
    before = std::max(before, trebleOf(recording, from, from + moment));
  }
  return 10 * std::log10(trebleOf(recording, end - moment / 2, end + moment / 2) / before);
}

}  // namespace

std::vector<Stop> findStops(const SoundSamples& recording) {
  const std::size_t frames = recording.stereo.size() / 2;
  const auto silence = static_cast<std::size_t>(SilenceSeconds * recording.rate);
  const auto shortest = 2 * silence;  // of what is heard
  std::vector<Stop> stops;
  std::size_t heardSince = 0, lastHeard = 0;
  for (std::size_t frame = 0; frame < frames; ++frame) {
    if (isSilent(recording, frame)) {
      // Equality holds at one frame of a silence, so each is counted once. A recording that ends
      // sooner after its last sound adds no stop.
      const bool isStop = frame == lastHeard + silence && lastHeard - heardSince > shortest;
      if (isStop) stops.push_back({1.0 * lastHeard / recording.rate, burstAt(recording, lastHeard)});
      continue;
    }
    // Shorter gaps don't end a stretch.
    if (frame > lastHeard + silence) heardSince = frame;
    lastHeard = frame;
  }
  return stops;
}
