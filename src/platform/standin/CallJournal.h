#pragma once

#include <cstddef>
#include <string>

#include "platform/core/Callback.h"

// A text file in the user's folder that holds the latest lines given to it, across runs. The oldest lines
// make room for new ones.
class CallJournal : public Object {
 public:
  static constexpr std::size_t MostBytes = 256 << 10;

  explicit CallJournal(std::string fileName);

  void add(const std::string& line);  // reaches the file within a second
  void save();
  const std::string& text() const { return _text; }

 private:
  std::string _fileName;
  std::string _text;
  bool _isSaved = true;
};
