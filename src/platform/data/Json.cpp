/*
 * Turns text into JSON values and back, and measures the nesting before the parser gets to see the
 * text.
 */
#include "platform/data/Json.h"

namespace {

bool tooDeep(std::string_view text) {
  int depth = 0;
  bool inText = false;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char letter = text[i];
    if (letter == '"') inText = !inText;
    if (inText) {
      // An escaped quote does not end the text, so the letter after a backslash is skipped.
      if (letter == '\\') ++i;
    } else if (letter == '[' || letter == '{') {
      // With the limit at 100, the 101st bracket open at once ends the scan.
      if (++depth > MaxDataDepth) return true;
    } else if (letter == ']' || letter == '}') {
      --depth;
    }
  }
  return false;
}

}  // namespace

std::optional<Json> parseJson(std::string_view text) {
  if (tooDeep(text)) return std::nullopt;
  constexpr bool Exceptions = false;
  Json json = Json::parse(text, nullptr, Exceptions);
  if (json.is_discarded()) return std::nullopt;
  return json;
}

std::string jsonText(const Json& json) {
  return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}
