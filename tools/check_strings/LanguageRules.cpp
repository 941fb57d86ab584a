/*
 * Tests one language's table against the English one and that language's own rules.
 * LanguageRules::from reads the rules from JSON, where entries may be left out. languageFaults
 * then goes through the English texts, the groups that must be equal and the patterns, and returns
 * all faults together.
 */
#include "check_strings/LanguageRules.h"

#include <algorithm>
#include <regex>

#include "platform/data/Json.h"

namespace {

// A key that is missing and a value that isn't a single text both read as empty.
std::string textIn(const LocaleTable& table, const std::string& key) {
  const auto found = table.find(key);
  const auto* text = found == table.end() ? nullptr : std::get_if<std::string>(&found->second);
  return text ? *text : "";
}

// Counts line breaks plus one, so an empty text has one line.
int linesOf(const std::string& text) {
  return static_cast<int>(std::count(text.begin(), text.end(), '\n')) + 1;
}

void checkOwnText(const std::string& key, const std::string& text, const std::string& english,
                  const LanguageRules& rules, StringFaults& faults) {
  // A fault arises when list and text disagree: a listed key whose text differs, or an unlisted
  // one whose text equals the English. Without a list neither is tested.
  if (rules.asEnglish && rules.asEnglish->contains(key) != (text == english))
    faults.push_back(key + (text == english ? ": is not translated" : ": must stay English"));
  const int lines = rules.lines.contains(key) ? rules.lines.at(key) : linesOf(english);
  if (linesOf(text) != lines) faults.push_back(key + ": must have this many lines: " + std::to_string(lines));
  for (const std::string& letters : rules.never) {
    if (text.find(letters) != text.npos) faults.push_back(key + ": holds \"" + letters + "\"");
  }
}

}  // namespace

LanguageRules LanguageRules::from(const Json& entry) {
  LanguageRules rules;
  const auto read = [&](const char* name, auto& field) {
    if (entry.contains(name)) entry[name].get_to(field);
  };
  // The set is created only if the entry has one. An empty list thus demands that all texts differ
  // from English, while no list demands nothing.
  if (entry.contains("asEnglish")) read("asEnglish", rules.asEnglish.emplace());
  read("lines", rules.lines);
  read("sameText", rules.sameText);
  read("matches", rules.matches);
  read("never", rules.never);
  read("withoutEndBlank", rules.withoutEndBlank);
  read("creditsLines", rules.creditsLines);
  return rules;
}

StringFaults languageFaults(const LocaleTable& table, const LocaleTable& english,
                            const LanguageRules& rules) {
  StringFaults faults;
  for (const auto& [key, value] : english) {
    const auto* model = std::get_if<std::string>(&value);
    // Empty English texts, values that aren't a single text and keys that stay English everywhere
    // are left out.
    if (model && !model->empty() && !staysEnglish(key))
      checkOwnText(key, textIn(table, key), *model, rules, faults);
  }
  for (const auto& group : rules.sameText) {
    for (const std::string& key : group) {
      // The first key sets the text for its group. An empty group never gets here, so front() is
      // valid.
      if (textIn(table, key) != textIn(table, group.front()))
        faults.push_back(key + ": must be the same text as " + group.front());
    }
  }
  for (const auto& [key, pattern] : rules.matches) {
    // Finds the pattern anywhere in the text; to cover all of it, a pattern needs ^ and $. A
    // malformed one throws std::regex_error.
    if (!std::regex_search(textIn(table, key), std::regex(pattern)))
      faults.push_back(key + ": must match " + pattern);
  }
  return faults;
}
