#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <vector>

// art/names: what the program asks for by name, a file for each feature.
using Names = nlohmann::json;
Names readNames(const std::string& folder);  // all files as one; lists under one key are joined

// One line for each thing that is missing or wrong.
using Faults = std::vector<std::string>;

// "card0001 - card0052" stands for all names between the two; every other entry for itself.
std::vector<std::string> expandNames(const Names& entries);

struct Size {
  int width = 0;
  int height = 0;
  bool operator==(const Size&) const = default;
};
Size parseSize(const std::string& text);  // "92 x 128"; throws std::invalid_argument
std::string toText(Size size);
