#pragma once

#include <string>
#include <string_view>
#include <vector>

// Texts are UTF-8; positions in them count UTF-16 units, as the game's scripts and servers do.

struct CodePoint {
  char32_t value = 0;
  std::size_t byte = 0;  // where it begins
  int unit = 0;          // the same in UTF-16 units
  int units() const { return value > 0xFFFF ? 2 : 1; }
};

// Malformed bytes become U+FFFD.
std::vector<CodePoint> codePoints(std::string_view text);

int utf16Length(std::string_view text);
// The byte at which a position begins; the text's end for one past it.
std::size_t byteOfUnit(std::string_view text, int unit);

// The text as well-formed UTF-8, with "\n" for every kind of line break and no other control characters but
// tabs.
std::string cleanText(std::string_view text);
void appendUtf8(std::string& text, char32_t character);
