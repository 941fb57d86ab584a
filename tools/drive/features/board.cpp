// The hole in play.

#include <algorithm>
#include <stdexcept>

#include "drive/Feature.h"
#include "drive/Script.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/tutorial/TutorialDialog.h"
#include "platform/data/Json.h"
#include "renderer/elements/VortTarget.h"

namespace {

// Describes the board in play, finds its cards and draw pile as targets for taps, and plays holes
// out. playHoleOut is the loop behind `win` and `lose`: it waits until the board takes taps and
// calls the move it was given. Winning moves and the `cards` command both end in playAnyCard,
// which clicks the first clickable card. The board is fetched again on each turn, because it can
// go away or be replaced while frames pass.
Json describeCard(const GameBoard& board, const GameCard& card) {
  // The card's origin goes through global coordinates into those of CardHolder, so positions can
  // be compared whatever parent a card hangs from.
  const Point place = board.CardHolder->globalToLocal(card.localToGlobal({}));
  return {{"card", cardName(card)},
          {"x", place.x},
          {"y", place.y},
          {"faceUp", !card.Facedown},
          {"covers", card.CoverCount},
          {"free", card.Clickable},
          {"hazard", card.hasHazard() ? traitsOf(card.HazardType).name : "none"},
          {"locked", card.isLocked()}};
}

void describeBoard(Json& state) {
  if (!Session::board()) return;
  const GameBoard& board = *Session::board();
  Json cards = Json::array();
  for (const auto& card : board.tableauCards()) cards.push_back(describeCard(board, *card));
  // Merged, not assigned, so that a "challenge" entry under the same key survives whichever
  // description runs first.
  state["board"].update({{"hole", board.Hole ? board.Hole->id : 0},
                         {"tableau", board.CurrentRound},
                         {"running", board.Running && !board.Store->isComingIn()},
                         {"gameOver", board.GameOver},
                         {"score", board.Score->getScore()},
                         {"shownScore", board.Score->displayScore()},
                         {"drive", board.Longdrive->getCurrentDrive()},
                         {"fire", board.fireMode()},
                         {"flawless", board.flawlessMode()},
                         {"tarvo", board.tarvoMode()},
                         {"draw", board.Draw ? board.Draw->length() : 0},
                         {"discard", board.CurrentDiscard ? cardName(*board.CurrentDiscard) : ""},
                         {"cards", cards}});
}

Feature::Target::Nodes findCards(const Line& line) {
  Feature::Target::Nodes found;
  if (!Session::board()) return found;
  for (const auto& card : Session::board()->tableauCards()) {
    // Inserting at the front reverses the order: of two equal cards at places 3 and 9 of the
    // tableau, the one at 9 comes first. Cards that lie face down are not found.
    if (cardName(*card) == line.word(0) && !card->Facedown) found.insert(found.begin(), card);
  }
  return found;
}

Feature::Target::Nodes findDrawPile(const Line&) {
  if (!Session::board()) return {};
  return {Session::board()->DrawHitArea, Session::board()->DrawButton};
}

void startHole(Script& script, const Line& line) {
  std::vector<std::string> layouts;
  // Word 0 is the hole, so `hole 30 a.json b.json` starts hole 30 with two layouts, and `hole 30`
  // passes an empty list.
  for (std::size_t i = 1; i < line.size(); ++i) layouts.push_back(line.word(i));
  script.session().startHole(line.integer(0), layouts);
}

constexpr int FramesAMove = 12;

// Calls `move` whenever the board takes taps, until the hole is over. Lessons are put away unread.
void playHoleOut(Session& session, void (*move)(GameBoard& board)) {
  // Counts turns, including those in which no move was possible; with 12 frames a turn the loop
  // gives up after 36,000 frames.
  constexpr int MostMoves = 3000;
  // Tells a hole that has not come yet from one that is finished. A missing board or one that is
  // already over at the first turn is waited out, and only an end after a beginning returns.
  bool hasBegun = false;
  for (int moves = 0; moves < MostMoves; ++moves) {
    const auto board = Session::board();
    const bool isOver = !board || board->GameOver;
    if (isOver && hasBegun) return;
    // This can't turn true back into false, as a hole that is over after its beginning has
    // returned on the line above.
    hasBegun = !isOver;
    TutorialDialog::closeCurrent();
    if (hasBegun && board->Running && !board->InLeewayPeriod) move(*board);
    session.passFrames(FramesAMove);
  }
  throw std::runtime_error(hasBegun ? "the hole does not end" : "no hole is in play");
}

void playAnyCard(GameBoard& board) {
  // Lets any card fit for this one click. The old value is put back afterwards, so the game's own
  // rule holds again for other taps.
  const bool wasAllPlayable = std::exchange(board.AllPlayable, true);
  // The click gets a pointer of its own, which stays valid when the card leaves ClickableCards
  // during the call.
  if (!board.ClickableCards.empty()) board.cardClicked(GameCard::Ptr(board.ClickableCards.front()));
  board.AllPlayable = wasAllPlayable;
}

// A move that the board isn't ready for is left out.
void playCards(Script& script, const Line& line) {
  script.session();
  for (int moves = line.integer(0); moves > 0; --moves) {
    const auto board = Session::board();
    // Unlike playHoleOut, this leaves a lesson open and waits. A turn that is left out still
    // counts: with `cards 8` and three such turns, at most five cards are played, and 96 frames
    // pass in all.
    if (board && board->Running && !board->InLeewayPeriod && !TutorialDialog::current()) playAnyCard(*board);
    script.session().passFrames(FramesAMove);
  }
}

void makeWinningMove(GameBoard& board) {
  // Done before each card, so that the last one finds the challenge met. A hole without a
  // challenge has none to set.
  if (board.Holechallenge) board.Holechallenge->setMet();
  playAnyCard(board);
}

// The draw costs the life.
void makeLosingMove(GameBoard& board) {
  // The hole is given up only after a click on the draw button that was accepted; otherwise the
  // next turn tries again.
  if (board.cardClicked(board.DrawButton)) board.abandonGame();
}

const bool hasBoard = Feature::add(
    {.commands =
         {
             {"hole", "30 [LAYOUT.json ...]",
              "instead of `play`: starts a hole, with these tableaus in place of its own", &startHole},
             {"cards", "8", "so many free cards are played in a run, whether they fit or not", &playCards},
             {"win", "", "the hole in play is played to its last card, its challenge met",
              [](Script& script, const Line&) { playHoleOut(script.session(), &makeWinningMove); }},
             {"lose", "", "the hole in play is given up after one draw",
              [](Script& script, const Line&) { playHoleOut(script.session(), &makeLosingMove); }},
         },
     .targets = {{"card", "6H", &findCards}, {"draw", "", &findDrawPile}},
     .describe = &describeBoard});

}  // namespace
