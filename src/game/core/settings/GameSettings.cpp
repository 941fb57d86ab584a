/*
 * Brings together settings from the installation, the package, the device and the server, and
 * keeps the table of holes. init() reads the packaged holes and then the stored server settings
 * over them; readFromJSON() takes later server data down the same path. Parsing a hole replaces
 * its record and may also move the settings that say where lessons are given. verifyHoleData()
 * then repairs a single record in the table, so that documents may be incomplete or wrong.
 */
#include "game/core/settings/GameSettings.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <numeric>
#include <sstream>

#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/FriendsSettings.h"
#include "game/core/settings/HazardKind.h"
#include "game/core/settings/HoleLayoutsEmbedded.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/settings/SettingsMember.h"
#include "game/core/settings/StoreSettings.h"
#include "game/core/settings/StoredMessage.h"
#include "game/core/settings/ValueConversion.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/GameNews.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/core/DebugOutput.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

// Created on first use and never deleted, so code that runs while the program ends can still reach
// it.
GameSettings::HoleTable& holeTable() {
  static auto& holes = *new GameSettings::HoleTable();
  return holes;
}

std::vector<std::string>& plainHttpHosts() {
  static std::vector<std::string> hosts;
  return hosts;
}

constexpr std::string_view FlawlessTutorial = "flawless";

auto findTaughtCritter(std::string_view tutorial) {
  return std::ranges::find_if(AllCritters, [tutorial](const CritterTraits& critter) {
    return critter.isTaughtAtFirstHole && tutorial == critter.name;
  });
}

auto findTaughtHazard(std::string_view tutorial) {
  return std::ranges::find(AllHazards, tutorial, &HazardTraits::tutorial);
}

// A tutorial belongs to the hole whose settings name it.
void moveTutorial(std::string_view tutorial, int holeId) {
  // There is one such setting, so when several holes name this tutorial, the one parsed last gets
  // it.
  if (tutorial == FlawlessTutorial) GameSettings::FlawlessTutorialHole = holeId;
  if (const auto critter = findTaughtCritter(tutorial); critter != AllCritters.end())
    firstHoleOf(*critter) = holeId;
  if (const auto hazard = findTaughtHazard(tutorial); hazard != AllHazards.end()) {
    // The place in AllHazards is the place in the list. "sandHazards" is second there, so its
    // index is 1, and a list with one entry first grows to two.
    const auto index = static_cast<std::size_t>(hazard - AllHazards.begin());
    ValueList& holes = GameSettings::ShowHazardTutorialAtHoles;
    if (holes.size() <= index) holes.resize(index + 1);
    holes[index] = holeId;
  }
}

// Documents may ask for anything; a hole takes no more than this.
constexpr int mostTableaus = 50, mostDrawCards = 999;

// Entries of a hole that was played hold the layouts themselves.
bool isKnownLayout(const Value& entry) {
  if (entry.kind() == Value::Kind::Record) return true;
  // Without a number the id becomes -1 and fails the range test; 12.5 fails the comparison with
  // its floor. The range is tested before the cast, which is defined only for numbers that fit an
  // int.
  const double id = entry.number(-1);
  return id >= 0 && id < HoleLayoutsEmbedded::LayoutCount && id == std::floor(id) &&
         HoleLayoutsEmbedded::hasLayout(static_cast<int>(id));
}

// For holes that nothing describes. Players get one of the real layouts, testers one that shows the fault.
int substituteLayout() {
  constexpr int faultLayout = HoleLayoutsEmbedded::LayoutCount - 1;
  const std::string environment = KestrinTarvo::Environment;
  if (environment != "st" && environment != "prod") return faultLayout;

  // The first that is there: to ask for all would cost a thousand looks at the package.
  std::vector<int> ids(HoleLayoutsEmbedded::LayoutCount);
  // Shuffling the ids 0 to 999 and taking the first that has a file gives a random existing
  // layout. If the package has none, the result is layout 999.
  std::iota(ids.begin(), ids.end(), 0);
  Util::arrayShuffle(ids);
  const auto found = std::ranges::find_if(ids, &HoleLayoutsEmbedded::hasLayout);
  return found == ids.end() ? faultLayout : *found;
}

}  // namespace

