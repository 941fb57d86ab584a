/*
 * Edits a UTF-8 text together with its formats, which are kept as spans storing only their end in
 * UTF-16 units. An edit first cuts the spans at both ends of its range, then changes whole spans,
 * and lastly joins neighbours that became equal or empty.
 */
#include "platform/display/TextContent.h"

#include <algorithm>

#include "platform/display/TextUnits.h"

void TextContent::clear() {
  _text.clear();
  _spans.clear();
}

void TextContent::splitAt(int position) {
  if (position <= 0 || position >= length()) return;
  const auto span =
      std::find_if(_spans.begin(), _spans.end(), [&](const Span& s) { return position <= s.end; });
  // The new span takes the part before the cut; the old one keeps its end and so becomes the part
  // after it.
  if (span->end != position) _spans.insert(span, Span{position, span->format});
}

void TextContent::joinEqualSpans() {
  for (std::size_t i = 1; i < _spans.size();) {
    const bool equal = _spans[i - 1].format == _spans[i].format;
    const bool empty = _spans[i - 1].end == _spans[i].end;
    if (empty) {
      _spans.erase(_spans.begin() + static_cast<std::ptrdiff_t>(i));
    } else if (equal) {
      // The earlier of two equal spans goes, because the later one holds the end of both.
      _spans.erase(_spans.begin() + static_cast<std::ptrdiff_t>(i) - 1);
    } else {
      i++;
    }
  }
}

void TextContent::replace(int begin, int end, std::string_view text, const TextFormat& format) {
  begin = std::clamp(begin, 0, length());
  end = std::clamp(end, begin, length());
  splitAt(begin);
  splitAt(end);
  const int added = utf16Length(text);

  // Replacing 2 to 4 by three letters in a single span ending at 6: the cuts give ends 2, 4, 6,
  // and the result ends at 2, 5, 7.
  std::vector<Span> spans;
  for (const Span& span : _spans)
    if (span.end <= begin) spans.push_back(span);
  if (added > 0) spans.push_back({begin + added, format});
  for (const Span& span : _spans)
    if (span.end > end) spans.push_back({span.end - (end - begin) + added, span.format});

  const std::size_t beginByte = byteOfUnit(_text, begin), endByte = byteOfUnit(_text, end);
  _text.replace(beginByte, endByte - beginByte, text);
  _spans = std::move(spans);
  joinEqualSpans();
}

void TextContent::applyFormat(const TextFormat& format, int begin, int end) {
  begin = std::max(begin, 0);
  end = std::min(end, length());
  if (begin >= end) return;
  splitAt(begin);
  splitAt(end);
  int spanBegin = 0;
  for (Span& span : _spans) {
    if (spanBegin >= begin && span.end <= end) span.format = span.format.with(format);
    spanBegin = span.end;
  }
  joinEqualSpans();
}

const TextFormat* TextContent::formatAt(int position) const {
  if (position < 0) return nullptr;
  const auto span =
      std::find_if(_spans.begin(), _spans.end(), [&](const Span& s) { return position < s.end; });
  return span == _spans.end() ? nullptr : &span->format;
}
