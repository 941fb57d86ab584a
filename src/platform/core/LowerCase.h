#pragma once

#include <string>
#include <string_view>

// Turns A to Z only, and keeps every byte in its place: for keywords, addresses and names of the program's
// own. What people write is turned by `plainLowerCase` (services/Locale.h).
inline std::string lowerCase(std::string_view text) {
  std::string lower(text);
  for (char& letter : lower) {
    if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
  }
  return lower;
}
