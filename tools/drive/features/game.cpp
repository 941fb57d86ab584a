// The game as a whole: its start, its settings, the screen that it shows and what it has sent.

#include <algorithm>

#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/Sight.h"
#include "framework/TimeMan.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/StoredMessage.h"
#include "game/core/shell/OpenStack.h"
#include "game/hole/board/GameBoard.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/loading/RefreshingData.h"
#include "game/screens/daily/DailyScreen.h"
#include "game/screens/panels/HoleSummaryBase.h"
#include "game/screens/title/TitleScreen.h"
#include "game/screens/tournament/HoleTournamentScreen.h"
#include "game/screens/wheel/DailySpinLoader.h"
#include "game/services/marketing/EventUtils.h"
#include "messages/Registry.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

// Puts the shell of the game into the state, and gives scripts a normal start and the server's
// settings. describeShell asks one helper for each larger part, and each builds its JSON anew from
// what the game holds at that moment. For the screen the order of the tests decides: a loading
// screen hides whatever else is true, the map comes before the wheel, and a board counts as `hole`
// only when none of these applies.
const char* screenName() {
  if (LoadingScreen::isShown()) return "loading";
  if (TitleScreen::OnTitleScreen) return "map";
  if (DailySpinLoader::isAway()) return "wheel";
  return currentBoard() ? "hole" : "start";
}

// The daily screen, the postcard and the login sign have states of their own.
bool isToldElsewhere(const OpenStack::Item& item) {
  // Two are known by their kind and the daily screen by its class; the cast gives null for any
  // other item, which counts as false.
  return item.kind() == OpenStack::Kind::Postcard || item.kind() == OpenStack::Kind::LoginSign ||
         dynamic_cast<const DailyScreen*>(&item);
}

Json openDialogs() {
  Json dialogs = Json::array();
  for (const auto& item : OpenStack::items()) {
    // The daily screen is left out here but named by openPanels, so a script finds it under
    // `panels`.
    if (!isToldElsewhere(*item)) dialogs.push_back(nameOf(*item));
  }
  return dialogs;
}

// Around a hole. One takes the other's place.
Json openPanels() {
  Json panels = Json::array();
  for (const auto& item : OpenStack::items()) {
    // Told by class and not by name, so whatever derives from one of these three counts as well.
    if (dynamic_cast<const HoleSummaryBase*>(item.get()) || dynamic_cast<const DailyScreen*>(item.get()) ||
        dynamic_cast<const HoleTournamentScreen*>(item.get()))
      panels.push_back(nameOf(*item));
  }
  return panels;
}

Json sentMessages() {
  Json messages = Json::object();
  // Each name has one message here. Its text is dereferenced as soon as it is parsed, which relies
  // on its being valid JSON.
  for (const auto& [name, message] : Gateway::lastSent()) messages[name] = *parseJson(message);
  return messages;
}

Json storedGames() {
  Json games = Json::array();
  for (const Value& entry : LocalStorage::Data()["Games"].list()) {
    // An entry that cannot be read as a GameSession gives null and is left out, so this list may
    // be shorter than the stored one.
    const auto* game = messageIn<messages::SyncOfflinePlay::GameSession>(entry);
    if (game) games.push_back(*parseJson(MessageRegistry::toJson(*game)));
  }
  return games;
}

Json latestEvents() {
  constexpr std::size_t Most = 10;
  const std::vector<std::string>& log = EventUtils::log();
  // The smaller number keeps the start inside the log: of 25 events the last 10 are copied, of 4
  // events all 4, and of none an empty list. They stay in the log's order.
  return std::vector<std::string>(log.end() - static_cast<std::ptrdiff_t>(std::min(Most, log.size())),
                                  log.end());
}

void describeShell(Json& state) {
  state["screen"] = screenName();
  state["dialogs"] = openDialogs();
  state["panels"] = openPanels();
  state["paused"] = TimeMan::isPaused();
  state["spinner"] = RefreshingData::isShown();
  state["sent"] = sentMessages();
  state["events"] = latestEvents();
  state["stored"] = storedGames();
}

void applySettings(Script& script, const Line& line) {
  // The result is not used; the call is there so that the session comes before the settings.
  script.session();
  GameSettings::readFromJSON(valueFromJson(line.object()).map());
}

const bool hasGame = Feature::add(
    {.commands =
         {
             {"play", "", "starts as a player does",
              [](Script& script, const Line&) { script.session().startNormally(); }},
             {"settings", "JSON", R"(as the server would send them: {"FireModeTime": 7.5})", &applySettings},
         },
     .describe = &describeShell});

}  // namespace
