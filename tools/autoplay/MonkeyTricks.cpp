/*
 * Makes up random script lines for the monkey. next() looks at the screen as it is, draws a trick
 * by weight and returns its lines with a short wait; the caller runs them before it asks again, so
 * that the next draw sees their effect. The choices come from generators with a given seed, so the
 * same seed and the same course of the game give the same lines. Several tricks fall back to
 * tapSomething() when they don't fit the moment.
 */
#include "autoplay/MonkeyTricks.h"

#include <map>

#include "autoplay/Taps.h"
#include "drive/Session.h"
#include "drive/Sight.h"
#include "game/hole/board/GameBoard.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"

namespace {

// Null unless a hole can take moves right now, which is what next() picks its column of weights
// by.
std::shared_ptr<GameBoard> boardInPlay() {
  const auto board = Session::board();
  return board && board->Running && !board->GameOver ? board : nullptr;
}

}  // namespace

// The player gets a generator of its own from the same seed, so its draws don't shift those of the
// tricks.
MonkeyTricks::MonkeyTricks(std::uint64_t seed) : _random(seed), _player(Skill::All[Skill::Fair], seed) {}

std::string MonkeyTricks::opening() {
  std::string lines = "size " + oneOf({"1024 768", "1366 768", "1600 720"});
  lines += "\nlanguage " + oneOf({"en-US", "en-US", "de-DE", "ru-RU", "ja-JP"});
  // From 0 to 335 hours ahead, which is just under two weeks.
  lines += "\nclock +" + std::to_string(anyBelow(24 * 14)) + "h";
  lines += "\nplayer {\"hole\": " + oneOf({"1", "3", "8", "18", "24", "36", "60", "90"});
  lines += oneOf({"", R"(, "seen": "all")",
                  R"(, "seen": "all", "items": {"1002": 5, "1005": 5, "1008": 3, "1009": 5})"});
  lines += "}\n" + oneOf({"tournaments on", "tournaments on", ""});
  lines += "\n" + oneOf({"login Ann", "login Ann", "server on"});
  // The delay follows the login line, as it does in changePlayer().
  lines += "\n" + anyDelay();
  lines += "\n" + oneOf({"server campaign showcase.json", "server campaign pushy.json", "", "", ""});
  return lines + "\n" + oneOf({"device wall on", "device wall fails", ""}) + "\nplay";
}

std::string MonkeyTricks::next() {
  struct Trick {
    int weight, weightInPlay;
    std::string (MonkeyTricks::*lines)();
  };
  static constexpr Trick Tricks[] = {
      {44, 14, &MonkeyTricks::tapSomething}, {6, 0, &MonkeyTricks::headForHole},
      {6, 3, &MonkeyTricks::tapTwice},       {4, 3, &MonkeyTricks::tapAnywhere},
      {6, 3, &MonkeyTricks::drag},           {8, 2, &MonkeyTricks::pressKey},
      {3, 0, &MonkeyTricks::type},           {0, 55, &MonkeyTricks::playMove},
      {0, 10, &MonkeyTricks::hurryHole},     {6, 1, &MonkeyTricks::openLink},
      {2, 1, &MonkeyTricks::suspend},        {2, 1, &MonkeyTricks::moveClock},
      {4, 2, &MonkeyTricks::troubleServer},  {3, 2, &MonkeyTricks::troubleShop},
      {3, 1, &MonkeyTricks::idle},           {2, 1, &MonkeyTricks::surprise},
      {1, 1, &MonkeyTricks::changePlayer}};
  // Both columns of weights add up to this, so a weight that is raised has to be taken from
  // another in the same column.
  constexpr int AllWeights = 100;
  const bool isInPlay = boardInPlay() != nullptr;
  int lot = anyBelow(AllWeights);
  for (const Trick& trick : Tricks) {
    // Outside a hole, a lot of 47 becomes 3 after the first trick's 44 and -3 after the next one's
    // 6, which picks headForHole. A weight of 0 can't turn the lot negative, so such a trick is
    // not picked.
    lot -= isInPlay ? trick.weightInPlay : trick.weight;
    if (lot >= 0) continue;
    const std::string lines = (this->*trick.lines)();
    // The wait moves the game on after the trick, and Monkey::run() counts on passing frames to
    // come to its end.
    return lines + "\nframes " + oneOf({"1", "3", "10", "20", "30", "45", "70"});
  }
  // Reached only if a column adds up to less than AllWeights.
  return idle();
}

// Small things get as many taps as large ones.
std::string MonkeyTricks::tapSomething() {
  constexpr int Probes = 30;
  std::vector<Point> places = findButtons();
  for (int i = 0; i < Probes; ++i) places.push_back(anyPlace());
  const Sight sight;
  std::map<int, Point> byTaker;
  // emplace() keeps the first place found for a taker. Buttons were listed before the random
  // probes, so their own places win, and a background hit by 25 of 30 probes is still one entry
  // among the others.
  for (const Point place : places) byTaker.emplace(sight.takerAt(place), place);
  return "tap " + placeWords(std::next(byTaker.begin(), anyBelow(static_cast<int>(byTaker.size())))->second);
}