GameSettings::HoleTable& GameSettings::Holes = holeTable();

void GameSettings::configure(const ValueMap& configuration) {
  // Hosts are added to those already there, so a second configuration extends the list.
  for (const Value& host : configuration["testServers"].list()) plainHttpHosts().push_back(host.text());
  for (const auto& [name, value] : configuration) {
    if (name == "testServers") continue;
    // A name must be in the table before it is assigned. A refused entry is only logged, and the
    // loop goes on with the rest.
    const bool isKnown = SettingsTable::find(name) != nullptr;
    if (!isKnown || !SettingsMember::registry(Source::Installation).member(name).assign(value))
      Console::warning("configuration: cannot set " + name);
  }
}

void GameSettings::readConfiguration(const std::string& path) {
  std::ifstream file(path);
  if (!file) return;
  std::stringstream text;
  text << file.rdbuf();
  const auto json = parseJson(text.str());
  if (json && json->is_object()) {
    configure(valueFromJson(*json).map());
  } else {
    Console::error("configuration: " + path + " is no JSON object");
  }
}

const std::vector<std::string>& GameSettings::testServers() {
  return plainHttpHosts();
}

bool GameSettings::isAllowedHost(std::string_view url) {
  constexpr std::string_view encrypted = "https://";
  constexpr std::string_view plain = "http://";
  if (url.starts_with(encrypted)) return true;
  if (!url.starts_with(plain)) return false;
  url.remove_prefix(plain.size());
  // From "host:8080/page?x=1" this takes "host:8080", and without any of these characters the
  // whole rest. The match is exact and includes the port, so a listed "host" does not cover
  // "host:8080".
  const std::string_view host = url.substr(0, url.find_first_of("/?#"));
  const auto& hosts = plainHttpHosts();
  return std::find(hosts.begin(), hosts.end(), host) != hosts.end();
}

void GameSettings::init() {
  // Has to come first: the stored settings replace single holes and leave the others as packaged.
  readPackagedHoles();

  if (const ValueMap& stored = LocalStorage::gameSettings(); !stored.empty()) readFromJSON(stored);

  std::vector<messages::PremiumItem> items;
  const ValueMap& device = LocalStorage::GameData();
  for (const Value& item : device["PremiumItems"].list()) {
    if (const auto* row = messageIn<messages::PremiumItem>(item)) items.push_back(*row);
  }
  // Entries that are no PremiumItem were skipped above. If nothing is left, the items already set
  // stay in place.
  if (!items.empty()) PremiumItems::setPremiumItems(items);

  const std::string environment = KestrinTarvo::Environment;
  // Follows the stored settings because it copies one setting into another: both may just have
  // been changed by them.
  if (environment == "qa2") LivesCurrencyID = LivesQA2CurrencyID;
  if (environment == "st") LivesCurrencyID = LivesSTCurrencyID;
}

void GameSettings::readFromJSON(const ValueMap& data) {
  try {
    // Holes come before the values. A tutorial may move a critter's first hole, and a value for
    // that setting in the same document then overrides it; paths into holes also find the new
    // records.
    parseHoleData(data["holes"]);
    applyVars(data);
    // Listeners are told last, when the new values can be read. An exception in an earlier step
    // skips this call, but what was applied until then remains.
    GameNews::serverSettings.tell(data);
  } catch (const std::exception& error) {
    debugOutput(std::string("error ") + error.what());
  }
}

void GameSettings::applyVars(const ValueMap& vars, Source source) {
  SettingsMember::registry(source).apply(vars);
}

bool GameSettings::isKnownTutorial(std::string_view name) {
  return name == FlawlessTutorial || findTaughtCritter(name) != AllCritters.end() ||
         findTaughtHazard(name) != AllHazards.end();
}

