#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/data/Value.h"

// How a value of any kind reads as another kind. Settings arrive as whatever their author typed: 7.5, "7.5",
// "1,2,3" or [1, 2, 3].

double numberOf(const Value& value);           // NaN for what is no number; blank texts are 0
std::int32_t toWholeNumber(double number);     // fraction dropped, wraps at 32 bits; NaN and infinities are 0
bool truthOf(const Value& value);              // of texts only "true" is
std::string textOf(const Value& value);        // lists joined by ","
ValueList splitToList(std::string_view text);  // at ","; pieces that read as numbers are numbers
