/*
 * Checks the table of game settings and the hole data that arrive as JSON. Values pass through
 * applyVars, which finds a setting by name, turns the value into the kind the setting has and logs
 * what it refuses; configure and the source of the values decide which names may be set at all.
 * Hole entries go through parseHoleData, which fills gaps by the hole's number, and
 * verifyHoleData, which makes a hole playable. The settings are static, so tests that depend on
 * the defaults restore them.
 */
#include <gmock/gmock.h>

#include "game/StateTest.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/FriendsSettings.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/settings/StoreSettings.h"
#include "platform/data/ByteArray.h"
#include "platform/data/Json.h"

using testing::ElementsAre;

namespace {

class GameSettingsTest : public StateTest {
 protected:
  static std::string shown(const ValueList& list) { return jsonText(jsonFromValue(list)); }

  // What a setting holds after one value was applied to its default.
  static std::string applied(const char* name, const char* json) {
    // Each case starts from the defaults, so the result does not depend on the cases before it.
    GameSettings::restoreDefaults();
    GameSettings::applyVars(parse(std::string("{\"") + name + "\":" + json + "}"));
    return std::visit(
        [](const auto& value) -> std::string {
          using Kind = std::decay_t<decltype(value)>;
          // Such a setting may hold no list at all, which is shown as "none" to tell it from the
          // empty list "[]".
          if constexpr (std::is_same_v<Kind, std::optional<ValueList>>) {
            return value ? shown(*value) : "none";
          } else {
            return jsonText(jsonFromValue(value));
          }
        },
        SettingsTable::find(name)->value);
  }
};

}  // namespace

TEST_F(GameSettingsTest, EverySettingCanBeSentAndNoConstant) {
  const auto asSent = [](const auto& value) -> Value {
    if constexpr (std::is_same_v<std::decay_t<decltype(value)>, std::optional<ValueList>>) {
      // A missing list is sent as an empty Value.
      return value ? Value(*value) : Value();
    } else {
      return value;
    }
  };
  ValueMap sent;
  for (auto& [name, entry] : SettingsTable::entries()) {
    sent[name] = std::visit(asSent, entry.defaultValue);
    // Empties the value but keeps its kind, so that a default found there later can only have come
    // from applyVars.
    std::visit([](auto& value) { value = {}; }, entry.value);
  }
  GameSettings::applyVars(sent);
  for (const auto& [name, entry] : SettingsTable::entries()) {
    const bool isConstant = entry.kind == SettingsTable::Kind::Constant;
    const bool hasDefault = entry.defaultValue != SettingsTable::Held(std::string());
    // An empty text looks the same before and after, so it would prove nothing.
    if (!hasDefault) continue;
    EXPECT_EQ(entry.value == entry.defaultValue, !isConstant) << name;
  }
  GameSettings::restoreDefaults();
}

TEST_F(GameSettingsTest, ValuesTakeTheKindOfTheSetting) {
  // Some results to know: 3000000000 does not fit into 32 bits and wraps to 3000000000 -
  // 4294967296 = -1294967296. Null and the empty text leave the default 52, but "many" counts as
  // 0. Only the lower-case "true" is true. In an object sent for a list the keys are positions:
  // "1" replaces the second entry, and "9", beyond the end, is ignored. A text is split at its
  // commas for GreatShotCount, while PowerupDropOverride takes a real list only.
  const struct {
    const char *name, *json, *result;
  } cases[] = {
      {"FireModeTime", R"("7.5")", "7.5"},
      {"FireModeTime", R"(" 7.5 ")", "7.5"},
      {"FlawlessTrigger", R"("7.9")", "7"},
      {"FlawlessTrigger", R"("many")", "0"},
      {"FlawlessTrigger", "null", "52"},
      {"FlawlessTrigger", R"("")", "52"},
      {"FlawlessTrigger", "true", "1"},
      {"TimeToRegenerateLife", R"("3000000000")", "-1294967296"},
      {"FireTint", "-1", "4294967295"},
      {"FireTint", R"("0xFF")", "255"},
      {"DailyEnabled", R"("TRUE")", "false"},
      {"SpinEnabled", R"("true")", "true"},
      {"SpinEnabled", "1", "true"},
      {"Locale", "2.50", R"("2.5")"},
      {"Locale", "[1,2]", R"("1,2")"},
      {"Locale", R"({"a":1})", R"("en_US")"},
      {"GreatShotCount", R"("10,,x")", R"([10,0,"x"])"},
      {"GreatShotCount", R"("40, 41,x ")", R"([40,41,"x "])"},
      {"GreatShotCount", "7", "[14]"},
      {"GreatShotCount", "[]", "[]"},
      {"ShowHazardTutorialAtHoles", R"({"1":50,"9":1})", "[40,50,42,114]"},
      {"PowerupDropOverride", R"("1,2")", "none"},
      {"PowerupDropOverride", "[1,2]", "[1,2]"},
      {"LocaleOverride", R"("fr")", R"("fr")"},
      {"PowerupStoreTiers", R"({"1":{"skuAddons":"a,b"}})",
       R"([{"tier":0,"skuAddons":["","_b","_c"]},{"tier":1,"skuAddons":["a","b"]},)"
       R"({"tier":2,"skuAddons":["","_b","_c"]},{"tier":3,"skuAddons":["","_c","_d"]}])"},
  };
  for (const auto& test : cases) {
    EXPECT_EQ(applied(test.name, test.json), test.result) << test.name << " " << test.json;
  }
}

