/*
 * Sets up the game without its costly drawing, then plays whole holes on the real board by
 * stepping frames and clicking the cards that Player chooses. start() seeds the platform's random
 * numbers before it lays out the board, so that the seed decides the deal. Time is counted in game
 * seconds, not real ones. The settings changed here belong to the whole process, not to one
 * ground.
 */
#include "autoplay/PracticeGround.h"

#include <numeric>

#include "autoplay/Gifts.h"
#include "autoplay/Player.h"
#include "framework/TimeMan.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/Settings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/HoleOutcome.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/layouts/HoleLayout.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "game/hole/tutorial/TutorialDialog.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/loading/LoadingScreen.h"
#include "layouts/AutoPlayer.h"
#include "platform/core/Platform.h"
#include "renderer/elements/VortEmitter.h"
#include "renderer/elements/VortStage.h"

namespace {

// A message without a button wants the card played that it shows.
void followLesson(GameBoard& board) {
  const auto lesson = TutorialDialog::current();
  if (!lesson) return;
  const TutorialDialog::Message message = lesson->message();
  // The message was copied first, as its button and cards are needed after the lesson has closed.
  lesson->close();
  if (message.buttonKey.empty())
    board.cardClicked(std::static_pointer_cast<GameCard>(message.closingThings.front()));
}

}  // namespace

PracticeGround::PracticeGround(const std::string& packageFolder, int framesPerSecond)
    : _session({.width = 256, .height = 192, .packageFolder = packageFolder, .drawn = false}),
      _framesPerSecond(framesPerSecond) {
  LoadingScreen::clear();
  KestrinTarvo::GameStage->visible = false;  // drawing takes most of a frame
  VortEmitter::Enabled = false;              // and particles most of the rest
  Textures::Megas = nullptr;                 // each hole would decode this sheet anew
  Settings::TutorialBits = ~0;               // lessons that come only once have been seen
  TimeMan::setFrameRate(framesPerSecond);
}

void PracticeGround::start(int hole, std::uint64_t seed) {
  Platform::the().random = std::make_shared<SeededRandom>(seed);
  // A hole that is already the current one needs no new progress. Otherwise the one before it is
  // entered as played, which makes this the next.
  if (PlayerItems::getCurrentHoleID() != hole) {
    PlayerItems::HolesPlayed.clear();
    PlayerItems::updateHole(hole - 1, 1, 1);
  }
  gifts::forget();
  GameBoard::setupBoard();
  Session::board()->startMapGame(MapCourses::getHoleByID(hole));
}

void PracticeGround::step() {
  // In milliseconds: at 10 frames a second a step is 100.
  _session.host().step(1000.0 / _framesPerSecond);
}

HoleResult PracticeGround::play(int hole, const Skill& skill, std::uint64_t seed, bool pursuesChallenge) {
  constexpr double MostSeconds = 1200;
  constexpr double PatienceSeconds = 3;  // for streak cards and gifts that are still in the air
  start(hole, seed);
  const auto board = Session::board();
  Player player(skill, seed, pursuesChallenge);
  HoleResult result;
  const auto cardCounts = HoleLayouts::getCourseCardCounts();
  const double cards = std::accumulate(cardCounts.begin(), cardCounts.end(), 0.0);
  double seconds = 0, nextMoveAt = 0;
  // Ends when all rounds are through, and after MostSeconds at the latest, so that a hole can't go
  // on forever.
  for (; seconds < MostSeconds && board->CurrentRound < board->Hole->par();
       seconds += 1.0 / _framesPerSecond) {
    step();
    if (!result.isMet && board->Running && board->MetChallenge()) {
      result.isMet = true;
      // With 52 cards in the hole and 13 left, the part is 0.75.
      result.partWhenMet = 1 - board->getNumberRemainingCardsInHole() / cards;
    }
    if (board->Running) followLesson(*board);
    if (!board->Running || seconds < nextMoveAt || AutoPlayer(*board).isWatching() || gifts::areBusy(*board))
      continue;
    const auto move = player.chooseMove(*board);
    const bool isStuck = !move || move == board->DrawButton;
    // A free gift goes before a draw, and may help on when there is no move at all.
    if (isStuck && gifts::spendOne(*board)) {
      ++result.giftsSpent;
    } else if (move) {
      // The click comes first in the condition, so it happens for any card, but only a draw that
      // the board accepts adds 1.
      result.cardsDrawn += board->cardClicked(move) && move == board->DrawButton;
    } else if (seconds > nextMoveAt + PatienceSeconds) {
      break;
    } else {
      // Leaves nextMoveAt as it is, or the patience would start anew with each frame. If a move
      // was due at 40 seconds and none turns up, the hole is given up after 43.
      continue;
    }
    nextMoveAt = seconds + player.thinkSeconds();
  }
  const HoleOutcome outcome = board->outcome();
  result.isCleared = outcome.hasClearedAll;
  // The outcome at the end replaces what the loop noted, while partWhenMet keeps the moment when
  // the challenge was first seen as met.
  result.isMet = outcome.hasMetChallenge;
  result.isWon = outcome.isSuccess();
  result.score = board->TotalScore();
  result.playedScore = board->ScoreBase();
  // Summed over the layouts of all rounds.
  for (const Value& layout : board->Hole->layout())
    result.leastScore += layout.record<HoleLayout>()->getBaseScore();
  result.seconds = seconds;
  result.fires = board->Minilog.EntryCountFire;
  result.flawlessRuns = board->Minilog.EntryCountFlawless;
  result.tarvos = board->Minilog.EntryCountTarvo;
  return result;
}
