#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/display/TextFormat.h"

// A text with a format for every character. Positions count UTF-16 units.
class TextContent {
 public:
  struct Span {  // begins where the one before ends; neighbours differ
    int end = 0;
    TextFormat format;
  };

  const std::string& text() const { return _text; }
  int length() const { return _spans.empty() ? 0 : _spans.back().end; }
  const std::vector<Span>& spans() const { return _spans; }  // none for an empty text

  void clear();
  void append(std::string_view text, const TextFormat& format) { replace(length(), length(), text, format); }
  void replace(int begin, int end, std::string_view text, const TextFormat& format);
  void applyFormat(const TextFormat& format, int begin, int end);
  const TextFormat* formatAt(int position) const;  // none outside the text

 private:
  void splitAt(int position);
  void joinEqualSpans();

  std::string _text;
  std::vector<Span> _spans;
};