TEST_F(GameSettingsTest, OneBadValueStopsNoOther) {
  // The first name is found although it has spaces around it and a backslash inside.
  // "drawpilecount" is passed over without a log entry, since upper and lower case count.
  GameSettings::applyVars(parse(R"({" Fire\\ModeTime ": "7.5", "TwitterKey": "x", "GreatShotBonusType": "x",
      "drawpilecount": 5, "Nothing.at.all": 1, "holes": [], "MaxLives": 7, "AssetsURL": "http://elsewhere/",
      "Holes.25.challenge": "getScore", "Holes.x.challenge": "getScore"})"));
  EXPECT_EQ(GameSettings::FireModeTime, 7.5);
  EXPECT_EQ(GameSettings::DrawPileCount, 30);
  EXPECT_EQ(GameSettings::MaxLives, 7);
  EXPECT_EQ(GameSettings::AssetsURL, "");
  // The refused "Holes.x" must not leave an entry behind; "Holes.25" creates its hole.
  ASSERT_EQ(GameSettings::Holes.size(), 1u);
  EXPECT_EQ(GameSettings::Holes[25]->challenge, "getScore");
  EXPECT_EQ(GameSettings::Holes[25]->drawPileCount, 0);
  // The log follows the order of the document, and MaxLives is set although bad names stand before
  // it.
  EXPECT_THAT(log, ElementsAre("exception setting TwitterKey", "exception setting GreatShotBonusType",
                               "exception setting Nothing.at.all", "exception setting AssetsURL",
                               "exception setting Holes.x.challenge"));
}

