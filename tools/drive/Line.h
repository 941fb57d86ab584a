#pragma once

#include <string>
#include <vector>

#include "platform/data/JsonFwd.h"

// One line of a script, as words. Whatever is asked for and isn't there throws std::runtime_error.
class Line {
 public:
  // A '#' at the start of a word begins a comment, unless it stands in double quotes.
  explicit Line(const std::string& text);

  std::size_t size() const { return _words.size(); }
  const std::string& text() const { return _text; }
  const std::string& word(std::size_t index) const;
  double number(std::size_t index) const;
  int integer(std::size_t index) const { return static_cast<int>(number(index)); }
  bool isNumber(std::size_t index) const;

  Line from(std::size_t index) const;  // that word and all after it; may be empty
  Json object() const;                 // the whole line as a JSON object

 private:
  std::string _text;
  std::vector<std::string> _words;
  std::vector<std::size_t> _starts;
};
