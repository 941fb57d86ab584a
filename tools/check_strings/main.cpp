// check_strings PACKAGE SOURCES
//     Checks the language files of the built package, by the game's own reader, and that every text that the
//     SOURCES look up exists. Prints a line for each fault and fails when there is one: in the game a missing
//     text shows its key, and a lost placeholder simply isn't there.

#include <algorithm>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <regex>
#include <set>

#include "check_art/MissingLetters.h"
#include "check_strings/LanguageRules.h"
#include "check_strings/StringRules.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"
#include "platform/data/Json.h"
#include "platform/display/Fonts.h"
#include "platform/services/Locale.h"

namespace {

// Reads the whole file into one string. A file that can't be opened gives an empty string, not an
// exception.
std::string readFile(const std::filesystem::path& path) {
  std::ifstream file(path);
  return {std::istreambuf_iterator<char>(file), {}};
}

// Screens ask for these, no language has them: the key itself is the word.
const std::set<std::string, std::less<>> ShownAsKeys = {"CLOSE", "CONNECTING", "READ"};

StringFaults missingTexts(const std::filesystem::path& sources, const LocaleTable& english) {
  StringFaults faults;
  // Finds lookups with a literal key, such as L["FREE"]. The \b keeps out longer names that end in
  // L. A key that is put together at run time isn't found this way.
  const std::regex lookup(R"re(\bL\["([^"]*)"\])re");
  for (const auto& entry : std::filesystem::recursive_directory_iterator(sources)) {
    const std::string extension = entry.path().extension();
    if (extension != ".cpp" && extension != ".h") continue;
    // Needs a name of its own, since the regex iterators point into this string for the whole
    // loop.
    const std::string code = readFile(entry.path());
    for (std::sregex_iterator found(code.begin(), code.end(), lookup), end; found != end; ++found) {
      const std::string key = (*found)[1];
      if (!english.contains(key) && !ShownAsKeys.contains(key))
        faults.push_back(entry.path().filename().string() + " looks up " + key + ", which has no text");
    }
  }
  // Lessons stand in the trait tables as plain strings, where the regex can't see them. A null
  // lesson means that there is none to check.
  const auto checkLesson = [&](const std::string& owner, const char* lesson) {
    if (lesson && !english.contains(lesson))
      faults.push_back(owner + ": its lesson " + lesson + " has no text");
  };
  for (const CritterTraits& critter : AllCritters) checkLesson(critter.name, critter.lesson);
  for (const HazardTraits& hazard : AllHazards) checkLesson(hazard.name, hazard.lesson);
  return faults;
}

// A reader of JSON keeps one of them and says nothing.
StringFaults repeatedKeys(const std::string& text) {
  // Json's parser gives the keys of the root object depth 1, so 2 stands for the keys of the
  // objects directly inside it. They share one set: a key that two of these objects hold counts as
  // repeated.
  constexpr int KeyDepth = 2;
  StringFaults faults;
  std::set<std::string> seen;
  const auto note = [&](int depth, Json::parse_event_t event, const Json& parsed) {
    // The order matters: insert runs only for keys at that depth, and its second is false when the
    // key was there before.
    if (event == Json::parse_event_t::key && depth == KeyDepth &&
        !seen.insert(parsed.get<std::string>()).second)
      faults.push_back(parsed.get<std::string>() + ": stands there twice");
    // True keeps the element. The result isn't used, as the parse runs just for these calls.
    return true;
  };
  [[maybe_unused]] const Json json = Json::parse(text, note);
  return faults;
}

// A language in FontMap has that one font for everything, and the first entry that matches counts.
// The others use both embedded fonts.
std::vector<std::string> fontsOf(const std::string& language) {
  for (const auto& replacement : LocalizedStrings::FontMap) {
    if (replacement.language == language) return {std::string(replacement.font)};
  }
  return {"Futura Std", "CCZoinks_TAV"};
}

std::string lettersOf(const LocaleValue& value) {
  std::string letters;
  if (const auto* text = std::get_if<std::string>(&value)) letters = *text;
  if (const auto* page = std::get_if<CreditsPage>(&value)) {
    for (const auto& column : *page) {
      for (const std::string& line : column) letters += line;
    }
  }
  // A line break is no letter to look for in a font.
  std::replace(letters.begin(), letters.end(), '\n', ' ');
  return letters;
}

// One letter that an embedded font lacks puts the whole text into a device font. Screens also write capitals.
StringFaults foreignLetters(const std::string& language, const LocaleTable& table) {
  // Made once and kept for later tables. The language goes along with each call instead, since
  // capitals can depend on it: the Turkish "i" becomes "İ".
  static const auto locale = makeLocaleServices({"en-US"});
  StringFaults faults;
  for (const auto& [key, value] : table) {
    const std::string letters = lettersOf(value);
    // The table doesn't tell which font shows a text, so each font of the language must have all
    // its letters.
    for (const std::string& font : fontsOf(language)) {
      const std::string missing = missingLetters(font, letters + locale->upperCase(letters, language));
      if (!missing.empty()) faults.push_back(key + ": " + font + " lacks " + missing);
    }
  }
  return faults;
}

StringFaults tableFaults(const std::string& language, const std::string& text, const LocaleTable& english) {
  const LocaleTable table = parseLocaleTable(text);
  // Works on the raw text, because in the parsed table repeated keys have already become one.
  StringFaults faults = repeatedKeys(text);
  const auto add = [&](const StringFaults& more) { faults.insert(faults.end(), more.begin(), more.end()); };
  add(foreignLetters(language, table));
  if (language == "en") {
    add(englishFaults(table));
    return faults;
  }
  const Json allRules = Json::parse(readFile(RULES_FILE));
  if (!allRules.contains(language)) {
    // Without rules the translation can't be compared, but the faults found so far are still
    // returned.
    faults.push_back("has no entry in tools/check_strings/languages.json");
    return faults;
  }
  const auto rules = LanguageRules::from(allRules.at(language));
  add(translationFaults(table, english, rules));
  add(languageFaults(table, english, rules));
  return faults;
}

StringFaults fileFaults(const std::string& language, const std::filesystem::path& file,
                        const LocaleTable& english) {
  if (!std::filesystem::exists(file)) return {"is missing"};
  try {
    return tableFaults(language, readFile(file), english);
  } catch (const std::exception& error) {
    // Turns an exception into a fault of this language, so that the other files are still checked.
    // For a translation, a RULES_FILE that doesn't parse ends up here, too.
    return {std::string("can't be read: ") + error.what()};
  }
}

int check(const std::filesystem::path& package, const std::filesystem::path& sources) {
  const std::filesystem::path englishFile = package / localeTableFile("en");
  // Read outside fileFaults: without the English table nothing can be compared, so an exception
  // here goes up to main and ends the run.
  const LocaleTable english = parseLocaleTable(readFile(englishFile));
  StringFaults faults = missingTexts(sources, english);
  for (const std::string_view locale : LocaleNames) {
    const std::string language(languageOf(locale));
    // Puts the file before the fault, which gives lines such as "en.json FREE: is empty".
    for (const std::string& fault : fileFaults(language, package / localeTableFile(language), english))
      faults.push_back(language + ".json " + fault);
  }
  for (const std::string& fault : faults) std::puts(fault.c_str());
  return faults.empty() ? 0 : 1;
}

}  // namespace

int main(int count, char** values) {
  if (count != 3) {
    std::fputs("check_strings PACKAGE SOURCES\n", stderr);
    // 2 stands for a wrong call, while 1 covers both faults in the texts and an exception.
    return 2;
  }
  try {
    return check(values[1], values[2]);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "check_strings: %s\n", error.what());
    return 1;
  }
}
