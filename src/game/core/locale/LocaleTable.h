#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "platform/data/JsonFwd.h"

// The game's languages, each with the name of its locale. The first two letters name the language.
constexpr std::array<std::string_view, 12> LocaleNames = {"en-US", "de-DE", "fr-FR", "ja-JP",
                                                          "ru-RU", "nl-NL", "es-ES", "it-IT",
                                                          "pt-BR", "ko-KR", "zh-CN", "tr-TR"};
constexpr std::string_view languageOf(std::string_view locale) {
  return locale.substr(0, 2);
}

// One page of the credits: a left and a right column of lines, which may hold font colours.
using CreditsPage = std::array<std::vector<std::string>, 2>;

// A null stands for "not translated".
using LocaleValue = std::variant<std::nullptr_t, std::string, CreditsPage>;

// All texts of one language by key.
using LocaleTable = std::map<std::string, LocaleValue, std::less<>>;

// Numbers and truth values become their text. None for a value that is neither text nor credits page.
std::optional<LocaleValue> toLocaleValue(const Json& json);

// A language file holds groups of keys and texts, as a translator reads them. `parseLocaleTable` throws
// std::runtime_error naming the fault.
std::string localeTableFile(std::string_view language);  // in the package
LocaleTable parseLocaleTable(std::string_view text);
