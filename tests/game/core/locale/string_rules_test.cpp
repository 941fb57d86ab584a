/*
 * Tests the checkers that look for mistakes in the string tables, and runs them over the game's
 * own English table. The tests for mistakes start from a table, break one entry in a copy and
 * expect a fault that begins with the key of that entry. gameTable() gets the English table by
 * starting the string code on the built package and taking the platform down again.
 */
#include "check_strings/StringRules.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "check_strings/LanguageRules.h"
#include "game/core/locale/LocalizedStrings.h"
#include "platform/core/BackgroundWork.h"
#include "platform/core/Platform.h"
#include "platform/display/Fonts.h"
#include "platform/services/Locale.h"

using testing::Contains;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// The table in the game's hands, not the file beside it.
LocaleTable gameTable() {
  Platform services;
  services.work = std::make_shared<BackgroundWork>();
  services.files = makeFiles(BUILD_DIR "/package", BUILD_DIR "/package", services.work);
  services.locale = makeLocaleServices({"en-US"});
  services.fonts = makeFonts();
  Platform::install(services);
  LocalizedStrings::init("en-US");
  // A copy, because the platform is taken down before the table is returned.
  const LocaleTable table = LocalizedStrings::strings();
  Platform::install({});
  return table;
}

TEST(StringRulesTest, TheGameSpeaksByTheRules) {
  const LocaleTable english = gameTable();
  EXPECT_THAT(englishFaults(english), IsEmpty());
  // English held against itself must pass as a translation, or no translation could meet the same
  // rules.
  EXPECT_THAT(translationFaults(english, english, {}), IsEmpty());
}

TEST(StringRulesTest, FindsWhatATranslatorCanBreak) {
  const LocaleTable english = gameTable();
  // Among these are a lost place, a renamed one and a doubled one, an emptied text, markup and a
  // bare ampersand. The doubled backslash makes a backslash and an n, not a line break. The carets
  // stand once where a pair belongs, or stand right around a text with a letter that is at fault.
  const std::pair<const char*, const char*> broken[] = {
      {"HOLE", "TROU"},
      {"HOLE", "TROU %nombre%"},
      {"FRIEND_MESSAGE_SAME_2", "Trou %num%"},
      {"PERCENT_OFF", "%num% de moins %num%"},
      {"OK", ""},
      {"OK", "<b>OK</b>"},
      {"OK", "Toi & moi"},
      {"PERSONAL_BEST", "RECORD\\nPERSONNEL"},
      {"CARD_BONUS", "BONUS:"},
      {"INTRO_TOKICK", "de"},
      {"RATINGS_HAVING_ZINDER", "AS-TU ^ZINDER?"},
      {"RATINGS_HAVING_ZINDER", "SPA\u00DF MIT ^ZINDER?^"},
      {"TOURNAMENT_AWARDED", "À la fin"},
      {"ITEM_FLIPSIDE_INFO_DESCRIPTION", "%INFO_GRAPHIC% change"},
      {"ACHNAME1", "Astronome"},
      {"CREDITS_PAGE_0", "Page"},
  };
  for (const auto& [key, text] : broken) {
    // A fresh copy each time, so that the fault found belongs to this entry alone.
    LocaleTable table = english;
    table[key] = text;
    // The colon ends the key, so that a fault of a longer key with the same beginning doesn't
    // count.
    EXPECT_THAT(translationFaults(table, english, {}), Contains(StartsWith(std::string(key) + ":"))) << text;
  }

  LocaleTable table = english;
  table.erase("OK");
  table["OKK"] = "OK";
  auto& page = std::get<CreditsPage>(table["CREDITS_PAGE_1"]);
  page[0].pop_back();
  page[1][0] = "<b>Chef</b>";
  // One fault each for the missing OK, the unknown OKK, the row that lost a cell and the markup in
  // a cell.
  EXPECT_EQ(translationFaults(table, english, {}).size(), 4u);
}

TEST(StringRulesTest, HoldsATableToTheRulesOfItsLanguage) {
  const LocaleTable english = {
      {"OK", "OK"}, {"NO", "NO"}, {"YES", "YES"}, {"DONE", "DONE"}, {"SKIP", "SKIP"}};
  // OK must stay as in English, YES and DONE must share one text, SKIP must end in an exclamation
  // mark, and ß may not occur.
  const LanguageRules rules{
      .asEnglish = {{"OK"}}, .sameText = {{"YES", "DONE"}}, .matches = {{"SKIP", "!$"}}, .never = {"ß"}};
  const LocaleTable good = {{"OK", "OK"}, {"NO", "NEIN"}, {"YES", "JA"}, {"DONE", "JA"}, {"SKIP", "WEG!"}};
  EXPECT_THAT(languageFaults(good, english, rules), IsEmpty());
  // NO fails when it equals the English, since only OK is allowed to. FERTIG is a fine word by
  // itself, but YES says JA.
  const std::pair<const char*, const char*> broken[] = {{"OK", "GUT"}, {"NO", "NO"},       {"NO", "NE\nIN"},
                                                        {"NO", "ß"},   {"DONE", "FERTIG"}, {"SKIP", "WEG"}};
  for (const auto& [key, text] : broken) {
    LocaleTable table = good;
    table[key] = text;
    EXPECT_THAT(languageFaults(table, english, rules), Contains(StartsWith(key))) << text;
  }
}

}  // namespace
