/*
 * Splits a line into words and remembers where each began, so that from can cut the rest out of
 * the text with its spacing and quotes unchanged.
 */
#include "drive/Line.h"

#include <cctype>
#include <cstdlib>
#include <stdexcept>

#include "platform/data/Json.h"

Line::Line(const std::string& text) {
  bool inWord = false, inQuotes = false;
  std::size_t end = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char letter = text[i];
    if (!inQuotes && std::isspace(static_cast<unsigned char>(letter))) {
      inWord = false;
      continue;
    }
    if (!inWord && letter == '#') break;
    if (!inWord) {
      _words.emplace_back();
      _starts.push_back(i);
    }
    inWord = true;
    _words.back() += letter;
    if (letter == '"') inQuotes = !inQuotes;
    // An escaped quote must not end the quoted part. Both characters stay in the word, for a JSON
    // parser to decode.
    if (letter == '\\' && inQuotes && i + 1 < text.size()) _words.back() += text[++i];
    end = i + 1;
  }
  _text = text.substr(0, end);
}

const std::string& Line::word(std::size_t index) const {
  if (index >= _words.size()) throw std::runtime_error("a word is missing");
  return _words[index];
}

bool Line::isNumber(std::size_t index) const {
  if (index >= _words.size()) return false;
  char* end = nullptr;
  std::strtod(_words[index].c_str(), &end);
  // strtod stops at what it can't read: for "12px" at the p, so that is no number.
  return *end == 0;
}

double Line::number(std::size_t index) const {
  // For a missing word, word(index) throws its own message first.
  if (!isNumber(index)) throw std::runtime_error(word(index) + " is no number");
  return std::stod(_words[index]);
}

Line Line::from(std::size_t index) const {
  return Line(index < _starts.size() ? _text.substr(_starts[index]) : "");
}

Json Line::object() const {
  const auto json = parseJson(_text);
  if (!json || !json->is_object()) throw std::runtime_error("not a JSON object");
  return *json;
}