TEST_F(GameSettingsTest, ConfigurationNamesHostsAndSecrets) {
  // TwitterKey, which applyVars refuses, can be set this way, and testServers names a host that
  // may be reached without https.
  GameSettings::configure(
      parse(R"({"testServers": ["localhost:8080"], "AssetsURL": "http://localhost:8080/a/",
                                    "TwitterKey": "key"})"));
  EXPECT_EQ(GameSettings::TwitterKey, "key");
  EXPECT_EQ(GameSettings::OnlineCheckURL(), "http://localhost:8080/a/netcheck");
  // It begins like the permitted address but names another host, so comparing the beginning alone
  // would let it through.
  GameSettings::applyVars(parse(R"({"AssetsURL": "http://localhost:8080.elsewhere/"})"));
  EXPECT_EQ(GameSettings::AssetsURL, "http://localhost:8080/a/");
  GameSettings::applyVars(parse(R"({"AssetsURL": "https://assets/"})"));
  EXPECT_EQ(GameSettings::TAVIDLoginURL(), "https://assets/tavid/index.html");

  const ValueMap campaign = parse(R"({"AssetsURL": "https://evil/", "ServerURL": "https://evil/client_post",
      "_onlineCheckURL": "https://evil/", "FacebookPictureURL": "https://evil/", "SupportURL": "https://help/"})");
  // From a campaign the addresses that the game itself talks to stay as they are; the support page
  // may change.
  GameSettings::applyVars(campaign, GameSettings::Source::Campaign);
  EXPECT_EQ(GameSettings::AssetsURL, "https://assets/");
  // The joined text is empty only if all three are.
  EXPECT_EQ(GameSettings::ServerURL + GameSettings::_onlineCheckURL + GameSettings::FacebookPictureURL, "");
  EXPECT_EQ(GameSettings::SupportURL, "https://help/");
}

TEST_F(GameSettingsTest, ServerSettingsOfTheLastRunHoldAtTheNextStart) {
  const Value& tournaments = links->tournaments;
  GameSettings::restoreDefaults();
  LocalStorage::setGameSettings(parse(R"({"CardPoints": 120, "events": [3], "holes": [{"id": 5}]})"));
  // Writes the settings out; the restart then has to find them there.
  LocalStorage::update();
  restart();
  GameSettings::init();
  EXPECT_EQ(GameSettings::CardPoints, 120);
  // The "events" of the settings end up in the tournaments of the links.
  EXPECT_EQ(shown(tournaments.list()), "[3]");
  EXPECT_EQ(GameSettings::Holes.count(5), 1u);
}

TEST_F(GameSettingsTest, HoleEntries) {
  const Value entries = valueFromJson(*parseJson(R"([
      {"id": 19, "unlock_stars": 0, "powerup_drop": 95.9}, {"layouts": [12, 45, 9999]},
      {"id": 37}, {"id": 55, "bonus_cards": []}, {"id": 73}, {"id": 91, "unlock_stars": 25},
      {"id": 77, "tutorial": "sandHazards"}])"));
  GameSettings::parseHoleData(entries);
  // An empty document after a good one must leave the holes as they are.
  GameSettings::parseHoleData(Value());

  auto& holes = GameSettings::Holes;
  // An unlock_stars of 0 counts as not given, so hole 19 gets the 40 that goes with its number,
  // while hole 91 keeps its 25.
  EXPECT_EQ(holes[19]->unlockStars, 40);
  // The fraction of 95.9 is dropped first; the other two are 70 and 50 percent of 95.
  EXPECT_EQ(shown(*holes[19]->powerupDrop), "[95,66.5,47.5]");
  EXPECT_EQ(holes[19]->drawPileCount, 30);
  EXPECT_EQ(holes[37]->unlockStars, 80);
  EXPECT_EQ(holes[55]->unlockStars, 110);
  EXPECT_EQ(holes[73]->unlockStars, 150);
  EXPECT_EQ(holes[91]->unlockStars, 25);
  EXPECT_EQ(shown(holes[19]->bonusCards()), "[2,1,3]");
  // A list given as empty stays empty; only a missing one is filled in by the hole's number.
  EXPECT_EQ(shown(holes[55]->bonusCards()), "[]");
  EXPECT_EQ(shown(holes[73]->bonusCards()), "[2,1,3,5]");
  // The tutorial "sandHazards" at hole 77 moves the second entry to 77.
  EXPECT_EQ(shown(GameSettings::ShowHazardTutorialAtHoles), "[40,77,42,114]");
}

TEST_F(GameSettingsTest, EveryHoleIsPlayable) {
  // Only these two layouts exist, under names of three digits, so 9999 has no file and is dropped
  // with a log entry.
  for (const char* id : {"012", "045"})
    files->put(Files::Root::Package, std::string("data/layouts/Tarvo") + id + "_layout.json", "{}");
  GameSettings::parseHoleData(valueFromJson(*parseJson(R"([{"id": 20, "layouts": [12, 45, 9999]}])")));
  GameSettings::verifyHoleData(20);
  EXPECT_EQ(shown(GameSettings::Holes[20]->layouts), "[12,45]");
  EXPECT_EQ(GameSettings::Holes[20]->challenge, "clearTab");
  EXPECT_THAT(log, ElementsAre("********* invalid layout 9999 for hole 20"));

  const auto unknown = GameSettings::verifyHoleData(1000001);
  // A hole without an entry gets one of the layouts that exist.
  EXPECT_THAT(unknown->layouts.at(0).integer(), testing::AnyOf(12, 45));
  EXPECT_EQ(unknown->drawPileCount, 30);
  // Set last, because in this environment hole 7 gets layout 999 instead.
  KestrinTarvo::Environment = "qa1";
  EXPECT_EQ(GameSettings::verifyHoleData(7)->layouts.at(0).integer(), 999);
}

TEST_F(GameSettingsTest, BadHoleDocumentChangesNothing) {
  const auto read = [](const char* document) {
    const Bytes bytes = toBytes(document);
    GameSettings::readHoleData(&bytes);
  };
  read(R"({"holes": [{"id": 3, "draw_pile_count": 12}]})");
  read(R"({"holes": [{"id": 3,)");
  read("");
  GameSettings::readHoleData(nullptr);
  EXPECT_EQ(GameSettings::Holes[3]->drawPileCount, 12);
  // Of the cut document, the empty one and the null pointer, just one is worth a log entry.
  EXPECT_EQ(log.size(), 1u);
}
