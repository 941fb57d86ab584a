/*
 * Converts between UTF-8 bytes, characters and UTF-16 positions. All reading goes through `next`,
 * so the functions agree on how many characters malformed bytes make and positions from one fit
 * the others.
 */
#include "platform/display/TextUnits.h"

namespace {

constexpr char32_t Malformed = 0xFFFD;

// Reads the character at `at` and moves behind it.
char32_t next(std::string_view text, std::size_t& at) {
  const auto first = static_cast<unsigned char>(text[at++]);
  if (first < 0x80) return first;
  // Bytes 0x80 to 0xBF only continue a character, and 0xC0 and 0xC1 could only begin overlong
  // forms: all get 0.
  const int following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : 0;
  if (following == 0 || first > 0xF4) return Malformed;
  // Keeps the lead byte's own bits. E2 82 AC: 2, then 0x82, then 0x20AC.
  char32_t value = first & (0x3F >> following);
  for (int i = 0; i < following; i++) {
    // The byte that does not fit is left unread, to begin the next character.
    if (at >= text.size() || (static_cast<unsigned char>(text[at]) & 0xC0) != 0x80) return Malformed;
    value = value << 6 | (static_cast<unsigned char>(text[at++]) & 0x3F);
  }
  // Refuses characters written with more bytes than they need, such as E0 80 80.
  const char32_t smallest = following == 3 ? 0x10000 : following == 2 ? 0x800 : 0x80;
  const bool surrogate = value >= 0xD800 && value < 0xE000;
  return value < smallest || value > 0x10FFFF || surrogate ? Malformed : value;
}

}  // namespace

std::vector<CodePoint> codePoints(std::string_view text) {
  std::vector<CodePoint> points;
  points.reserve(text.size());
  int unit = 0;
  for (std::size_t at = 0; at < text.size();) {
    CodePoint point{0, at, unit};
    point.value = next(text, at);
    // In "a😀b" the letters begin at units 0, 1 and 3, and at bytes 0, 1 and 5.
    unit += point.units();
    points.push_back(point);
  }
  return points;
}

int utf16Length(std::string_view text) {
  int units = 0;
  for (std::size_t at = 0; at < text.size();) units += next(text, at) > 0xFFFF ? 2 : 1;
  return units;
}

// A position inside a surrogate pair gives the byte behind the whole character.
std::size_t byteOfUnit(std::string_view text, int unit) {
  std::size_t at = 0;
  while (unit > 0 && at < text.size()) unit -= next(text, at) > 0xFFFF ? 2 : 1;
  return at;
}

// U+00E9 becomes C3 A9. Surrogates and values above 0x10FFFF are not checked for here.
void appendUtf8(std::string& text, char32_t c) {
  const auto following = [&](int shift) { text += static_cast<char>(0x80 | ((c >> shift) & 0x3F)); };
  if (c < 0x80) {
    text += static_cast<char>(c);
  } else if (c < 0x800) {
    text += static_cast<char>(0xC0 | c >> 6);
    following(0);
  } else if (c < 0x10000) {
    text += static_cast<char>(0xE0 | c >> 12);
    following(6), following(0);
  } else {
    text += static_cast<char>(0xF0 | c >> 18);
    following(12), following(6), following(0);
  }
}

std::string cleanText(std::string_view text) {
  std::string clean;
  clean.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) {
    const char32_t c = next(text, at);
    if (c == '\r') {
      // Takes "\r\n" as one break. Cleaning can shorten a text, so positions must be counted
      // afterwards.
      if (at < text.size() && text[at] == '\n') at++;
      clean += '\n';
    } else if (c >= 0x20 || c == '\n' || c == '\t') {
      appendUtf8(clean, c);
    }
  }
  return clean;
}