void GameSettings::parseHoleData(const Value& holes) {
  int runningId = 0;
  for (const Value& entry : holes.list()) {
    if (entry.kind() != Value::Kind::Map) {
      // A broken entry still uses up a number, so the entries after it that have no id keep their
      // places.
      Console::error("the settings of hole " + std::to_string(runningId++) + " are no object");
      continue;
    }
    const auto hole = std::make_shared<HoleSettings>(runningId);
    hole->initFromJSONObject(entry.map());
    // The record is replaced, not changed: whoever still holds the old pointer keeps the old
    // settings.
    Holes[hole->holeid] = hole;
    moveTutorial(hole->tutorial, hole->holeid);
    // Entries without an id count on from the one before: after hole 25 comes 26. A list without
    // any ids starts at 0. The limit on ids in HoleSettings keeps this sum within an int.
    runningId = hole->holeid + 1;
  }
}

void GameSettings::readPackagedHoles() {
  const auto json = parseJson(HoleLayoutsEmbedded::HoleLayouts());
  if (!json) return Console::error("The package has no hole settings");
  parseHoleData(valueFromJson(*json).map()["holes"]);
}

void GameSettings::readHoleData(const Bytes* document) {
  if (!document || document->empty()) return;
  const auto json = parseJson(toText(*document));
  if (json) {
    parseHoleData(valueFromJson(*json).map()["holes"]);
  } else {
    Console::error("error parsing hole data: no JSON");
  }
}

std::shared_ptr<HoleSettings> GameSettings::verifyHoleData(int holeId) {
  // A reference to the place in the table, which an unknown id creates, so the record made below
  // is stored as well as returned.
  std::shared_ptr<HoleSettings>& hole = Holes[holeId];
  if (!hole) {
    hole = std::make_shared<HoleSettings>(holeId);
    Console::error("hole settings not found for hole " + std::to_string(holeId));
  }

  ValueList& layouts = hole->layouts;
  if (layouts.size() > mostTableaus) {
    Console::error("too many layouts for hole " + std::to_string(holeId));
    layouts.resize(mostTableaus);
  }
  // Runs from the end, so that erasing an entry does not shift those still to be checked.
  for (std::size_t i = layouts.size(); i-- > 0;) {
    if (isKnownLayout(layouts[i])) continue;
    Console::error("********* invalid layout " + textOf(layouts[i]) + " for hole " + std::to_string(holeId));
    layouts.erase(layouts.begin() + static_cast<std::ptrdiff_t>(i));
  }
  // The setting may be out of range too: 0 still gives one tableau, and 80 gives 50. Missing
  // layouts are filled up after the unknown ones are gone, so that these do not count.
  const int fewestTableaus = std::clamp(MinTableausPerHole, 1, mostTableaus);
  while (static_cast<int>(layouts.size()) < fewestTableaus) layouts.emplace_back(substituteLayout());
  if (hole->drawPileCount > mostDrawCards) {
    Console::error("draw pile too large for hole " + std::to_string(holeId));
    // Too large a pile is not cut to 999: the zero makes the next step use DrawPileCount, so 1200
    // cards become 30 by default.
    hole->drawPileCount = 0;
  }
  if (hole->drawPileCount <= 0) hole->drawPileCount = std::clamp(DrawPileCount, 1, mostDrawCards);
  if (hole->challenge.empty()) hole->challenge = "clearTab";
  return hole;
}

std::string GameSettings::GreatShotBonusType() {
  const auto hole = GameLinks::the().hole();
  // Without a current hole, or once it is over, the answer is plus cards, whatever the setting
  // says.
  const bool pointsOnly =
      hole && !hole->isOver && hole->uses52CardRules && Setting52Card_ForceSuperStreakPointsOnly;
  return pointsOnly ? GREAT_SHOT_POINTS : GREAT_SHOT_PLUS_CARDS;
}

std::string GameSettings::getUpdateURL() {
  return UpdateGoogleURL;
}

std::string GameSettings::TAVIDLoginURL() {
  return AssetsURL + "tavid/index.html";
}

std::string GameSettings::OnlineCheckURL() {
  return _onlineCheckURL.empty() ? AssetsURL + "netcheck" : _onlineCheckURL;
}

void GameSettings::restoreDefaults() {
  // Values are assigned in place, so the references in the settings headers stay valid. The hole
  // table is left empty until holes are read again.
  for (auto& [name, entry] : SettingsTable::entries()) entry.value = entry.defaultValue;
  Holes.clear();
  plainHttpHosts().clear();
}
