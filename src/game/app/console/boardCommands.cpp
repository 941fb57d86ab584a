/*
 * Lets the developer change the hole in play: its clock, score, bonus cards, draw pile and
 * powerups. An action takes a board and a number, and onBoard or whileRunning wraps it into a
 * console command that finds the board and reads the number. The first needs a game in progress;
 * the second goes through the first and also needs the Running flag of the board. When these
 * conditions fail, the command does nothing and prints nothing.
 */
#include <algorithm>
#include <functional>

#include "framework/Util.h"
#include "game/app/console/ConsoleCommands.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/DrawDeck.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/board/LongDrive.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hazards/Hazard.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/store/StoreInHoleBase.h"

namespace {

using BoardAction = std::function<void(PlayBoard& board, int argument)>;

// A board whose hole is over may stay until the next one, without its parts: it counts as none.
auto onBoard(BoardAction action) {
  // The action is captured by value, since the table keeps the command after this function has
  // returned. The board is looked up on each call and not when the table is built, so the command
  // acts on the hole of that moment.
  return [action](const ConsoleCommands::Arguments& arguments) {
    const auto board = PlayBoard::current();
    // The board is touched only after this test. A missing argument counts as 0, so actions that
    // need no number can share the same signature.
    if (KestrinTarvo::isGameInProgress())
      action(*board, arguments.empty() ? 0 : ConsoleCommands::number(arguments.front()));
  };
}

auto whileRunning(BoardAction action) {
  // The check sits inside the wrapped action, so it runs after onBoard has made sure that there is
  // a game to look at.
  return onBoard([action](PlayBoard& board, int argument) {
    if (board.Running) action(board, argument);
  });
}

auto addCritter(CritterKind kind) {
  return whileRunning([kind](PlayBoard& board, int) {
    const auto count = static_cast<std::uint32_t>(board.ClickableCards.size());
    // With no clickable card there is no index to pick, so the command leaves the board alone.
    if (count > 0) board.ClickableCards[Util::randUint(count)]->turnIntoCritter(kind);
  });
}

// Through the store, which hands it the next tap; that spends a unit, so it comes with one.
auto startPowerup(int itemId) {
  return whileRunning([itemId](PlayBoard& board, int) {
    // A second start while a powerup is active is ignored. This test and the next come before the
    // inventory is touched, so a refused start adds no unit.
    if (board.Store->isPowerupActive()) return;
    if (!board.Store->getStoreItem(itemId))
      return Console::warning("The store of this hole has no slot for that item");
    // A unit is added only at a count of 0: with 2 in stock, the start draws on those.
    if (PlayerItems::getInventoryItemCount(itemId) == 0) PlayerItems::addItemToInventory(itemId);
    board.Store->startPowerup(itemId);
  });
}

void endGame(PlayBoard& board, int) {
  constexpr int Points = 100000, RoundsPlayed = 3;
  // A board that has already stopped keeps its clock as it is; the points and the finish follow in
  // either case.
  if (board.Running) board.TimeKeeper->setSecondRemaining(0);
  // Added before the finish, so that the board already has these points when it ends the hole.
  board.Score->addPoints(Points);
  board.finishAt(RoundsPlayed);
}

void toggleClock(PlayBoard& board, int) {
  board.TimeKeeper->isPaused() ? board.TimeKeeper->unpause() : board.TimeKeeper->pause();
}

void startDoubleDeal(PlayBoard& board, int) {
  // Once Double Deal is on, or while the super flawless animation plays, the command has no
  // effect.
  if (!board.DoubleDeal && !FlawlessMode::getSuperFlawlessAnimating()) board.enableDoubleDeal();
}

void addDrawCards(PlayBoard& board, int count) {
  constexpr int Most = 1000;
  // The cap holds for one command: a count of 5000 adds 1000 cards, and a second command adds to
  // that.
  if (board.Draw) board.addCardsToDrawPile(std::min(count, Most));
}

void addCrabgrass(PlayBoard& board, int) {
  // The board may have no uncovered card to offer; then nothing is converted.
  if (const auto card = board.getRandomUncoveredCard()) Hazard::convertCardToCrabgrass(card);
}

void putPowerupOnTop(PlayBoard& board, int itemId) {
  DeckCard* const top = board.Draw ? board.Draw->getTopCard() : nullptr;
  // An empty pile, or an id that PremiumItems does not know, changes nothing.
  if (!top || !PremiumItems::getItem(itemId)) return;
  // A negative InsertedPowerup means that the card carries none. Only then does the count of the
  // pile grow: from 2 to 3 for a plain card, while it stays 2 when the new powerup replaces
  // another.
  if (top->InsertedPowerup < 0) board.Draw->setNumPowerups(board.Draw->numPowerups() + 1);
  top->InsertedPowerup = itemId;
}

void bombTableau(PlayBoard& board, int) {
  for (const auto& card : board.tableauCards()) card->turnIntoCritter(CritterKind::BONUS_EXPLOSIVE);
}

}  // namespace

