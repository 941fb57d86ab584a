/*
 * Reads the attribute values of SVG art: lists of numbers, transforms, colours and the project's
 * own filter notation. Transforms and filters share eachFunction(), which splits the text into
 * names and arguments, and both get their numbers through svgNumbers(). Nothing here reports an
 * error; unreadable parts are skipped or replaced by a default.
 */
#include "platform/display/SvgValues.h"

#include <cctype>
#include <charconv>
#include <cmath>
#include <string>

namespace {

constexpr int AuthoredFilterQuality = 1;  // passes

// "name(arguments) name(arguments)": calls `found` for each.
template <class Found>
void eachFunction(std::string_view text, const Found& found) {
  while (true) {
    const std::size_t open = text.find('('), close = text.find(')', open);
    if (open == std::string_view::npos || close == std::string_view::npos) return;
    // What stands between two functions ends up around the name: in "scale(2), rotate(5)" the
    // second begins as ", rotate" and is cut down to its letters.
    std::string_view name = text.substr(0, open);
    while (!name.empty() && !std::isalpha(static_cast<unsigned char>(name.front()))) name.remove_prefix(1);
    while (!name.empty() && !std::isalpha(static_cast<unsigned char>(name.back()))) name.remove_suffix(1);
    found(name, text.substr(open + 1, close - open - 1));
    text.remove_prefix(close + 1);
  }
}

Matrix transformStep(std::string_view name, std::string_view arguments) {
  const std::vector<double> n = svgNumbers(arguments);
  // Arguments that are left out take the default of their place.
  const auto at = [&](std::size_t i, double otherwise = 0) { return i < n.size() ? n[i] : otherwise; };
  if (name == "translate") return Matrix::translation(at(0), at(1));
  // A single factor counts for both axes, so scale(2) is scale(2, 2).
  if (name == "scale") return Matrix::scaling(at(0, 1), at(1, at(0, 1)));
  if (name == "rotate")
    return Matrix::translation(-at(1), -at(2))
        .then(Matrix::rotation(at(0)))
        .then(Matrix::translation(at(1), at(2)));
  if (name == "skewX") return {1, 0, std::tan(at(0) * M_PI / 180), 1, 0, 0};
  if (name == "skewY") return {1, std::tan(at(0) * M_PI / 180), 0, 1, 0, 0};
  // Any other count of numbers falls through to the identity, as an unknown name does.
  if (name == "matrix" && n.size() == 6) return {n[0], n[1], n[2], n[3], n[4], n[5]};
  return {};
}

// Keeps each argument at its position and whole, which svgNumbers() couldn't do for a colour such
// as "#ff0".
std::vector<std::string_view> words(std::string_view text) {
  std::vector<std::string_view> result;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t begin = text.find_first_not_of(" \t\n,", at);
    if (begin == std::string_view::npos) break;
    at = std::min(text.find_first_of(" \t\n,", begin), text.size());
    result.push_back(text.substr(begin, at - begin));
  }
  return result;
}

}  // namespace

std::vector<double> svgNumbers(std::string_view text) {
  std::vector<double> numbers;
  const char *at = text.data(), *end = at + text.size();
  while (at < end) {
    double number = 0;
    const char* begin = *at == '+' ? at + 1 : at;
    const auto read = std::from_chars(begin, end, number);
    if (read.ec == std::errc()) numbers.push_back(number);
    // On failure just one character is skipped, which passes over separators and units alike:
    // "10px, 5" gives 10 and 5. At least one character is used up each time, so the loop ends.
    at = read.ec == std::errc() ? read.ptr : at + 1;
  }
  return numbers;
}

Matrix svgTransform(std::string_view text) {
  Matrix matrix;  // the last step works first
  eachFunction(text, [&](std::string_view name, std::string_view arguments) {
    // For "translate(10, 0) scale(2)" the point (1, 0) is first scaled to (2, 0) and then moved to
    // (12, 0).
    matrix = transformStep(name, arguments).then(matrix);
  });
  return matrix;
}

std::uint32_t svgColor(std::string_view text) {
  if (!text.starts_with('#')) return 0;
  std::string digits(text.substr(1));
  // "#f80" becomes "ff8800". The list copies the characters before the string is overwritten.
  if (digits.size() == 3) digits = {digits[0], digits[0], digits[1], digits[1], digits[2], digits[2]};
  std::uint32_t color = 0;
  std::from_chars(digits.data(), digits.data() + digits.size(), color, 16);
  return digits.size() == 6 ? color : 0;
}

Filters svgFilters(std::string_view text) {
  Filters filters;
  eachFunction(text, [&](std::string_view name, std::string_view arguments) {
    const std::vector<std::string_view> values = words(arguments);
    // A missing or unreadable argument leaves the filter's own default, so "glow(#fff)" sets just
    // the colour and the quality.
    const auto number = [&](std::size_t i, double otherwise) {
      const std::vector<double> read = i < values.size() ? svgNumbers(values[i]) : std::vector<double>();
      return read.empty() ? otherwise : read[0];
    };
    const auto color = [&](std::size_t i) { return i < values.size() ? svgColor(values[i]) : 0; };
    if (name == "glow") {
      GlowFilter glow;
      glow.color = color(0);
      glow.alpha = number(1, glow.alpha);
      // One blur in the notation stands for both directions.
      glow.blurX = glow.blurY = number(2, glow.blurX);
      glow.strength = number(3, glow.strength);
      glow.quality = AuthoredFilterQuality;
      filters.emplace_back(glow);
    } else if (name == "shadow") {
      DropShadowFilter shadow;
      shadow.distance = number(0, shadow.distance);
      shadow.angle = number(1, shadow.angle);
      shadow.color = color(2);
      shadow.alpha = number(3, shadow.alpha);
      shadow.blurX = shadow.blurY = number(4, shadow.blurX);
      shadow.quality = AuthoredFilterQuality;
      filters.emplace_back(shadow);
    }
  });
  return filters;
}
