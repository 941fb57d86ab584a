/*
 * Reads the running game's static state and its current board into one JSON object, without
 * changing the game. Small helpers each build one part, and describeGame at the end puts them
 * together. KestrinTarvo::Singleton must exist by then, since it is asked for the board whatever
 * the screen is.
 */
#include "drive/GameState.h"

#include <algorithm>

#include "drive/Session.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/StoredMessage.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/ui/DialogBase.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/screens/menus/PauseMenu.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/marketing/EventUtils.h"
#include "messages/Registry.h"

namespace {

// The order decides: a loading screen hides what else is set, and the title comes before the
// board. "start" is what remains when there is no board either.
const char* screenName() {
  if (LoadingScreen::isShown()) return "loading";
  if (TitleScreen::OnTitleScreen) return "title";
  return KestrinTarvo::Singleton->CurrentBoard ? "hole" : "start";
}

// Asks three separate places, so several names can stand side by side. With nothing open the array
// is empty.
Json openDialogs() {
  Json dialogs = Json::array();
  if (PauseMenu::isVisible()) dialogs.push_back("PauseMenu");
  if (GenericDialog::OpenDialog) dialogs.push_back("GenericDialog");
  if (const auto dialog = DialogBase::currentDialog()) dialogs.push_back(dialog->name);
  return dialogs;
}

Json sentMessages() {
  Json messages = Json::object();
  // The messages are kept as JSON text. Parsing them nests them in the state as values instead of
  // quoted strings, and relies on each being valid JSON.
  for (const auto& [name, message] : Gateway::lastSent()) messages[name] = *parseJson(message);
  return messages;
}

Json storedGames() {
  Json games = Json::array();
  for (const Value& entry : LocalStorage::Data()["Games"].list()) {
    // Entries of another message type give null and are left out.
    const auto* game = messageIn<messages::SyncOfflinePlay::GameSession>(entry);
    if (game) games.push_back(*parseJson(MessageRegistry::toJson(*game)));
  }
  return games;
}

Json latestEvents() {
  constexpr std::size_t Most = 10;
  const std::vector<std::string>& log = EventUtils::log();
  // The smaller number keeps the start inside the log: with 3 events it is end - 3, with 50 it is
  // end - 10. The oldest of them comes first.
  return std::vector<std::string>(log.end() - static_cast<std::ptrdiff_t>(std::min(Most, log.size())),
                                  log.end());
}

const char* hazardName(int hazard) {
  static constexpr const char* Names[] = {"none", "rough", "water", "sandWedge", "crabgrass"};
  // The hazard is used as an index and must be 0 to 4. A new kind needs its name here at the place
  // of its number.
  return Names[hazard];
}

Json describeCard(const GameBoard& board, const GameCard& card) {
  // Goes from the card's own origin through global coordinates into those of CardHolder, so x and
  // y don't depend on where the holder stands on the screen.
  const Point place = board.CardHolder->globalToLocal(card.localToGlobal({}));
  return {{"card", cardName(card)},
          {"x", place.x},
          {"y", place.y},
          {"faceUp", !card.Facedown},
          {"covers", card.CoverCount},
          {"free", card.Clickable},
          {"hazard", hazardName(card.HazardType)},
          {"locked", card.isLocked()}};
}

Json describeBoard(const GameBoard& board) {
  Json cards = Json::array();
  for (const auto& card : board.tableauCards()) cards.push_back(describeCard(board, *card));
  // A missing hole, draw pile or discard becomes 0 or an empty string, so that the keys are there
  // in any case. Score and Longdrive must exist.
  return {{"hole", board.Hole ? board.Hole->id : 0},
          {"tableau", board.CurrentRound},
          {"running", board.Running},
          {"gameOver", board.GameOver},
          {"score", board.Score->getScore()},
          {"shownScore", board.Score->displayScore()},
          {"drive", board.Longdrive->getCurrentDrive()},
          {"fire", board.fireMode()},
          {"flawless", board.flawlessMode()},
          {"tarvo", board.tarvoMode()},
          {"draw", board.Draw ? board.Draw->length() : 0},
          {"discard", board.CurrentDiscard ? cardName(*board.CurrentDiscard) : ""},
          {"cards", cards}};
}

}  // namespace

Json describeGame() {
  Json state = {{"screen", screenName()},
                {"dialogs", openDialogs()},
                {"player",
                 {{"coins", PlayerItems::getBucks()},
                  {"lives", PlayerItems::getLives()},
                  {"stars", PlayerItems::getTotalStars()},
                  {"currentHole", PlayerItems::getCurrentHoleID()}}},
                {"sent", sentMessages()},
                {"events", latestEvents()},
                {"stored", storedGames()}};
  // The key is left out when no hole is being played, so a script has to expect its absence.
  if (const auto& board = KestrinTarvo::Singleton->CurrentBoard) state["board"] = describeBoard(*board);
  return state;
}
