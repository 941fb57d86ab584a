/*
 * Converts setting values between number, truth, text and list. Numbers are read from text by
 * textToNumber() and written by numberToText(); the public functions choose by the kind of the
 * value and use these two. NaN marks what is no number, and splitToList() relies on it to tell
 * texts from numbers.
 */
#include "game/core/settings/ValueConversion.h"

#include <array>
#include <charconv>
#include <cmath>
#include <limits>

#include "platform/services/Locale.h"

namespace {

constexpr double NotANumber = std::numeric_limits<double>::quiet_NaN();
constexpr double Infinity = std::numeric_limits<double>::infinity();

double textToNumber(std::string_view text) {
  const std::string cleaned = trimmed(text);
  std::string_view digits = cleaned;
  if (digits.empty()) return 0;

  // "0x1F" gives 31. A bare "0x", a stray character or more than 64 bits gives NaN, and so does a
  // signed one, as the prefix is looked for before the sign is removed.
  if (digits.starts_with("0x") || digits.starts_with("0X")) {
    std::uint64_t hexadecimal = 0;
    const char* const end = digits.data() + digits.size();
    const auto [stop, error] = std::from_chars(digits.data() + 2, end, hexadecimal, 16);
    return error == std::errc() && stop == end ? static_cast<double>(hexadecimal) : NotANumber;
  }

  const double sign = digits.front() == '-' ? -1 : 1;
  if (digits.front() == '-' || digits.front() == '+') digits.remove_prefix(1);
  if (digits == "Infinity") return sign * Infinity;
  // from_chars would take "nan", "inf" and a second sign as well.
  if (digits.empty() || (digits.front() != '.' && (digits.front() < '0' || digits.front() > '9'))) {
    return NotANumber;
  }
  double number = 0;
  const char* const end = digits.data() + digits.size();
  const auto [stop, error] = std::from_chars(digits.data(), end, number);
  // Trailing characters spoil the whole number: "7px" is NaN, not 7.
  if (stop != end) return NotANumber;
  // from_chars leaves number untouched here, so strtod decides: "1e999" becomes infinite, "1e-999"
  // becomes 0.
  if (error == std::errc::result_out_of_range)
    return sign * std::strtod(std::string(digits).c_str(), nullptr);
  return error == std::errc() ? sign * number : NotANumber;
}

std::string numberToText(double number) {
  if (std::isnan(number)) return "NaN";
  if (std::isinf(number)) return number < 0 ? "-Infinity" : "Infinity";
  // Catches negative zero too, which would be written as "-0".
  if (number == 0) return "0";
  // Plain digits for everything that people write that way.
  const double size = std::abs(number);
  // 0.000001 and 250000 are written out, 1e21 becomes "1e+21". Within these bounds the shortest
  // digits fit well into the 64 characters.
  const auto format = size >= 1e-6 && size < 1e21 ? std::chars_format::fixed : std::chars_format::scientific;
  std::array<char, 64> text;
  const auto end = std::to_chars(text.data(), text.data() + text.size(), number, format).ptr;
  return {text.data(), end};
}

}  // namespace

double numberOf(const Value& value) {
  switch (value.kind()) {
    case Value::Kind::Number:
      return value.number();
    case Value::Kind::Boolean:
      return value.boolean() ? 1 : 0;
    case Value::Kind::None:
      return 0;
    case Value::Kind::Text:
    case Value::Kind::List:  // [7] reads as its text, "7"
      return textToNumber(textOf(value));
    default:
      return NotANumber;
  }
}

// Casting a double that is out of range is undefined, so it is first brought into 0 to 4294967295.
// 7.9 gives 7; -1 becomes 4294967295 and then -1 again; 2147483648 gives -2147483648.
std::int32_t toWholeNumber(double number) {
  if (!std::isfinite(number)) return 0;
  constexpr double range = 4294967296.0;
  double wrapped = std::fmod(std::trunc(number), range);
  if (wrapped < 0) wrapped += range;
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(wrapped));
}

bool truthOf(const Value& value) {
  switch (value.kind()) {
    case Value::Kind::Text:
      return value.text() == "true";
    case Value::Kind::Number:
      return value.number() != 0 && !std::isnan(value.number());
    case Value::Kind::Boolean:
      return value.boolean();
    default:
      // Lists and maps count as true even when they are empty.
      return !value.isNone();
  }
}

std::string textOf(const Value& value) {
  switch (value.kind()) {
    case Value::Kind::Text:
      return value.text();
    case Value::Kind::Number:
      return numberToText(value.number());
    case Value::Kind::Boolean:
      return value.boolean() ? "true" : "false";
    case Value::Kind::List: {
      std::string joined;
      for (const Value& element : value.list()) {
        // Compares addresses, not values, so the comma is left out before the first element alone.
        // An empty element keeps its place: 1, none, 3 gives "1,,3".
        if (&element != &value.list().front()) joined += ',';
        if (!element.isNone()) joined += textOf(element);
      }
      return joined;
    }
    default:
      return {};
  }
}

ValueList splitToList(std::string_view text) {
  ValueList pieces;
  for (std::size_t start = 0; start <= text.size();) {
    const std::size_t end = std::min(text.find(',', start), text.size());
    const std::string_view piece = text.substr(start, end - start);
    // Blank pieces read as 0, so "1,,x" gives 1, 0 and "x", and an empty text gives a list with
    // one 0. Pieces that stay text keep their surrounding blanks.
    const double number = textToNumber(piece);
    if (std::isnan(number)) {
      pieces.emplace_back(piece);
    } else {
      pieces.emplace_back(number);
    }
    start = end + 1;
  }
  return pieces;
}
