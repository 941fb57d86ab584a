#pragma once

#include <array>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

#include "game/core/locale/LocaleTable.h"
#include "platform/data/Files.h"

// Every text that the game shows, in the player's language. Texts are looked up by key through `L`:
//
//   L["OK"]
//   L["ITEM_" + plainUpperCase(item.name)]   // composed keys: never by the player's language
//   LocalizedStrings::fill(L["STROKE"], {{"%x%", "2"}, {"%y%", "4"}})
//
// The language is chosen once at start. Before that there are no texts, and keys show.
class LocalizedStrings {
 public:
  // The text; English where the language lacks it; the key where English does, too.
  std::string operator[](std::string_view key) const;
  CreditsPage creditsPage(std::string_view key) const;
  // Only the current language counts, an empty text does.
  bool hasOwnProperty(std::string_view key) const;

  // Puts each value in the first place of its token; a token that stands in the text twice is given twice.
  // Values may hold anything, also tokens.
  using Token = std::pair<std::string_view, std::string_view>;  // "%num%" and its value
  static std::string fill(std::string_view text, std::initializer_list<Token> tokens);

  // Chooses the language for a device's locale ("fr-CA", "pt_BR"), its fonts and its number format.
  static void init(std::string_view locale);

  static const std::string& Language;  // "fr"
  static const std::string& Locale;    // the name under which the texts were found: "fr-FR", "fr"
  static const LocaleTable& strings();

  // Languages that the game's own fonts cannot write are drawn in another one.
  struct FontReplacement {
    std::string_view language, font;
    bool embedded;
  };
  static constexpr std::array<FontReplacement, 5> FontMap = {{{"ja", "Arial", false},
                                                              {"ko", "Arial", false},
                                                              {"zh", "Arial", false},
                                                              {"tr", "Arial", false},
                                                              {"ru", "Impact", true}}};

  // In English every key counts as localized.
  static bool isLocalized(std::string_view key);
  // By the rules of the player's language: for what is shown, never for keys.
  static std::string toUpperCase(std::string_view text);

  // Texts that come later, for "fr-FR" or "fr". Unknown locales are skipped.
  static void addString(std::string_view locale, std::string_view key, std::string_view value);
  // {"fr": {"KEY": "text"}}, by file name (a stored copy goes before a packaged one), or just downloaded.
  static void addStringsFromFile(const std::string& filename);
  static void addStrings(const Bytes& document);
};

extern const LocalizedStrings L;
