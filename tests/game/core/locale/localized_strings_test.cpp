/*
 * Checks how the game picks its language, finds a text, fills in values and formats capitals,
 * numbers and fonts. SetUp puts a small English and a small French table into files in memory and
 * installs them as the platform; LocalizedStrings::init then chooses the language, and L looks
 * texts up. The chosen language and its texts are static, so each test that looks something up
 * calls init first. Errors written to the console are gathered in a list for the tests to read.
 */
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/AppSettings.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "framework/Console.h"
#include "framework/Util.h"
#include "platform/core/BackgroundWork.h"
#include "platform/core/Platform.h"
#include "platform/data/MemoryFiles.h"
#include "platform/display/Fonts.h"
#include "platform/display/TextField.h"
#include "platform/services/Locale.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class LocalizedStringsTest : public testing::Test {
 protected:
  void SetUp() override {
    const auto work = std::make_shared<BackgroundWork>();
    files = std::make_shared<MemoryFiles>(work);
    // Texts are looked up by key alone, without the group around them, so the groups may have
    // different names in each language: Words here, Mots in French.
    files->put(Files::Root::Package, "data/strings/en.json",
               R"({"Words": {"HOLE": "HOLE %num%", "ONLY_ENGLISH": "Tea", "EMPTY": "", "DAYS5PLUS": ""},
                   "Credits": {"CREDITS_PAGE_2": [["Left", ""], ["Right"]]}})");
    // EMPTY is translated as nothing, while the null of UNTRANSLATED marks a key whose translation
    // is still to come. The tests below tell the two apart.
    files->put(Files::Root::Package, "data/strings/fr.json",
               R"({"Mots": {"HOLE": "TROU %num%", "EMPTY": "", "UNTRANSLATED": null}})");
    Platform services;
    services.work = work;
    services.files = files;
    services.locale = makeLocaleServices({"en-US"});
    services.fonts = makeFonts();
    Platform::install(services);
    Console::setSink([this](const Console::LogItem& item) {
      if (item.type == Console::Level::Error) errors.push_back(item.text);
    });
  }
  void TearDown() override {
    // The sink holds a pointer to this fixture, so it must go before the fixture does.
    Console::setSink(nullptr);
    Platform::install({});
  }

  static Bytes bytes(std::string_view text) { return Bytes(text.begin(), text.end()); }

  std::shared_ptr<MemoryFiles> files;
  std::vector<std::string> errors;
};

TEST_F(LocalizedStringsTest, ChoosesTheLanguageOfTheDevice) {
  struct Case {
    std::string device, language, locale, hole;
  };
  // An underscore counts as a hyphen, so pt_BR gives pt-BR. A region that isn't known leaves the
  // bare language, as fr-CA gives fr. Case matters: FR-fr isn't taken for French and ends at en-US
  // like an unknown or empty locale. Portuguese and Chinese are chosen although they have no table
  // here, so their texts are English.
  for (const Case& c :
       {Case{"fr-FR", "fr", "fr-FR", "TROU %num%"}, Case{"fr-CA", "fr", "fr", "TROU %num%"},
        Case{"pt_BR", "pt", "pt-BR", "HOLE %num%"}, Case{"zh-TW", "zh", "zh", "HOLE %num%"},
        Case{"sv-SE", "en", "en-US", "HOLE %num%"}, Case{"EN-us", "en", "en-US", "HOLE %num%"},
        Case{"FR-fr", "en", "en-US", "HOLE %num%"}, Case{"", "en", "en-US", "HOLE %num%"}}) {
    LocalizedStrings::init(c.device);
    EXPECT_EQ(LocalizedStrings::Language, c.language) << c.device;
    EXPECT_EQ(LocalizedStrings::Locale, c.locale) << c.device;
    EXPECT_EQ(L["HOLE"], c.hole) << c.device;
  }
  // The override wins over the locale passed to init. It is read there, so it can be cleared right
  // after, before it reaches another test.
  GameSettings::LocaleOverride = "fr-FR";
  LocalizedStrings::init("en-US");
  GameSettings::LocaleOverride.clear();
  EXPECT_EQ(L["HOLE"], "TROU %num%");
}

TEST_F(LocalizedStringsTest, FallsBackToEnglishAndThenToTheKey) {
  LocalizedStrings::init("fr-FR");
  EXPECT_EQ(L["ONLY_ENGLISH"], "Tea");
  // An empty text counts as found: neither this one nor the empty English one below is replaced by
  // its key.
  EXPECT_EQ(L["EMPTY"], "");
  EXPECT_EQ(L["DAYS5PLUS"], "");
  EXPECT_EQ(L["CLOSE"], "CLOSE");
  EXPECT_THAT(L.creditsPage("CREDITS_PAGE_2"), ElementsAre(ElementsAre("Left", ""), ElementsAre("Right")));

  // Only the player's own language counts here.
  EXPECT_TRUE(L.hasOwnProperty("EMPTY") && LocalizedStrings::isLocalized("EMPTY"));
  EXPECT_FALSE(L.hasOwnProperty("ONLY_ENGLISH") || LocalizedStrings::isLocalized("ONLY_ENGLISH"));
  // The key is there, but its null is no translation.
  EXPECT_TRUE(L.hasOwnProperty("UNTRANSLATED"));
  EXPECT_FALSE(LocalizedStrings::isLocalized("UNTRANSLATED"));

  LocalizedStrings::init("en-US");
  // With English chosen even a key that no table holds counts as localized, and its text is the
  // key.
  EXPECT_TRUE(LocalizedStrings::isLocalized("SUMMER_CUP"));
  EXPECT_EQ(L["SUMMER_CUP"], "SUMMER_CUP");
}

