// Two channels of sound, and the mixing of takes into them.
#pragma once

#include <array>

#include "synth/Maths.h"

namespace synth {

struct Stereo {
  Samples left, right;

  Stereo() = default;
  explicit Stereo(std::size_t size) : left(size), right(size) {}

  std::size_t size() const { return left.size(); }
  double peak() const;

  // Adds a take at a time. `pan` moves from ... to, -1 left, 1 right. What runs past the end is cut
  // off, or goes on at the start when the sound is `endless`.
  void add(const Samples& take, double second, double level, std::array<double, 2> pan, bool endless);
  void add(const Stereo& other, double level = 1);
};

}  // namespace synth
