// A small random source (xorshift). It is seeded with a sound's name, so a sound is the same in
// every build, and changing one sound leaves the others alone.
#pragma once

#include <cstdint>
#include <string_view>

namespace synth {

class Random {
 public:
  explicit Random(std::string_view name) {
    for (const char byte : name) _state = (_state ^ static_cast<unsigned char>(byte)) * 16777619u;
    if (_state == 0) _state = 1;
  }

  // -1 up to, not including, 1.
  double next() {
    _state ^= _state << 13;
    _state ^= _state >> 17;
    _state ^= _state << 5;
    return _state / 2147483648.0 - 1;
  }

  // from ... to
  double between(double from, double to) { return from + (to - from) * (0.5 + 0.5 * next()); }

 private:
  std::uint32_t _state = 2166136261u;
};

}  // namespace synth
