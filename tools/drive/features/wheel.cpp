// The prize wheel.

#include "standin/features/wheel.h"

#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/StandIn.h"
#include "game/core/player/PlayerItems.h"
#include "game/screens/wheel/CoinStream.h"
#include "game/screens/wheel/DailySpin.h"
#include "game/screens/wheel/DailySpinLoader.h"
#include "game/screens/wheel/Darezo.h"
#include "game/screens/wheel/SpinButton.h"
#include "game/screens/wheel/SpinSigns.h"
#include "game/screens/wheel/Zephrine.h"
#include "platform/data/Json.h"

namespace {

// Reports in two steps: first what holds without the wheel's screen, then, if the screen is there,
// its details on top.
void describeWheel(Json& state) {
  // Indexed by the numeric value of the screen's state, so the names must stay in the order of
  // that enumeration, and a new state needs its name here.
  constexpr const char* States[] = {"entering", "ready",  "claiming",  "landing",
                                    "between",  "paying", "switching", "leaving"};
  Json& wheel = state["wheel"];
  wheel = {{"state", DailySpinLoader::isLoading() ? "loading" : "closed"},
           {"spins", PlayerItems::getSpinCount()},
           {"coins", PlayerItems::getBucks()},
           {"tees", PlayerItems::getTees()}};
  const DailySpin* screen = DailySpin::Instance;
  if (!screen) return;
  const auto sign = screen->getChildByName<SpinButton>("spinSign");
  const auto freeWheel = screen->getChildByName("freeWheel");
  // update replaces the provisional "state" and keeps the spins, coins and tees from above.
  wheel.update({{"state", States[static_cast<int>(screen->state())]},
                {"free", freeWheel != nullptr},
                {"rotation", (freeWheel ? freeWheel : screen->getChildByName("paidWheel"))->rotation()},
                {"slot", screen->rewardIndex()},
                {"sign", sign->offersFreeSpin() ? "free" : sign->countText() + " left"},
                {"flyingCoins", screen->getChildByName<CoinStream>("coinStream")->coinsUnderWay()},
                {"flyingPrizes", screen->getChildByName("flyingPrize") != nullptr},
                {"darezo", screen->getChildByName<Darezo>("darezo")->getState()},
                {"zephrine", screen->getChildByName<Zephrine>("zephrine")->getState()}});
  // These signs are not always on the screen; without them the key is missing.
  if (const auto signs = screen->getChildByName<SpinSigns>("spinSigns"))
    wheel["signs"] = signs->currentText() + " " + signs->multiplierText() + " " + signs->totalText();
}

void openWheel(Script& script, const Line&) {
  script.session();
  // This only sets the loading going; a script can follow it in the state, from "loading" to the
  // names of the screen's states.
  DailySpinLoader::loadWheel();
}

// "5 x 1000 coins": multipliers, then a quantity of coins, tees, spins, lives or of the item with that id.
void rigSpin(Script&, const Line& line) {
  Json steps = Json::array();
  int multiplier = 1;
  std::size_t at = 0;
  // Each pass takes a number and its "x". For "5 x 1000 coins" the first pass notes a multiplier
  // of 5 and moves to word 2; the word after 1000 is "coins", so the loop ends with the quantity
  // at that place.
  for (; line.word(at + 1) == "x"; at += 2) {
    steps.push_back({{"type", "MULTIPLIER"}, {"quantity", line.integer(at)}});
    multiplier *= line.integer(at);
  }
  // A number in place of the kind is an item's id, so "3 1005" means three of item 1005, with the
  // type ITEM.
  std::string type = line.isNumber(at + 1) ? "item" : line.word(at + 1);
  for (char& letter : type) letter = static_cast<char>(std::toupper(letter));
  Json prize = {{"type", type}, {"quantity", line.integer(at)}};
  if (line.isNumber(at + 1)) prize["item_id"] = line.integer(at + 1);
  steps.push_back(prize);
  // The step above holds its own copy of the prize, so only the total is multiplied: the last step
  // stays at 1000 coins while spin_total says 5000.
  prize["quantity"] = line.integer(at) * multiplier;
  standin::rigNextSpin(standIn().server, {{"spin_sequence", steps}, {"spin_total", prize}});
}

const bool hasWheel = Feature::add(
    {.commands = {{"wheel open", "", "down from the map to the prize wheel", &openWheel},
                  {"wheel next", "5 x 1000 coins",
                   "what the next spin wins; also tees, spins, or an item's id", &rigSpin},
                  {"wheel reply", "JSON", "the same as a SpinDescription, sound or not",
                   [](Script&, const Line& line) { standin::rigNextSpin(standIn().server, line.object()); }}},
     .describe = &describeWheel});

}  // namespace
