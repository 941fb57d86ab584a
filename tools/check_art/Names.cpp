/*
 * Merges the JSON files of names into one value and turns its short notations into plain ones:
 * ranges into lists of names, "92 x 128" into a Size and back. Malformed input ends in an
 * exception rather than in a fault line.
 */
#include "Names.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <stdexcept>

namespace {

// Objects are merged key by key and arrays appended. A key that is new to all starts as null and
// so takes over the other value; a single value may be repeated only if it is equal.
void join(Names& all, const Names& more) {
  if (all.is_object() && more.is_object()) {
    for (const auto& [key, value] : more.items()) join(all[key], value);
  } else if (all.is_array() && more.is_array()) {
    all.insert(all.end(), more.begin(), more.end());
  } else if (all.is_null() || all == more) {
    all = more;
  } else {
    throw std::invalid_argument("two files of names disagree: " + all.dump() + " and " + more.dump());
  }
}

}  // namespace

Names readNames(const std::string& folder) {
  Names all;
  for (const auto& file : std::filesystem::directory_iterator(folder))
    join(all, Names::parse(std::ifstream(file.path())));
  return all;
}

std::vector<std::string> expandNames(const Names& entries) {
  constexpr std::string_view To = " - ";
  std::vector<std::string> names;
  for (const std::string entry : entries) {
    const std::size_t between = entry.find(To);
    if (between == std::string::npos) {
      names.push_back(entry);
      continue;
    }
    const std::string first = entry.substr(0, between), last = entry.substr(between + To.size());
    // For "card0001" this is 4, the length of "card". It also cuts the last name, so both prefixes
    // must be equally long.
    const std::size_t digits = first.find_last_not_of("0123456789") + 1;
    const std::size_t count = first.size() - digits;
    for (int i = std::stoi(first.substr(digits)); i <= std::stoi(last.substr(digits)); ++i) {
      const std::string number = std::to_string(i);
      // Pads to the width of the first number: 9 becomes "0009", and a number that is already
      // wider stays whole.
      names.push_back(first.substr(0, digits) + std::string(count - std::min(count, number.size()), '0') +
                      number);
    }
  }
  return names;
}

Size parseSize(const std::string& text) {
  Size size;
  if (std::sscanf(text.c_str(), "%d x %d", &size.width, &size.height) != 2)
    throw std::invalid_argument(text + " is no size");
  return size;
}

std::string toText(Size size) {
  return std::to_string(size.width) + " x " + std::to_string(size.height);
}
