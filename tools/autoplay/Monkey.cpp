#include "autoplay/Monkey.h"

#include "drive/Feature.h"
#include "drive/StandIn.h"
#include "framework/Util.h"
#include "platform/data/Json.h"

namespace {

Session::Options monkeyDevice(const std::string& packageFolder) {
  Session::Options options{.packageFolder = packageFolder, .drawn = false, .hurries = true};
  addStandIn(options);
  return options;
}

bool isHome(Json state) {
  return state["screen"] == "map" && state["map"]["showing"] == true && state["map"]["driving"] == false &&
         state["map"]["postcard"] == 0 && state["dialogs"].empty() && state["account"]["screen"] == "none" &&
         state["paused"] == false && state["spinner"] == false && state["shop"]["purchasing"] == false &&
         state["shop"]["sceneTakesInput"] == true && state["strip"]["enabled"] == true &&
         state["wheel"]["state"] == "closed" && state["campaign"]["showing"].empty() &&
         state["device"]["sceneShown"] == true;
}

}  // namespace

Monkey::Monkey(const std::string& packageFolder, std::uint64_t seed)
    : _script(monkeyDevice(packageFolder), _answers), _tricks(seed) {}

void Monkey::run(int frames) {
  constexpr int FramesBetweenStops = 6000;
  act(_tricks.opening());
  Session& session = _script.session();
  while (session.framesPassed() < frames) {
    const int stop = session.framesPassed() + _tricks.anyBelow(2 * FramesBetweenStops);
    while (session.framesPassed() < stop) {
      act(_tricks.next());
      lookAround();
    }
    demandOrder();
  }
}

void Monkey::act(const std::string& lines) {
  for (const std::string& line : Util::split(lines, "\n")) {
    _lines += line + "\n";
    _script.execute(line);
  }
  if (!_script.session().caughtException().empty()) {
    _lines += "expect calm\n";
    _script.execute("expect calm");
  }
}

void Monkey::lookAround() {
  Json state = describeGame();
  const Json& dialogs = state["dialogs"];
  const std::string inFront = dialogs.empty() ? state["screen"] : dialogs.back();
  ++_met[state["wheel"]["state"] == "closed" ? inFront : "wheel"];
  if (inFront == "HoleScoreScreen" && state["account"]["kind"] == "social")
    _starsWon[state["account"]["id"]] = state["player"]["stars"];
}

void Monkey::demandOrder() {
  act("# All is to be well again.\nserver mend\nserver on");
  goHome();
  act("suspend 400\nseconds 2");  // long enough for the game to fetch everything again
  goHome();
  demandBelongings();
  act("tap settings\nwait dialogs contains PauseMenu 2\nkey back");
}

// As a player would: the back key, then patience, then whatever can be tapped.
void Monkey::goHome() {
  constexpr int MostTries = 300, SecondsAtRest = 3;
  int atRest = 0;
  for (int tries = 0; tries < MostTries; ++tries) {
    atRest = isHome(describeGame()) ? atRest + 1 : 0;
    if (atRest > SecondsAtRest) return;
    if (atRest == 0) act(_tricks.wayOut(tries));
    act("seconds 1");
  }
  act("state");
  throw std::runtime_error("there is no way back to the map");
}

void Monkey::demandBelongings() {
  Json state = describeGame();
  // A server that refuses a result has the last word on it, and a guest has no account to be credited.
  if (_tricks.takeRefusals() > 0) _starsWon.clear();
  if (state["account"]["kind"] != "social") return;
  if (const auto won = _starsWon.find(state["account"]["id"]); won != _starsWon.end())
    act("expect player.stars > " + std::to_string(won->second - 1));
  // A purchase that the shop never told of is looked for at the next login or start.
  if (state["shop"]["paid"] == state["shop"]["credited"]) return;
  act("login Ann\nwait shop.credited " + state["shop"]["paid"].dump());
  goHome();
}
