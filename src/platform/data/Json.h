#pragma once

#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <string_view>

#include "platform/data/JsonFwd.h"

// Deeper lists and maps are refused, so that whoever walks through them can do it by recursion.
constexpr int MaxDataDepth = 100;

// None for malformed text.
std::optional<Json> parseJson(std::string_view text);
// In one line. Bytes that are no UTF-8 become the replacement character.
std::string jsonText(const Json& json);
