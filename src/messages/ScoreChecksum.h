#pragma once

#include <array>
#include <cstdint>

// The four integrity values that go to the server with a score.
constexpr std::array<std::int32_t, 4> scoreChecksum(std::int32_t score) {
  constexpr std::array<std::uint32_t, 4> Keys = {0x5EAF00D5, 0x1B873593, 0xC2B2AE35, 0x27D4EB2F};
  constexpr std::uint32_t Factor = 0x45D9F3B;
  std::array<std::int32_t, 4> checksum{};
  auto bits = static_cast<std::uint32_t>(score);
  for (std::size_t i = 0; i < Keys.size(); ++i) {
    bits = (bits ^ Keys[i]) * Factor;
    bits ^= bits >> 16;
    checksum[i] = static_cast<std::int32_t>(bits);
  }
  return checksum;
}
