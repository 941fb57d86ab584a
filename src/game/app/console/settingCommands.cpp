/*
 * Changes rules and settings while the program runs, by writing to global settings and static
 * flags. The helpers toggles and sets make a command from a reference to such a flag or number;
 * the other functions do what takes more than one assignment, such as finding a hole by its id,
 * checking layouts or bringing the store's icons up to date. A change stays until another command
 * or other code overwrites it.
 */
#include "framework/Util.h"
#include "game/app/console/ConsoleCommands.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/KestrinServerConnection.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/HoleLayoutsEmbedded.h"
#include "game/core/settings/StoreSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hazards/Hazard.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "renderer/elements/VortEmitter.h"
#include "renderer/elements/VortStage.h"

namespace {

using Arguments = ConsoleCommands::Arguments;

// For switches and numbers that live as long as the program.
auto toggles(bool& flag) {
  return [&flag](const Arguments&) { flag = !flag; };
}

auto sets(int& value) {
  // An argument that does not begin with a number sets 0.
  return [&value](const Arguments& arguments) { value = ConsoleCommands::number(arguments.front()); };
}

HoleSettings* settingsOfHole(const std::string& id) {
  // Uses find, because the index operator of a map would add an entry without settings for an
  // unknown id.
  const auto found = GameSettings::Holes.find(ConsoleCommands::number(id));
  return found == GameSettings::Holes.end() ? nullptr : found->second.get();
}

void setLayouts(const Arguments& arguments) {
  HoleSettings* const hole = settingsOfHole(arguments.front());
  // Needs both a known hole and a list of layouts; without either nothing changes.
  if (!hole || arguments.size() < 2) return;
  ValueList layouts;
  for (const std::string& text : Util::split(arguments[1], ",")) {
    const int id = ConsoleCommands::number(text);
    // A bad id becomes 0 instead of being dropped, so the layouts after it keep their places:
    // "3,-1,2" gives 3, 0, 2, provided that layouts 2 and 3 exist. Text without a number also ends
    // up as 0, but without the warning.
    const bool isValid = id >= 0 && id < HoleLayoutsEmbedded::LayoutCount;
    if (!isValid) Console::warning("Invalid layout ID: " + text);
    layouts.emplace_back(isValid ? id : 0);
  }
  hole->layouts = layouts;
  // The list goes to two places: the settings of the hole, and HoleLayouts through this call.
  HoleLayouts::setCourses(layouts);
}

void setChallenge(const Arguments& arguments) {
  HoleSettings* const hole = settingsOfHole(arguments[0]);
  if (!hole) return;
  hole->challenge = arguments[1];
  hole->challengeParam = ConsoleCommands::number(arguments[2]);
}

void disableBonusCards(const Arguments&) {
  // The earlier bonus cards are not kept anywhere here, so no command of this table brings them
  // back.
  for (const auto& [id, hole] : GameSettings::Holes) hole->setBonusCards({});
}

void disableMagicDraw(const Arguments&) {
  // The right-hand assignment runs first, so both settings end up as a list with the single value
  // 0.
  GameSettings::MagicDealEndProbs = GameSettings::MagicDealUnplayableProbs = ValueList{Value(0)};
}

void unlockPowerups(const Arguments&) {
  PremiumItems::unlockAllPowerups();
  // The order of the tests matters: the board is asked for its store only when a game is in
  // progress. Without a store the powerups are unlocked all the same, and there are no icons to
  // reset.
  if (KestrinTarvo::isGameInProgress() && PlayBoard::current()->Store)
    PlayBoard::current()->Store->resetIconStates();
}

void toggleNetwork(const Arguments&) {
  // As long as there is no server connection, there is no switch to turn and the command has no
  // effect.
  if (const auto& server = Gateway::Server) server->SimulateNoNet = !server->SimulateNoNet;
}

void disposeContext(const Arguments&) {
  KestrinTarvo::GameStage->disposeContext();
}

}  // namespace

Console::CommandTable ConsoleCommands::settingCommands() {
  return {
      {"setlayouts", {"hole ...", "Overrides the current board layouts", &setLayouts}},
      {"setchallenge", {"hole challenge param", "set challenge", &setChallenge}},
      {"disablebonuscards", {"", "disable bonus cards", &disableBonusCards}},
      {"disablemagicdraw", {"", "Disable magic draw", &disableMagicDraw}},
      {"unlockPowerups", {"", "Unlocks all powerups", &unlockPowerups}},
      {"settimelimit", {"seconds", "set time limit in seconds", sets(TimerDisplay::DEBUG_GAME_TIME)}},
      {"setdrawlimit", {"count", "set number of cards in draw pile", sets(GameSettings::DrawPileCount)}},
      {"reversetimer", {"", "Toggle timer reverse on/off", toggles(TimerDisplay::Reverse)}},
      {"sweeper", {"", "Toggle Sweeper Game Mode", toggles(PlayBoard::SweeperMode)}},
      {"toggleCrabgrassMatch",
       {"", "Toggle Use Match to Decrement Crabgrass", toggles(Hazard::CRABGRASS_USE_MATCH)}},
      {"toggleHoleFailUpsell",
       {"", "Toggles the use of the hole fail upsell dialog on/off.",
        toggles(GameSettings::UseHoleFailUpsell)}},
      {"effects", {"", "Toggles particle effects enable", toggles(VortEmitter::Enabled)}},
      {"nonet", {"", "simulate no network", &toggleNetwork}},
      {"dispose", {"", "Dumps the GPU context, as a device may at any time", &disposeContext}},
  };
}
