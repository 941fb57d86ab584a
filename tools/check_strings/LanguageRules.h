#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "check_strings/StringRules.h"
#include "platform/data/JsonFwd.h"

// What holds for one language's table beside the common rules, and where it may depart from them. Each is an
// entry of languages.json.
struct LanguageRules {
  static LanguageRules from(const Json& entry);

  // The keys whose texts are the English ones, beside those that are so in every language. None: any may be.
  std::optional<std::set<std::string>> asEnglish;
  std::map<std::string, int> lines;                // where their number differs from English
  std::vector<std::vector<std::string>> sameText;  // groups of keys
  std::map<std::string, std::string> matches;      // key, and a regular expression found in its text
  std::vector<std::string> never;                  // stands in no text
  std::set<std::string> withoutEndBlank;           // although the English text has one
  std::map<std::string, int> creditsLines;         // "CREDITS_PAGE_3 2": page and column
};

StringFaults languageFaults(const LocaleTable& table, const LocaleTable& english, const LanguageRules& rules);
