#pragma once

#include <cstddef>
#include <functional>
#include <string_view>

// A number for the look of something: while it stays equal, nothing has to be drawn anew.
class Stamp {
 public:
  template <class... Values>
  void add(const Values&... values) {
    (mix(std::hash<Values>()(values)), ...);
  }
  std::size_t value() const { return _value; }

 private:
  void mix(std::size_t bits) {
    _value = (_value ^ (bits + 0x9E3779B97F4A7C15ull)) * 0xD6E8FEB86659FD93ull ^ _value >> 32;
  }
  std::size_t _value = 0;
};
