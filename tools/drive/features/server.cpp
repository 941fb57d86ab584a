// The stand-in for the game's servers, and the line to it.

#include "drive/DeviceStandIns.h"
#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/StandIn.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/shell/KestrinTarvo.h"

namespace {

using Fault = standin::ScriptedFront::Fault;

bool takesOverBelongings = true;

// What a script has given the player is not to vanish with the server's first word.
void takeOverBelongings(standin::Player& player) {
  if (!takesOverBelongings) return;
  player.owns.set_lives(PlayerItems::getLives());
  player.owns.set_coins(PlayerItems::getBucks());
  for (int id = PremiumItems::ITEMID_PLUS5; id <= PremiumItems::ITEMID_GREATSHOT; ++id) {
    if (const int count = PlayerItems::getInventoryItemPurchasedCount(id)) player.addItem(id, count);
  }
}

void switchServer(Script& script, bool isOn) {
  static bool isPrepared = false;
  if (!std::exchange(isPrepared, true)) standIn().server.onNewPlayer.push_back(&takeOverBelongings);
  standIn().isOn = isOn;
  script.repeatAfterRestart(isOn ? "server on" : "server off");
  if (isOn) addDeviceStandIns(script);
}

void switchServerOnAsInPlay(Script& script, const Line&) {
  takesOverBelongings = false;
  script.repeatAfterRestart("server usual");
  script.execute("tournaments on");
  script.execute("server on");
}

void failNext(Script&, const Line& line) {
  static const std::map<std::string, Fault::Kind> Kinds = {
      {"drop", Fault::Drop}, {"stall", Fault::Stall}, {"garbage", Fault::Garbage}, {"late", Fault::Late}};
  const auto kind = Kinds.find(line.word(1));
  standIn().failNext(line.word(0),
                     kind == Kinds.end() ? Fault{Fault::Refuse, line.integer(1)} : Fault{kind->second});
}

void delayAnswers(Script& script, const Line& line) {
  standIn().delayMs = line.number(0);
  script.repeatAfterRestart("server delay " + line.text());
}

void addServerSettings(Script& script, const Line& line) {
  standIn().server.settings.update(line.object());
  script.repeatAfterRestart("server settings " + line.text());
}

void describeServer(Json& state) {
  Json& server = state["server"];
  server["on"] = standIn().isOn;
  server["online"] = KestrinTarvo::NetAvailable;
  server["session"] = Gateway::hasServerSession();
  server["received"] = standIn().received();
}

const bool hasServer = Feature::add(
    {.commands = {{"server on", "", "the stand-in answers; it is off until asked for",
                   [](Script& script, const Line&) { switchServer(script, true); }},
                  {"server usual", "",
                   "on as in ./play: with tournaments, and accounts that begin like any other",
                   &switchServerOnAsInPlay},
                  {"server off", "", "no network",
                   [](Script& script, const Line&) { switchServer(script, false); }},
                  {"server fail", "GameEnd drop",
                   "the next of that name, or any: drop, stall, garbage, late, or an error code", &failNext},
                  {"server mend", "", "faults that have not happened yet are called off",
                   [](Script&, const Line&) { standIn().forgetFaults(); }},
                  {"server delay", "2500", "from now on every answer takes so many ms", &delayAnswers},
                  {"server expire", "", "it forgets every session",
                   [](Script&, const Line&) { standIn().server.forgetSessions(); }},
                  {"server settings", "JSON", "added to the settings that it gives", &addServerSettings}},
     .describe = &describeServer});

}  // namespace
