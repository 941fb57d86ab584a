/*
 * Checks upper case, number formats and the choice of languages against tables of locales and
 * expected texts. Most tests give the service a fixed language list, so the machine's settings
 * have no say; the last one lets it read the environment, which it sets and then restores.
 */
#include "platform/services/Locale.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {

TEST(Locale, UpperCase) {
  const auto locale = makeLocaleServices({"en"});
  const struct {
    const char *locale, *text, *expected;
  } cases[] = {
      {"tr-TR", "istanbul ışık", "İSTANBUL IŞIK"},
      {"tr", "i", "İ"},
      {"en-US", "istanbul", "ISTANBUL"},
      {"fr", "déjà vu", "DÉJÀ VU"},
      {"el", "καλή", "ΚΑΛΉ"},
      {"de", "straße", "STRASSE"},
      {"sv-SE", "åäö", "ÅÄÖ"},
      {"ja", "ゴルフ", "ゴルフ"},
      {"", "привет", "ПРИВЕТ"},
      {"no such locale", "a\xFF", "A\xEF\xBF\xBD"},
  };
  for (const auto& expected : cases) {
    // The language matters: Turkish i keeps its dot, and German ß grows to two letters. A broken
    // byte becomes U+FFFD instead of an error.
    EXPECT_EQ(locale->upperCase(expected.text, expected.locale), expected.expected) << expected.locale;
  }
  // These take no locale, so an identifier comes out the same everywhere; Turkish rules would turn
  // "item" into "İTEM".
  EXPECT_EQ(plainUpperCase("item_shuffle"), "ITEM_SHUFFLE");
  EXPECT_EQ(plainLowerCase("ITEM"), "item");
  EXPECT_EQ(trimmed(" \t FireModeTime \n"), "FireModeTime");
}

TEST(Locale, Numbers) {
  const auto locale = makeLocaleServices({"en"});
  const struct {
    const char *wanted, *used, *text;
  } cases[] = {
      {"en-US", "en-US", "-1,234,567"},
      {"fr", "fr", "-1\u00A0234\u00A0567"},
      {"fr-CA", "fr-CA", "-1\u00A0234\u00A0567"},
      {"de", "de", "-1.234.567"},
      {"pt_BR", "pt-BR", "-1.234.567"},
      {"ja", "ja", "-1,234,567"},
      {"fr-XX", "fr", "-1\u00A0234\u00A0567"},
      {"xx-YY", "en-US", "-1,234,567"},
      {"", "en-US", "-1,234,567"},
  };
  for (const auto& expected : cases) {
    const auto formatter = locale->numberFormatter(expected.wanted);
    // An unknown region falls back to its language, fr-XX to fr; an unknown or empty language ends
    // at en-US.
    EXPECT_EQ(formatter->locale(), expected.used) << expected.wanted;
    EXPECT_EQ(formatter->format(-1234567), expected.text) << expected.wanted;
  }
  // The smallest number has no positive counterpart in 32 bits, so dropping the sign first would
  // overflow.
  EXPECT_EQ(locale->numberFormatter("en")->format(INT32_MIN), "-2,147,483,648");
  EXPECT_NE(locale->dateTimeFormatter("en")->format(1700000000000).find("2023"), std::string::npos);
}

TEST(Locale, PreferredLanguagesOfTheSystem) {
  const char* variables[] = {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"};
  const char* values[] = {"fr_CA:pt_BR", "", "C.UTF-8", "de_DE.UTF-8@euro"};
  std::vector<std::string> before;
  for (int i = 0; i < 4; ++i) {
    const char* old = std::getenv(variables[i]);
    // Copied at once, as setenv() may make the pointer from getenv() invalid.
    before.push_back(old ? old : "");
    setenv(variables[i], values[i], 1);
  }
  // LANGUAGE is split at its colon and comes first. The empty value and "C" name no language, and
  // encoding and "@euro" are cut off.
  EXPECT_EQ(makeLocaleServices()->preferredLanguages(),
            (std::vector<std::string>{"fr_CA", "pt_BR", "de_DE"}));
  for (int i = 0; i < 4; ++i) setenv(variables[i], before[static_cast<std::size_t>(i)].c_str(), 1);
}

}  // namespace
