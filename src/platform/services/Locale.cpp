/*
 * Wraps ICU behind the locale services: texts go in as UTF-8, are worked on as ICU strings and
 * come back as UTF-8. A requested locale name is first matched against those ICU knows, and the
 * formatter is then built for the match. The preferred languages come from the caller or, failing
 * that, from the environment. The plain functions at the end take no locale, and the language test
 * for upper case relies on one of them.
 */
#include "platform/services/Locale.h"

#include <unicode/datefmt.h>
#include <unicode/locid.h>
#include <unicode/numfmt.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <array>
#include <cstdlib>

namespace {

icu::UnicodeString unicode(std::string_view text) {
  return icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<std::int32_t>(text.size())));
}

std::string utf8(const icu::UnicodeString& text) {
  std::string bytes;
  return text.toUTF8String(bytes);
}

// "pt-BR", "pt_BR" and "PT" all give "pt"; without a separator the whole text is taken.
std::string languageOf(std::string_view locale) {
  return plainLowerCase(locale.substr(0, locale.find_first_of("-_")));
}

// The locale of that name if the library knows its language, else English.
icu::Locale knownLocale(std::string_view name) {
  std::string plain(name);
  std::replace(plain.begin(), plain.end(), '-', '_');
  const icu::Locale wanted = icu::Locale::createCanonical(plain.c_str());
  std::int32_t count = 0;
  // ICU owns this array; it must not be freed.
  const icu::Locale* known = icu::Locale::getAvailableLocales(count);
  const auto has = [&](const icu::Locale& locale) {
    return std::find(known, known + count, locale) != known + count;
  };
  // Tries the full name, then the language alone: "de-ZZ" becomes "de", while an unknown language
  // ends as US English.
  if (has(wanted)) return wanted;
  const icu::Locale language(wanted.getLanguage());
  return has(language) ? language : icu::Locale::getUS();
}

class IcuNumberFormatter : public NumberFormatter {
 public:
  explicit IcuNumberFormatter(const icu::Locale& locale) : _locale(locale) {
    UErrorCode status = U_ZERO_ERROR;
    _format.reset(icu::NumberFormat::createInstance(locale, status));
    if (U_FAILURE(status)) _format.reset();
  }

  std::string format(std::int32_t number) const override {
    // Without an ICU format the digits come out ungrouped.
    if (!_format) return std::to_string(number);
    icu::UnicodeString text;
    _format->format(number, text);
    // Some locales group with the narrow no-break space, which the game's fonts do not have.
    constexpr char16_t NarrowSpace = 0x202F, Space = 0x00A0;
    return utf8(text.findAndReplace(icu::UnicodeString(NarrowSpace), icu::UnicodeString(Space)));
  }

  std::string locale() const override {
    std::string name = _locale.getName();
    // Reverses the change made in `knownLocale`: ICU's "pt_BR" leaves as "pt-BR".
    std::replace(name.begin(), name.end(), '_', '-');
    return name;
  }

 private:
  icu::Locale _locale;
  std::unique_ptr<icu::NumberFormat> _format;
};

class IcuDateTimeFormatter : public DateTimeFormatter {
 public:
  explicit IcuDateTimeFormatter(const icu::Locale& locale)
      : _format(icu::DateFormat::createDateTimeInstance(icu::DateFormat::kMedium, icu::DateFormat::kShort,
                                                        locale)) {}

  std::string format(double msSince1970) const override {
    icu::UnicodeString text;
    // ICU returns null when it cannot build the format; the text is then empty.
    if (_format) _format->format(msSince1970, text);
    return utf8(text);
  }

 private:
  std::unique_ptr<icu::DateFormat> _format;
};

class IcuLocaleServices : public LocaleServices {
 public:
  explicit IcuLocaleServices(std::vector<std::string> languages) : _languages(std::move(languages)) {}

  std::vector<std::string> preferredLanguages() const override { return _languages; }

  // Only the Turkic i follows the locale: other special rules (Greek, Lithuanian) take accents away.
  std::string upperCase(std::string_view text, std::string_view locale) const override {
    const std::string language = languageOf(locale);
    const bool turkic = language == "tr" || language == "az";
    // Turkish and Azerbaijani turn "i" into "İ"; the root locale gives "I".
    return utf8(unicode(text).toUpper(turkic ? icu::Locale("tr") : icu::Locale::getRoot()));
  }

  std::shared_ptr<NumberFormatter> numberFormatter(std::string_view locale) const override {
    return std::make_shared<IcuNumberFormatter>(knownLocale(locale));
  }
  std::shared_ptr<DateTimeFormatter> dateTimeFormatter(std::string_view locale) const override {
    return std::make_shared<IcuDateTimeFormatter>(knownLocale(locale));
  }

 private:
  std::vector<std::string> _languages;
};

// LANGUAGE is a list, "fr_CA:en"; the others name one locale with its encoding, "pt_BR.UTF-8".
std::vector<std::string> systemLanguages() {
  std::vector<std::string> languages;
  // The order is the rank: a name found again later keeps its first place.
  for (const char* variable : {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(variable);
    std::string_view left = value ? value : "";
    while (!left.empty()) {
      const std::string_view entry = left.substr(0, left.find(':'));
      // One more than the entry, to skip the colon, but not past the end: "fr_CA:en" loses 6 and
      // leaves "en", which then loses 2.
      left.remove_prefix(std::min(left.size(), entry.size() + 1));
      const std::string name(entry.substr(0, entry.find_first_of(".@")));
      const bool known = std::find(languages.begin(), languages.end(), name) != languages.end();
      // "C.UTF-8" has become "C" by now and is dropped, as it names no language.
      if (!name.empty() && name != "C" && name != "POSIX" && !known) languages.push_back(name);
    }
  }
  return languages;
}

}  // namespace

std::shared_ptr<LocaleServices> makeLocaleServices(std::vector<std::string> languages) {
  if (languages.empty()) languages = systemLanguages();
  return std::make_shared<IcuLocaleServices>(std::move(languages));
}

std::string plainUpperCase(std::string_view text) {
  // The root locale makes the result independent of the device's language, so "i" gives "I" even
  // on a Turkish one. The text may grow, as "ß" becomes "SS".
  return utf8(unicode(text).toUpper(icu::Locale::getRoot()));
}
std::string plainLowerCase(std::string_view text) {
  return utf8(unicode(text).toLower(icu::Locale::getRoot()));
}
std::string trimmed(std::string_view text) {
  return utf8(unicode(text).trim());
}