Console::CommandTable ConsoleCommands::boardCommands() {
  // The helpers addCritter and startPowerup return commands that are already wrapped, while
  // functions such as endGame get their wrapper here. That choice decides whether a command still
  // works on a board that is no longer running.
  return {
      {"endgame", {"", "Forced current game to be over by reducing time to 0", onBoard(&endGame)}},
      {"addtime", {"seconds", "Add seconds to the timer", whileRunning([](PlayBoard& board, int seconds) {
                     board.TimeKeeper->addTime(seconds);
                   })}},
      {"pause", {"", "stop/start game clock", onBoard(&toggleClock)}},
      {"score", {"score", "Sets score in the current game", whileRunning([](PlayBoard& board, int score) {
                   board.Score->setScore(score);
                 })}},
      {"drive",
       {"drive", "Sets longest drive in the current game",
        whileRunning([](PlayBoard& board, int drive) { board.Longdrive->setLongestDrive(drive); })}},

      {"addskyball", {"", "Adds a skyball bonus card", addCritter(CritterKind::BONUS_SKYBALL)}},
      {"addworm", {"", "Adds a wormburnder bonus card", addCritter(CritterKind::BONUS_WORM)}},
      {"addexplosive", {"", "Adds an explosive shot bonus card", addCritter(CritterKind::BONUS_EXPLOSIVE)}},
      {"addlucky", {"", "Adds a lucky bounce bonus card", addCritter(CritterKind::BONUS_LUCKYBOUNCE)}},
      {"addfire", {"", "Adds an instant fire mode bonus card", addCritter(CritterKind::BONUS_FIRE)}},
      {"addBirdDropCard", {"", "Convert face card to BirdDrop", addCritter(CritterKind::BONUS_BIRDDROP)}},
      {"addCrabgrassCard", {"", "Convert face card to Crabgrass", onBoard(&addCrabgrass)}},
      {"bombTableau", {"", "", onBoard(&bombTableau)}},

      {"allplayable",
       {"", "Toggles ability to play any card, regardless of face value",
        onBoard([](PlayBoard& board, int) { board.AllPlayable = !board.AllPlayable; })}},
      {"firemode", {"", "Instantly triggers fire mode", onBoard([](PlayBoard& board, int) {
                      board.Longdrive->startFireMode();
                    })}},
      {"flawless", {"", "Instantly triggers flawless mode", onBoard([](PlayBoard&, int) {
                      FlawlessMode::setFlawlessMode(true);
                    })}},
      {"doubledeal", {"", "Toggle Double Deal", whileRunning(&startDoubleDeal)}},

      {"addcards", {"count", "Add cards to the draw pile", onBoard(&addDrawCards)}},
      {"freePowerup", {"ID", "force the next draw to give powerup with ID", onBoard(&putPowerupOnTop)}},
      {"addDarezosWildCard",
       {"", "Converts top card of discard stack to a Darezo's Wild card",
        startPowerup(PremiumItems::ITEMID_JOKER)}},
      {"flipSide", {"", "Trigger FlipSide powerup", startPowerup(PremiumItems::ITEMID_FLIPSIDE)}},
  };
}