// Each pair fills one place, the first still open with that name. Two places need two pairs, and
// with one pair the second place stays as it is. A percent sign beside a place is plain text, and
// so are %num% and $1 inside a value.
TEST_F(LocalizedStringsTest, FillsEachPlaceOnceWithLiteralText) {
  const auto fill = LocalizedStrings::fill;
  EXPECT_EQ(fill("%num%% Off", {{"%num%", "30"}}), "30% Off");
  EXPECT_EQ(fill("-%%num%", {{"%num%", "30"}}), "-%30");
  EXPECT_EQ(fill("hole %num%, hole %num%", {{"%num%", "7"}, {"%num%", "8"}}), "hole 7, hole 8");
  EXPECT_EQ(fill("hole %num%, hole %num%", {{"%num%", "7"}}), "hole 7, hole %num%");
  EXPECT_EQ(fill("%player%: %num% %d", {{"%num%", "5"}, {"%player%", "%num% $1"}}), "%num% $1: 5 %d");
}

TEST_F(LocalizedStringsTest, CapitalsAndNumbersFollowTheLanguage) {
  LocalizedStrings::init("tr-TR");
  // Turkish has two letters i: the dotted one keeps its dot as a capital, the dotless one becomes
  // a plain I.
  EXPECT_EQ(LocalizedStrings::toUpperCase("Mini golf ılık"), "MİNİ GOLF ILIK");
  LocalizedStrings::init("fr-CA");
  EXPECT_EQ(LocalizedStrings::toUpperCase("Été"), "ÉTÉ");
  // French parts the thousands with a no-break space.
  EXPECT_EQ(Util::numberFormat(12500), "12\u00A0500");
  LocalizedStrings::init("sv-SE");
  // Swedish isn't among the game's languages, so the number gets the English comma.
  EXPECT_EQ(Util::numberFormat(12500), "12,500");
}

TEST_F(LocalizedStringsTest, TextsThatComeLaterJoinTheirLanguage) {
  LocalizedStrings::init("fr-FR");
  // Only the tables for the player's language, the exact locale and English are used; the Swedish
  // one is passed over. A number becomes text. An object in place of a text and a table that is no
  // object are left out, and both are named in one error.
  LocalizedStrings::addStrings(
      bytes(R"({"fr": {"NEW": "Neuf", "HOLE": 5, "BAD": {"a": 1}}, "sv": {"HOLE": "HÅL"},
                                        "fr-FR": {"CREDITS_PAGE_2": [["Gauche"], ["Droite"]]}, "en": 3})"));
  EXPECT_EQ(L["NEW"], "Neuf");
  EXPECT_EQ(L["HOLE"], "5");
  EXPECT_EQ(L["BAD"], "BAD");
  EXPECT_EQ(L["ONLY_ENGLISH"], "Tea");
  EXPECT_THAT(L.creditsPage("CREDITS_PAGE_2"), ElementsAre(ElementsAre("Gauche"), ElementsAre("Droite")));
  EXPECT_THAT(errors, ElementsAre(HasSubstr("fr.BAD en")));

  errors.clear();
  // The JSON breaks off in the middle, so nothing of it is taken over and the earlier text stays.
  LocalizedStrings::addStrings(bytes(R"({"fr": {"NEW": "Cass)"));
  EXPECT_EQ(L["NEW"], "Neuf");
  EXPECT_THAT(errors, ElementsAre(HasSubstr("error parsing strings ")));

  files->put(Files::Root::Storage, "strings.json", R"({"fr": {"HOLE": "LE TROU"}})");
  // A later text replaces an earlier one: HOLE goes from 5 to LE TROU. The missing file after it
  // changes nothing.
  LocalizedStrings::addStringsFromFile("strings.json");
  LocalizedStrings::addStringsFromFile("nothing.json");
  EXPECT_EQ(L["HOLE"], "LE TROU");

  // English is the fallback, so a text added to it shows up in a French game too.
  LocalizedStrings::addString("en-US", "LATER", "Later");
  LocalizedStrings::addString("sv-SE", "HOLE", "HÅL");
  EXPECT_EQ(L["LATER"], "Later");

  LocalizedStrings::init("pt-BR");  // no table of its own in this package
  LocalizedStrings::addStrings(bytes(R"({"pt": {"HOLE": "BURACO"}})"));
  EXPECT_EQ(L["HOLE"], "BURACO");
  EXPECT_EQ(L["ONLY_ENGLISH"], "Tea");
}

TEST_F(LocalizedStringsTest, LanguagesThatNeedOtherFontsGetThem) {
  // The language must be set before Util::setText, which picks the font by it. Returns the font
  // that the field ends up with and whether it is an embedded one.
  const auto fontOf = [](const char* locale, const char* text) {
    LocalizedStrings::init(locale);
    const auto field = make<TextField>();
    field->setWidth(400);
    TextFormat format;
    format.font = "Futura Std";
    format.size = 20;
    field->setDefaultTextFormat(format);
    Util::setText(field, text);
    return std::pair(field->textFormat(0).font.value_or(""), field->embedFonts());
  };
  EXPECT_EQ(fontOf("en-US", "Golf"), std::pair(std::string("Futura Std"), true));
  EXPECT_EQ(fontOf("ru-RU", "Гольф"), std::pair(std::string("Impact"), true));
  EXPECT_EQ(fontOf("ja-JP", "ゴルフ"), std::pair(std::string("Arial"), false));
  // Left over from the last call above, so the Japanese case has to stay last.
  EXPECT_EQ(Platform::the().fonts->language, "ja");
}

}  // namespace
