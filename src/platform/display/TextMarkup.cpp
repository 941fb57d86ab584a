/*
 * Turns a marked-up string into formatted pieces of text. The reader eats the markup from the
 * front and gathers letters in one buffer; `flush` hands that buffer to the content in the
 * innermost open format. The format stack must therefore change only after a flush, which `open`
 * and `close` see to.
 */
#include "platform/display/TextMarkup.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "platform/core/LowerCase.h"
#include "platform/display/TextUnits.h"

namespace {

struct NamedLetter {
  std::string_view name;
  std::string_view letter;
};
constexpr NamedLetter NamedLetters[] = {
    {"amp", "&"}, {"lt", "<"}, {"gt", ">"}, {"quot", "\""}, {"apos", "'"}, {"nbsp", "\u00A0"},
};

// Wants exactly six hex digits behind the "#": "#FF0000'" stops at the quote after six and gives
// 0xFF0000, while "#F00'" stops after three and gives none.
std::optional<std::uint32_t> colorOf(std::string_view tag) {
  const std::size_t attribute = lowerCase(tag).find("color");
  if (attribute == std::string::npos) return std::nullopt;
  const std::size_t hash = tag.find('#', attribute);
  if (hash == std::string_view::npos) return std::nullopt;
  std::uint32_t color = 0;
  const char* begin = tag.data() + hash + 1;
  const auto read = std::from_chars(begin, tag.data() + tag.size(), color, 16);
  return read.ptr - begin == 6 ? std::optional(color) : std::nullopt;
}

class MarkupReader {
 public:
  MarkupReader(std::string_view markup, const TextFormat& format) : _rest(markup), _formats{{"", format}} {}

  TextContent run() {
    while (!_rest.empty()) {
      if (_rest[0] == '<' && readTag()) continue;
      if (_rest[0] == '&' && readLetter()) continue;
      // Copying single bytes keeps UTF-8 whole, since "<" and "&" never occur inside a longer
      // character.
      _plain += _rest[0];
      _rest.remove_prefix(1);
    }
    flush();
    return std::move(_content);
  }

 private:
  void flush() {
    _content.append(cleanText(_plain), _formats.back().second);
    _plain.clear();
  }

  // False when the "<" begins no tag but is meant as a letter.
  bool readTag() {
    const std::size_t end = _rest.find('>');
    // So "a < b" and "<3" stay text, as does a "<" that no ">" follows.
    const bool looksLikeTag = _rest.size() > 1 && (std::isalpha(static_cast<unsigned char>(_rest[1])) ||
                                                   _rest[1] == '/' || _rest[1] == '!');
    if (!looksLikeTag || end == std::string_view::npos) return false;
    const std::string_view tag = _rest.substr(1, end - 1);
    _rest.remove_prefix(end + 1);

    const bool closing = tag.starts_with('/');
    const std::string_view nameOnwards = tag.substr(closing ? 1 : 0);
    // Stopping at "/" as well makes "br/" and "br /" both read as "br".
    const std::string name = lowerCase(nameOnwards.substr(0, nameOnwards.find_first_of(" \t\n/")));
    if (name == "br") {
      _plain += '\n';
    } else if (name == "font" || name == "b") {
      closing ? close(name) : open(name, tag);
    }
    return true;
  }

  void open(const std::string& name, std::string_view tag) {
    flush();
    // Starts from the innermost format, so nested tags add up. A font tag without a readable
    // colour is still pushed, to give its closing tag a partner.
    TextFormat format = _formats.back().second;
    if (name == "b") format.bold = true;
    if (name == "font")
      if (const auto color = colorOf(tag)) format.color = color;
    _formats.emplace_back(name, format);
  }

  void close(const std::string& name) {
    flush();
    // Tags opened inside the closed one go with it: after "<b><font>x</b>" neither is open. The
    // plain format has an empty name that no tag matches here, so the stack never runs empty.
    const auto opened = std::find_if(_formats.rbegin(), _formats.rend(),
                                     [&](const auto& entry) { return entry.first == name; });
    if (opened != _formats.rend()) _formats.erase(std::next(opened).base(), _formats.end());
  }

  bool readLetter() {
    for (const NamedLetter& entry : NamedLetters) {
      if (!_rest.substr(1).starts_with(entry.name)) continue;
      if (_rest.size() <= entry.name.size() + 1 || _rest[entry.name.size() + 1] != ';') continue;
      // The letter goes straight to the buffer and is not read again: "&amp;lt;" gives the text
      // "&lt;".
      _plain += entry.letter;
      _rest.remove_prefix(entry.name.size() + 2);
      return true;
    }
    return false;
  }

  std::string_view _rest;
  std::string _plain;
  std::vector<std::pair<std::string, TextFormat>> _formats;  // the open tags, the plain format first
  TextContent _content;
};

}  // namespace

TextContent readMarkup(std::string_view markup, const TextFormat& format) {
  return MarkupReader(markup, format).run();
}
