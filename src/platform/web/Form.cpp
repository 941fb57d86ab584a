/*
 * Turns the text of a web page into a form that can be shown, in one pass and without building a
 * tree. The small helpers each cut a piece off the front of a string view, so the view itself is
 * the reading position, and running out of text ends every loop. PageReader collects text between
 * tags; a start tag empties the collection and the matching end tag takes it as title, line or
 * label. One reader serves one page, since its flags and texts carry over from tag to tag.
 */
#include "platform/web/Form.h"

#include <algorithm>
#include <map>
#include <utility>

#include "platform/core/LowerCase.h"

namespace {

constexpr std::string_view Blanks = " \t\r\n";
constexpr std::size_t MostOfAKind = 8, LongestText = 300;  // what a screen has room for

// Takes the front of `text`, up to the first of `stops`.
std::string_view takeUntil(std::string_view& text, std::string_view stops) {
  // Without a stop, find_first_of gives npos and the whole rest is taken.
  const std::string_view front = text.substr(0, text.find_first_of(stops));
  text.remove_prefix(front.size());
  return front;
}

void skipAll(std::string_view& text, std::string_view characters) {
  text.remove_prefix(std::min(text.size(), text.find_first_not_of(characters)));
}

bool skip(std::string_view& text, std::string_view front) {
  if (!text.starts_with(front)) return false;
  text.remove_prefix(front.size());
  return true;
}

std::string withoutEntities(std::string_view text) {
  constexpr std::pair<std::string_view, char> Entities[] = {{"&amp;", '&'},  {"&lt;", '<'},   {"&gt;", '>'},
                                                            {"&quot;", '"'}, {"&#39;", '\''}, {"&nbsp;", ' '},
                                                            {"&", '&'}};
  std::string plain;
  // The table's last entry, a bare "&", matches whatever the others do not, so find_if never comes
  // back with the end. One pass only: "&amp;lt;" becomes "&lt;" and not "<".
  while (plain += takeUntil(text, "&"), !text.empty()) {
    plain +=
        std::ranges::find_if(Entities, [&](const auto& entity) { return skip(text, entity.first); })->second;
  }
  return plain;
}

std::string asOneLine(std::string_view text) {
  std::string line;
  while (skipAll(text, Blanks), !text.empty() && line.size() < LongestText) {
    // The limit is tested before a word is added and each word is cut by itself, so 299 + 1 + 300
    // = 600 bytes is the most. Entities come last, so that the blanks they stand for are not
    // folded.
    line.append(line.empty() ? "" : " ").append(takeUntil(text, Blanks).substr(0, LongestText));
  }
  return withoutEntities(line);
}

struct Tag {
  std::string name;  // an end tag's begins with "/"
  std::map<std::string, std::string> attributes;
};

// From behind "<" to behind ">".
Tag takeTag(std::string_view& html) {
  Tag tag = {.name = lowerCase(takeUntil(html, " \t\r\n>")), .attributes = {}};
  while (skipAll(html, " \t\r\n/"), !html.empty() && !skip(html, ">")) {
    // Every round takes at least a character, a name or the "=", so the loop ends. An attribute
    // without "=" stays in the map with an empty value.
    std::string& value = tag.attributes[lowerCase(takeUntil(html, " \t\r\n/=>"))];
    if (!skip(html, "=")) continue;
    const std::string_view quote = skip(html, "\"") ? "\"" : skip(html, "'") ? "'" : "";
    value = withoutEntities(takeUntil(html, quote.empty() ? " \t\r\n>" : quote));
    skip(html, quote);
  }
  return tag;
}

template <class Item>
void addIfRoom(std::vector<Item>& items, Item item) {
  if (items.size() < MostOfAKind) items.push_back(std::move(item));
}

class PageReader {
 public:
  WebPage read(std::string_view html) {
    // The text in front of "<" is added before the test, so text behind the last tag counts too.
    // Inner tags do not empty _text: "<p>Hello <b>you</b></p>" gives "Hello you".
    while (_text += takeUntil(html, "<"), skip(html, "<")) {
      if (skip(html, "!--")) {
        // A comment without an end swallows the rest of the page.
        html.remove_prefix(std::min(html.size(), html.find("-->")));
        skip(html, "-->");
      } else {
        onTag(takeTag(html));
      }
    }
    return _page;
  }

 private:
  void onTag(Tag tag) {
    Form& form = _page.form;
    const std::string& name = tag.name;
    if (name == "title" || name == "p" || name == "small" || name == "label" || name == "button")
      _text.clear();
    if (name == "/title") form.title = asOneLine(_text);
    if (name == "/p") addIfRoom(form.lines, asOneLine(_text));
    if (name == "/small") form.smallPrint = asOneLine(_text);
    // Only the first form sets the action and lets fields in. Title, lines and small print are
    // taken from the whole page.
    if (name == "form" && !_hasForm) {
      _hasForm = _isInForm = true;
      _page.action = tag.attributes["action"];
      _page.isPosted = lowerCase(tag.attributes["method"]) == "post";
    }
    if (name == "/form") _isInForm = false;
    if (!_isInForm) return;
    if (name == "label") _isInLabel = true;
    if (name == "/label" && std::exchange(_isInLabel, false)) _label = asOneLine(_text);
    if (name == "input") onInput(tag);
    if (name == "/button") addButton(asOneLine(_text));
  }

  void onInput(Tag& tag) {
    using Kind = Form::Field::Kind;
    const std::string type = lowerCase(tag.attributes["type"]);
    if (type == "submit") return addButton(asOneLine(tag.attributes["value"]));
    // An input inside its label ends the label's text here. The flag is then off, so the later
    // "/label" does not hand the same text to the next field.
    if (std::exchange(_isInLabel, false)) _label = asOneLine(_text);
    Form::Field field = {.name = tag.attributes["name"],
                         .label = std::exchange(_label, {}),
                         .value = tag.attributes["value"],
                         .kind = type == "hidden"     ? Kind::Hidden
                                 : type == "password" ? Kind::Secret
                                                      : Kind::Text};
    if (field.label.empty()) field.label = asOneLine(tag.attributes["placeholder"]);
    addIfRoom(_page.form.fields, field);
  }

  void addButton(const std::string& label) {
    // The first button wins; later ones are dropped.
    if (_page.form.buttons.empty()) _page.form.buttons.push_back({"submit", label.empty() ? "OK" : label});
  }

  WebPage _page;
  std::string _text;   // since the start of the element that is being read
  std::string _label;  // for the next field
  bool _hasForm = false, _isInForm = false, _isInLabel = false;
};

}  // namespace

WebPage WebPage::read(std::string_view html) {
  return PageReader().read(html);
}
