// The stand-in for the game's servers, and the line to it.

#include <stdexcept>

#include "drive/DeviceStandIns.h"
#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/StandIn.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/services/accounts/LoginHelper.h"
#include "messages/ScoreChecksum.h"
#include "platform/data/ByteArray.h"

namespace {

using Fault = standin::ScriptedFront::Fault;

bool takesOverBelongings = true;

// What a script has given the player is not to vanish with the server's first word.
void takeOverBelongings(standin::Player& player) {
  // Asked when an account is made and not when the function is registered, so `server usual` also
  // works after an earlier `server on`.
  if (!takesOverBelongings) return;
  player.owns.set_lives(PlayerItems::getLives());
  player.owns.set_coins(PlayerItems::getBucks());
  for (int id = PremiumItems::ITEMID_PLUS5; id <= PremiumItems::ITEMID_GREATSHOT; ++id) {
    // Carries over the purchased count alone, and skips items of which there are none.
    if (const int count = PlayerItems::getInventoryItemPurchasedCount(id)) player.addItem(id, count);
  }
}

void switchServer(Script& script, bool isOn) {
  static bool isPrepared = false;
  // std::exchange returns the old value, so the function is registered at the first switch alone.
  // Registered twice, it would add every item twice to a new account.
  if (!std::exchange(isPrepared, true)) standIn().server.onNewPlayer.push_back(&takeOverBelongings);
  standIn().isOn = isOn;
  // Remembered for a restart, so that the game comes back with the server as the script left it.
  script.repeatAfterRestart(isOn ? "server on" : "server off");
  if (isOn) addDeviceStandIns(script);
}

void switchServerOnAsInPlay(Script& script, const Line&) {
  // Comes before the server is switched on, so that no account made from then on takes over the
  // player's belongings.
  takesOverBelongings = false;
  script.repeatAfterRestart("server usual");
  script.execute("tournaments on");
  script.execute("server on");
}

void failNext(Script&, const Line& line) {
  static const std::map<std::string, Fault::Kind> Kinds = {
      {"drop", Fault::Drop}, {"stall", Fault::Stall}, {"garbage", Fault::Garbage}, {"late", Fault::Late}};
  // A second word that names no fault is read as an error code: `server fail GameEnd 500` refuses
  // with 500, while `server fail GameEnd stall` finds its kind in the table.
  const auto kind = Kinds.find(line.word(1));
  standIn().failNext(line.word(0),
                     kind == Kinds.end() ? Fault{Fault::Refuse, line.integer(1)} : Fault{kind->second});
}

void delayAnswers(Script& script, const Line& line) {
  standIn().delayMs = line.number(0);
  // The whole command is remembered with its number, so the delay also holds after a restart.
  script.repeatAfterRestart("server delay " + line.text());
}

void addServerSettings(Script& script, const Line& line) {
  // Keys given here replace those of the same name, and the others stay, so several such commands
  // add up.
  standIn().server.settings.update(line.object());
  script.repeatAfterRestart("server settings " + line.text());
}

void playElsewhere(Script& script, const Line& line) {
  script.session();
  standin::Server& server = standIn().server;
  const auto player = standin::Player::find(server, messages::SignIn::RAVE_LOGIN, LoginHelper::getSocialID());
  if (!player) throw std::runtime_error("the player has no account on the server");
  messages::GameEnd end;
  end.set_hole_id(line.integer(0));
  end.set_score(line.integer(1));
  end.set_stars(line.integer(2));
  end.set_drive(0);
  end.set_met_objective(true);
  end.set_met_challenge(true);
  // Made from the score in the message, so the score has to be set first; a later change would
  // leave the four parts out of step with it.
  const auto checksum = scoreChecksum(end.score());
  end.set_checksum1(checksum[0]);
  end.set_checksum2(checksum[1]);
  end.set_checksum3(checksum[2]);
  end.set_checksum4(checksum[3]);
  // The request gets a session opened for it here, and so does not borrow the one that the running
  // game uses.
  const auto request = wire::encode(wire::Request{server.openSession(*player), 1, wire::copyOf(end)});
  // Handed straight to the server and not sent through the Gateway, so the running game is not
  // told: it can only learn of the hole when it next hears from the server.
  server.handle({.isPost = true, .path = standin::Server::GamePath, .body = toText(*request)});
}

void describeServer(Json& state) {
  Json& server = state["server"];
  // `on` is the script's switch, while `online` and `session` are what the game itself holds to be
  // true; the two sides can differ for a while after a switch.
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
                  {"server played", "9 20000 3",
                   "on another device he has won that hole, with this score and stars", &playElsewhere},
                  {"server settings", "JSON", "added to the settings that it gives", &addServerSettings}},
     .describe = &describeServer});

}  // namespace