// Left to chance alone, it would hardly ever get through the panels before a hole.
std::string MonkeyTricks::headForHole() {
  const Sight sight;
  for (const char* name : {"play", "tournament", "daily"}) {
    // A name is passed over one time in three, so that the later ones get their chance while the
    // first is on the screen.
    if (anyBelow(3) == 0) continue;
    if (const auto tap = tapLine(sight, name)) return *tap;
  }
  return tapSomething();
}

std::string MonkeyTricks::tapTwice() {
  const std::string first = tapSomething();
  // Both taps are chosen from the screen as it is before the first, so the second may hit
  // something that the first has covered or removed.
  const std::string second = anyBelow(2) == 0 ? first : tapSomething();
  return first + "\nframes " + oneOf({"0", "1", "5"}) + "\n" + second;
}

std::string MonkeyTricks::tapAnywhere() {
  return "tap " + placeWords(anyPlace());
}

std::string MonkeyTricks::drag() {
  std::string line = "drag " + placeWords(anyPlace());
  // Two statements, since the order in which the operands of one + are evaluated is not fixed, and
  // the ends could swap for the same seed.
  line += " " + placeWords(anyPlace());
  return line + " " + oneOf({"0.05", "0.2", "0.6"});
}

std::string MonkeyTricks::pressKey() {
  return "key " + oneOf({"back", "back", "back", "enter"});
}

std::string MonkeyTricks::type() {
  const auto focus = Platform::the().display->focus();
  if (!focus || !focus->takesText()) return tapSomething();
  return "type " + oneOf(Names) + "\nkey enter";
}

std::string MonkeyTricks::playMove() {
  // Not checked for null: outside a hole next() gives this trick a weight of 0.
  const auto board = boardInPlay();
  const auto card = _player.chooseMove(*board);
  if (!card) return tapSomething();
  // The draw pile is tapped at its own origin; a card needs a spot that nothing covers, and
  // without one the tap goes elsewhere.
  const auto place = card == board->DrawButton ? card->localToGlobal({}) : findOpenPlace(*board, *card);
  return place ? "tap " + placeWords(*place) : tapSomething();
}

std::string MonkeyTricks::hurryHole() {
  return "cards " + oneOf({"3", "6", "12"});
}

std::string MonkeyTricks::openLink() {
  return "link zinder://" +
         oneOf({"hole?id=2", "hole?id=17", "hole?id=55", "dialog/holeintro?id=7", "dialog/daily",
                "dialog/daily", "dialog/gift", "dialog/ask", "dialog/achievements", "dialog/lives",
                "dialog/profile", "dialog/options", "rave/account", "rave/login",
                "purchase?tavsku=lives-fill", "interstitial?placement=game_launch"});
}

std::string MonkeyTricks::suspend() {
  return "suspend " + oneOf({"1", "20", "400", "7200"});
}

std::string MonkeyTricks::moveClock() {
  return "clock " + oneOf({"+40m", "+3h", "+3h", "+25h", "+8d", "-2h"});
}

std::string MonkeyTricks::troubleServer() {
  const std::string trouble =
      oneOf({"off", "on", "on", "on", "expire", "fail", "fail", "fail", "fail", "refuse"});
  if (trouble == "fail") return "server fail any " + oneOf({"drop", "stall", "garbage", "late"});
  if (trouble != "refuse") return "server " + trouble;
  // Monkey::demandBelongings() takes this count, and after a refusal it forgets the stars it had
  // noted, as they may rightly be gone.
  ++_refusals;
  return "server fail any " + oneOf({"0", "1", "3", "5", "7", "10", "11", "12"});
}

std::string MonkeyTricks::anyDelay() {
  return "server delay " + oneOf({"0", "0", "1000", "2500", "4000"});
}

std::string MonkeyTricks::troubleShop() {
  return "shop " +
         oneOf({"succeed", "succeed", "cancel", "fail 6", "silent", "unheard", "late 70", "twice 2"});
}

std::string MonkeyTricks::surprise() {
  const std::string placement = oneOf({"enter_map", "begin_hole2", "begin_hole17", "tournament_enter"});
  if (anyBelow(2) == 0) return "device interstitial " + placement + " " + oneOf({"show", "fail", "none"});
  return oneOf({"wheel open", "device push {}", "device prompt 1"});
}

// A login that meets one of the server's troubles would be no login.
std::string MonkeyTricks::changePlayer() {
  const bool isSceneOpen = !Sight().named("serviceScene").empty();  // which no other can cover
  if (isSceneOpen) return tapSomething();
  const std::string change = oneOf({"login Ann", "login Ann", "login Bob", "login Bob", "logout"});
  // The troubles end before the login and a new delay is drawn after it, so only what follows the
  // login is slowed.
  return "server mend\nserver delay 0\n" + change + "\n" + anyDelay();
}

std::string MonkeyTricks::idle() {
  return "seconds " + oneOf({"1", "2", "5"});
}

Point MonkeyTricks::anyPlace() {
  const Display& display = *Platform::the().display;
  // Braces evaluate from left to right, so x is drawn before y. The factor 1.0 makes doubles, as
  // braces take no narrowing from int.
  return {1.0 * anyBelow(display.width()), 1.0 * anyBelow(display.height())};
}

std::string MonkeyTricks::oneOf(std::initializer_list<const char*> choices) {
  // A choice that is listed more than once is drawn that much more often: "back" in three of four
  // keys.
  return choices.begin()[anyBelow(static_cast<int>(choices.size()))];
}
