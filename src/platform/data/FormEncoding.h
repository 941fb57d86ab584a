#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

using FormFields = std::vector<std::pair<std::string, std::string>>;

// Letters, digits and "-._~" stay, every other byte becomes %XX. `keep` lists further bytes that stay.
std::string percentEncode(std::string_view text, std::string_view keep = {});
// A "%" that begins no code stays as it is.
std::string percentDecode(std::string_view text);

// Name-value pairs: "a=1&b=two%20words". Reading takes "+" for a blank and pairs without "=" as empty values.
std::string formEncode(const FormFields& fields);
FormFields formDecode(std::string_view text);
std::string formValue(const FormFields& fields, std::string_view name);  // the first of that name, or empty
