#pragma once

#include <algorithm>
#include <cstdint>
#include <random>
#include <string>
#include <utility>
#include <vector>

// A reproducible stream of random numbers (MT19937) with the helpers of Util's random functions. Every helper
// takes one raw output, a shuffle one for each element, so that later draws stay in step.
class SeededRand {
 public:
  explicit SeededRand(std::uint32_t seed) : _seed(seed), _engine(seed) {}

  std::uint32_t getSeed() const { return _seed; }
  std::uint32_t rand() { return static_cast<std::uint32_t>(_engine()); }

  double random() { return rand() / 4294967295.0; }  // 0 to 1, both ends included
  double randSpread(double max) { return random() * max * 2 - max; }
  double randNumber(double max) { return random() * max; }
  double randRange(double min, double max) { return random() * (max - min) + min; }
  std::uint32_t randUint(std::uint32_t max) {
    const std::uint32_t raw = rand();
    return max == 0 ? 0 : raw % max;
  }
  std::string randomHex(int numChars);

  // No element of two or more keeps its place.
  template <class T>
  void arrayShuffle(std::vector<T>& array) {
    for (std::size_t i = array.size(); i-- > 0;) {
      std::swap(array[i], array[randUint(static_cast<std::uint32_t>(i))]);
    }
  }

 private:
  std::uint32_t _seed;
  std::mt19937 _engine;
};
