#pragma once

#include <gtest/gtest.h>

#include <random>

#include "platform/data/Files.h"

// Damages bytes as a bad line or a bad server might. Every run does the same; --gtest_random_seed chooses
// other damage, and each round of --gtest_repeat goes on with new.
inline Bytes mutated(Bytes bytes) {
  static std::mt19937 dice(static_cast<unsigned>(GTEST_FLAG_GET(random_seed)));
  for (int changes = 1 + static_cast<int>(dice() % 4); changes > 0 && !bytes.empty(); --changes) {
    const auto place = bytes.begin() + static_cast<std::ptrdiff_t>(dice() % bytes.size());
    const auto any = static_cast<std::uint8_t>(dice());
    const unsigned kind = dice() % 10;
    if (kind == 0) bytes.erase(place, bytes.end());
    if (kind == 1) bytes.erase(place);
    if (kind == 2) bytes.insert(place, 1 + dice() % 8, any);
    if (kind == 3) std::fill_n(place, std::min<std::ptrdiff_t>(4, bytes.end() - place), 0xFF);
    if (kind == 4) *place = 0;
    if (kind > 4) *place ^= static_cast<std::uint8_t>(1 << any % 8);
  }
  return bytes;
}
