#pragma once

#include <nlohmann/json_fwd.hpp>

// JSON that keeps the order of object keys. Headers name the type; Json.h has it whole, and is slow to
// compile.
using Json = nlohmann::ordered_json;
