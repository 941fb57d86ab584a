/*
 * Chooses the language of the game and looks up its texts, with English as the fallback. A call of
 * init settles on a locale, reads the English table and that of the language, and sets up the
 * fonts. A lookup then tries the table of the language, the English one and last the key itself.
 * Tables, language and locale live in one shared state that init starts afresh, so texts from
 * addString or addStrings have to be added after it.
 */
#include "game/core/locale/LocalizedStrings.h"

#include <algorithm>
#include <exception>

#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/settings/AppSettings.h"
#include "platform/core/Platform.h"
#include "platform/data/Json.h"
#include "platform/display/Fonts.h"
#include "platform/services/Locale.h"

const LocalizedStrings L;

namespace {

struct State {
  std::string language;                                    // of the chosen locale
  std::string locale;                                      // the name under which its texts were found
  std::string caseLocale;                                  // as the device named it: capitals follow it
  std::map<std::string, LocaleTable, std::less<>> tables;  // by language
};

State& state() {
  // Built on first use, so the global references to its members further down can be bound during
  // start-up in whatever order that happens.
  static State state;
  return state;
}

// A whole name or its language; upper and lower case count.
bool isRegistered(std::string_view locale) {
  return std::any_of(LocaleNames.begin(), LocaleNames.end(),
                     [&](std::string_view name) { return locale == name || locale == languageOf(name); });
}

std::string_view textOf(const Bytes& bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

void readTable(const std::string& language) {
  const std::string file = localeTableFile(language);
  const auto bytes = Platform::the().files->read(Files::Root::Package, file);
  if (!bytes) {
    // Only English is reported as missing, because the other languages can fall back on it.
    if (language == "en") Console::error("missing " + file);
    return;
  }
  try {
    // If parsing throws, no text of the file gets in, and the language is served in English.
    state().tables[language] = parseLocaleTable(textOf(*bytes));
  } catch (const std::exception& error) {
    Console::error("error parsing " + file, &error);
  }
}

const LocaleTable& tableOf(std::string_view language) {
  static const LocaleTable none;
  const auto found = state().tables.find(language);
  return found == state().tables.end() ? none : found->second;
}

// English serves until the language has a text of its own.
std::string tableLanguage() {
  // An empty table counts like a missing one. A single text added to it makes the language the
  // active one; the keys it lacks are then still found in English, one by one.
  return tableOf(state().language).empty() ? "en" : state().language;
}

template <class T>
const T* find(const LocaleTable& table, std::string_view key) {
  const auto found = table.find(key);
  // The result is also null when the key holds another kind of value. An entry marked as not
  // translated is no string, so the search moves on to English.
  return found == table.end() ? nullptr : std::get_if<T>(&found->second);
}

// The language's own value, else the English one.
template <class T>
const T* find(std::string_view key) {
  const T* value = find<T>(LocalizedStrings::strings(), key);
  return value ? value : find<T>(tableOf("en"), key);
}

void chooseFonts(const std::string& language) {
  Util::initValidSystemFonts();
  Util::addSystemFontMapping("Futura Std", {"Futura"});
  for (const auto& replacement : LocalizedStrings::FontMap) {
    if (replacement.language == language) Util::addFontMapping("*", replacement.font, replacement.embedded);
  }
  if (language == "ja" || language == "ko" || language == "zh") Platform::the().fonts->language = language;
}

}  // namespace

// Both are bound to members of the shared state. Because init assigns a new State in place, they
// stay valid and show the new values.
const std::string& LocalizedStrings::Language = state().language;
const std::string& LocalizedStrings::Locale = state().locale;

std::string LocalizedStrings::operator[](std::string_view key) const {
  const auto* text = find<std::string>(key);
  // An unknown key comes back as its own text, so a gap shows up on the screen instead of staying
  // blank.
  return text ? *text : std::string(key);
}

CreditsPage LocalizedStrings::creditsPage(std::string_view key) const {
  const auto* page = find<CreditsPage>(key);
  return page ? *page : CreditsPage();
}

bool LocalizedStrings::hasOwnProperty(std::string_view key) const {
  // Asks the active table alone: a key marked as not translated counts as present, and one that
  // only the English fallback holds does not.
  return strings().contains(key);
}

std::string LocalizedStrings::fill(std::string_view text, std::initializer_list<Token> tokens) {
  // A token is used up by its first match, so equal tokens fill their places in turn: "{0} of {0}"
  // with the tokens {0} = 3 and {0} = 9 becomes "3 of 9". Inserted text is not searched again.
  // Where two tokens fit the same place, the one earlier in the list wins.
  std::vector<Token> unused = tokens;
  std::string filled;
  while (!text.empty()) {
    const auto here = std::find_if(unused.begin(), unused.end(),
                                   [&](const Token& token) { return text.starts_with(token.first); });
    if (here == unused.end()) {
      filled += text.front();
      text.remove_prefix(1);
    } else {
      filled += here->second;
      text.remove_prefix(here->first.size());
      unused.erase(here);
    }
  }
  return filled;
}

void LocalizedStrings::init(std::string_view requested) {
  std::string name(requested.empty() ? GameSettings::DefaultLocale : requested);
  // The override beats even a locale that the caller asked for.
  if (!GameSettings::LocaleOverride.empty()) name = GameSettings::LocaleOverride;
  state() = State();
  // Taken before the separator is changed, so capitals follow the name as given even when the
  // texts fall back to English.
  state().caseLocale = name;

  if (const std::size_t separator = name.find('_'); separator != name.npos) name[separator] = '-';
  // "de_DE" has become "de-DE" and is kept whole. "de-AT" is not in the list, so the locale
  // shrinks to "de". For "sv-SE" neither the name nor "sv" is known, which leads to "en" and
  // "en-US".
  state().language = languageOf(name);
  state().locale = name;
  if (!isRegistered(name)) state().locale = state().language;
  if (!isRegistered(state().locale)) {
    state().language = "en";
    state().locale = "en-US";
  }

  // Read for every language, as English fills the gaps of the others.
  readTable("en");
  if (state().language != "en") readTable(state().language);

  chooseFonts(state().language);
  Util::setLocale(state().locale);
}

const LocaleTable& LocalizedStrings::strings() {
  return tableOf(tableLanguage());
}

bool LocalizedStrings::isLocalized(std::string_view key) {
  // With English as the active table, any key counts as localized, even one that no table holds.
  if (tableLanguage() == "en") return true;
  const auto found = strings().find(key);
  return found != strings().end() && !std::holds_alternative<std::nullptr_t>(found->second);
}

std::string LocalizedStrings::toUpperCase(std::string_view text) {
  // Capitals depend on the language: Turkish, for one, turns i into a dotted capital.
  return Platform::the().locale->upperCase(text, state().caseLocale);
}

void LocalizedStrings::addString(std::string_view locale, std::string_view key, std::string_view value) {
  if (!isRegistered(locale)) return;
  // The region plays no part: "de-DE" and "de" write to the same table. A text already there is
  // replaced.
  state().tables[std::string(languageOf(locale))].insert_or_assign(std::string(key), std::string(value));
}

void LocalizedStrings::addStringsFromFile(const std::string& filename) {
  const Files& files = *Platform::the().files;
  // A file in storage wins over one of the same name in the package, and only one of the two is
  // read.
  const auto root =
      files.exists(Files::Root::Storage, filename) ? Files::Root::Storage : Files::Root::Package;
  if (const auto document = files.read(root, filename)) addStrings(*document);
}

void LocalizedStrings::addStrings(const Bytes& document) {
  const auto locales = parseJson(textOf(document));
  if (!locales || !locales->is_object()) return Console::error("error parsing strings not a JSON object");

  std::string refused;
  for (const auto& [locale, texts] : locales->items()) {
    if (!isRegistered(locale)) continue;
    if (!texts.is_object()) {
      refused += " " + locale;
      continue;
    }
    // Adds to the table instead of replacing it, so keys that the document leaves out keep their
    // texts.
    LocaleTable& table = state().tables[std::string(languageOf(locale))];
    for (const auto& [key, json] : texts.items()) {
      if (const auto value = toLocaleValue(json)) {
        table.insert_or_assign(key, *value);
      } else {
        // Noted in the form " de.title" for a single message at the end. The key keeps its earlier
        // value, and the rest of the document still goes in.
        refused += " " + locale + "." + key;
      }
    }
  }
  if (!refused.empty()) Console::error("error parsing strings no texts:" + refused);
}
