#pragma once

#include <string>

constexpr const char* DeviceFont = "Arial";

// The letters of a text that an embedded font lacks, or the device font with all that stand behind it.
std::string missingLetters(const std::string& font, const std::string& text);
