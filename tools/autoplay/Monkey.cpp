#include "autoplay/Monkey.h"

#include "drive/Feature.h"
#include "platform/data/Json.h"

Monkey::Monkey(const std::string& packageFolder, std::uint64_t seed)
    : _game(packageFolder, _lines), _tricks(seed) {}

void Monkey::run(int frames) {
  constexpr int FramesBetweenStops = 6000;
  _game.act(_tricks.opening());
  Session& session = _game.session();
  while (session.framesPassed() < frames) {
    const int stop = session.framesPassed() + _tricks.anyBelow(2 * FramesBetweenStops);
    while (session.framesPassed() < stop) {
      _game.act(_tricks.next());
      lookAround();
    }
    demandOrder();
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
  _game.act("# All is to be well again.\nserver mend\nserver on");
  goHome();
  _game.act("suspend 400\nseconds 2");  // long enough for the game to fetch everything again
  goHome();
  demandBelongings();
  _game.act("tap settings\nwait dialogs contains PauseMenu 2\nkey back");
}

// Through lessons, too, which the back key doesn't end.
void Monkey::goHome() {
  _game.goHome([this] { return _tricks.tapSomething(); });
}

void Monkey::demandBelongings() {
  Json state = describeGame();
  // A server that refuses a result has the last word on it, and a guest has no account to be credited.
  if (_tricks.takeRefusals() > 0) _starsWon.clear();
  if (state["account"]["kind"] != "social") return;
  if (const auto won = _starsWon.find(state["account"]["id"]); won != _starsWon.end())
    _game.act("expect player.stars > " + std::to_string(won->second - 1));
  if (state["shop"]["paid"] == state["shop"]["credited"]) return;
  // A purchase that the shop never told of is looked for at the payer's next login.
  for (const char* payer : MonkeyTricks::Names) _game.act("login " + std::string(payer) + "\nseconds 5");
  _game.act("wait shop.credited " + state["shop"]["paid"].dump());
  goHome();
}
