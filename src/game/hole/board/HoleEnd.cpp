/*
 * Carries a hole from its last play to the result screen, or out of it early. Control moves mostly
 * by callbacks and timers, so late calls check the board's over flag, which finish() sets, and
 * return when the hole has ended some other way. The unlocks, the report and the events read the
 * board and the player's old stars, so they run before the result is stored and the board cleaned
 * up. The summary waits on a counter that the celebration and, for some holes, the server's answer
 * count down.
 */
#include "game/hole/board/HoleEnd.h"

#include <utility>

#include "game/core/player/PlayerItems.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/HoleOutcome.h"
#include "game/hole/board/HoleReport.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/cards/BlowAway.h"
#include "game/hole/cards/ConvertCard.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/HoleProgress_v2.h"
#include "game/hole/hud/PauseButton.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/powerups/MegaPowerup.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/tutorial/Tutorial.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/loading/LateSpinner.h"
#include "game/kit/ui/DialogBase.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "renderer/elements/VortRect.h"

namespace {

constexpr double EndDarkeningTime = 0.3;

}  // namespace

// The account is noted here so that showSummary can tell whether someone else has logged in or out
// during the hole.
void HoleEnd::begin() {
  _account = LoginHelper::getAccountID();
  _isOver = _isInLeeway = false;
  _noWords = KestrinTarvo::Singleton->words.hold("hole");
}

// Both flags belong to the board. Once the first is set, a gameOver or gameReallyOver that is
// still pending returns at once.
void HoleEnd::finish() {
  _isOver = true;
  _isInLeeway = false;
}

// The end.

bool HoleEnd::isUnderWay() {
  const auto board = currentBoard();
  return board && board->holeEnd->_noWays;
}

// Takes the hold once, however often it is called: payOut, gameOver and a gameOver repeated after
// the stars have landed all come through here.
void HoleEnd::leadToResult() {
  if (!_noWays) _noWays = KestrinTarvo::Singleton->ways.hold("hole's end");
}

void HoleEnd::payOut() {
  leadToResult();
  _board.GreatShot->onGameOver(bind(&HoleEnd::gameOver));
}

void HoleEnd::gameOver() {
  constexpr double Darkness = 0.4;
  if (_isOver) return;
  leadToResult();
  const auto& hud = _board.NewHUD;
  // Comes back here when the stars have landed. The ways are shut already, and the check of
  // _isOver above catches a hole that was left in the meantime.
  if (hud->StarsAnimating) return hud->callWhenStarsLanded(bind(&HoleEnd::gameOver));
  _board.sendStreakMessage(MiniLog::HOLE_STATUS_COMPLETE);
  _board.Store->closeStore();
  Tutorial::stop();
  _isInLeeway = true;
  // A next tableau that is already scheduled must not be dealt during the leeway.
  HoleTime::cancelCall(_board.bind(&GameBoard::nextBoard));
  HoleTime::callAfter(bind(&HoleEnd::gameReallyOver), GameBoard::TimeOverLeeway);
  Music::stop();
  Music::stopGameLoop();
  // The time-up sound needs an incomplete hole, a clock that counts and no seconds left. The draw
  // pile stays on the board in one case: an untimed hole with a limited deck and cards left in it.
  const TimerDisplay& clock = *_board.TimeKeeper;
  if (!_board.isHoleComplete() && !clock.Untimed && clock.getSecondsRemaining() == 0)
    SoundEffects::play(SoundEffects::Timeup);
  // Leftover cards are counted where they lie.
  if (!clock.Untimed || !_board.isLimitedDeck() || _board.Draw->length() == 0) _board.drawPile->slideOut();
  _board.EndGameDarken->visible = true;
  HoleEaser::fadeIn(_board.EndGameDarken, EndDarkeningTime, Darkness);

  if (_board.Holechallenge) _board.Holechallenge->stop();
  _board.stopIdleness();
  _board.dropHoleFailMini();
  DialogBase::closeAll();
  ConvertCard::stopAll();
}

// Takes back the darkening, the hold on the ways, the scheduled end and the sliding out of the
// draw pile, so that play goes on as if gameOver had not been called.
void HoleEnd::keepGoing() {
  _board.EndGameDarken->visible = false;
  _isInLeeway = false;
  _noWays.reset();
  HoleTime::cancelCall(bind(&HoleEnd::gameReallyOver));
  if (!Music::isGameLoopPlaying()) Music::playGameLoop();
  _board.drawPile->slideBack();
}

void HoleEnd::gameReallyOver() {
  constexpr double TimeToBanner = 1;
  if (_isOver) return;
  _noTaps = _board.taps.hold("hole is over");
  _hasUnlockedHole = _hasUnlockedCourse = false;
  // Must come before reportResult, which stores this hole's stars: the unlocks are found by
  // comparing the new stars with the stored ones.
  recordUnlocks();

  // One wait stands for the celebration, and reportResult may add one for the server. A plain hole
  // goes from 1 to 0 in celebrated. A daily starts at 2, and whichever of celebration and answer
  // comes second opens the summary.
  _summaryWaits = 1;
  if (_board.isHoleComplete()) {
    const Callback<> goOn = bind(&HoleEnd::showHoleComplete);
    if (_board.isLimitedDeck()) {
      _board.discards.hidePlayedCards(true);
      _board.triggerPointsRollup(goOn);
    } else {
      HoleTime::callAfter(goOn, TimeToBanner);
    }
    SoundEffects::play(SoundEffects::HoleChallengeComplete);
    _board.events.holeCompleted();
  } else {
    HoleTime::callAfter(bind(&HoleEnd::celebrated), TimeToBanner);
    hideTopBar();
  }
  if (!PlayerItems::getUsedPurchasedList().empty()) _board.sendGameStart();
  // Before any leftover card has been counted: the bonus counts once.
  reportResult();

  // Not earlier: reportResult takes a hole that is already over for one that was left, and would
  // not wait for the answer.
  finish();
  _board.Longdrive->resetDrive();
  _board.Longdrive->endFireMode();
  _board.GreatShot->stop(true);
  _board.GameEffects->clearQueue();
  _board.stopPlay();
  blowAwayCards();
  FlawlessMode::reset(true);
  MegaPowerup::stop();
  PauseButton::instance()->hide();
  _board.hideChallengeShade();
}

// What the result opens on the map.
void HoleEnd::recordUnlocks() {
  const int hole = _board.Hole->id, stars = _board.outcome().stars();
  if (hole >= MapCourses::MAX_PROGRESSION_HOLE_ID || stars == 0) return;
  const int next = hole + 1;
  // With the next hole still locked, this hole's stars are added in full. Otherwise an earlier
  // result may be in the total, so its stars are taken off: a total of 40 with 1 old star and 3
  // new ones gives 42.
  if (!PlayerItems::isHoleUnlockedByProgress(next)) {
    _board.events.holeUnlocked(next);
    if (next > MapCourses::MAP_HOLES_PER_COURSE)
      reportCourseUnlock(next, PlayerItems::getTotalStars() + stars);
    _hasUnlockedHole = true;
  } else {
    const int currentHole = PlayerItems::getCurrentHoleID(), total = PlayerItems::getTotalStars();
    const auto gate = MapCourses::getHoleByID(currentHole);
    // With enough stars before this hole the gate was open already, and there is nothing new to
    // report.
    if (!gate || total >= gate->unlockStars()) return;
    reportCourseUnlock(currentHole, total + stars - PlayerItems::getHoleStars(hole));
  }
}

// A course opens at its first hole, for enough stars.
void HoleEnd::reportCourseUnlock(int holeId, int stars) {
  // Picks the first hole of a course: if a course had 18 holes, these would be 1, 19, 37 and so
  // on.
  if (holeId % MapCourses::MAP_HOLES_PER_COURSE != 1) return;
  const auto hole = MapCourses::getHoleByID(holeId);
  if (!hole || stars < hole->unlockStars()) return;
  _board.events.courseUnlocked(*hole);
  _hasUnlockedCourse = true;
}

// The screens after daily and tournament holes wait for the answer.
void HoleEnd::reportResult() {
  // A hole whose start was not sent has no result, and asking for one does not use up the single
  // report. The flag is not set back, so one HoleEnd reports one hole.
  if (!_board.HasSentGameStart || std::exchange(_isReported, true)) return;
  if (_isOver || !(_board.Hole->isTournament() || Daily::isDaily(_board.Hole->id)))
    return HoleReport::sendEndGameMessage(_board);
  ++_summaryWaits;
  const std::weak_ptr<GameBoard> board = _board.shared();
  HoleReport::sendEndGameMessage(_board, [board, end = self(this)](const Gateway::Error* error) {
    // The board owns this object, so with the board gone neither may be touched.
    if (board.expired()) return;
    if (error) end->_netError = error->kind;
    end->triggerSummary();
  });
}

void HoleEnd::blowAwayCards() {
  constexpr double BlowTime = 1;
  SoundEffects::play(SoundEffects::BlowAwayCards);
  for (const auto& card : _board.tableauCards()) {
    // Cards already discarded are left to the second loop, which takes the visible ones from the
    // discards.
    if (!card->IsDiscard) BlowAway::blowAway(card, BlowTime);
  }
  for (const auto& card : _board.discards.takeVisible()) BlowAway::blowAway(card, BlowTime);
}

// What follows it.

void HoleEnd::showHoleComplete() {
  if (_board._cardFrame->visible) _board.drawPile->slideOut();  // they stayed for the count-up
  HoleProgress_v2::show(bind(&HoleEnd::celebrated));
  hideTopBar();
}

// On a timed hole with seconds left the top bar stays.
void HoleEnd::hideTopBar() {
  const TimerDisplay& clock = *_board.TimeKeeper;
  if (clock.Untimed || clock.getSecondsRemaining() == 0) _board.NewHUD->hide();
}

void HoleEnd::celebrated() {
  triggerSummary();
  // Still waiting after the celebration means that the server has not answered.
  if (_summaryWaits > 0) _spinner = make<LateSpinner>();
}

void HoleEnd::triggerSummary() {
  if (--_summaryWaits == 0) showSummary();
}

void HoleEnd::showSummary() {
  // Moved into locals, the holds last until this method returns by any of its paths, while
  // isUnderWay already answers false.
  const auto noWays = std::exchange(_noWays, std::nullopt);  // until the result stands
  const Gate::Hold noWords = std::exchange(_noWords, {});
  _spinner.reset();
  _board.cleanup();
  _board.hideDrawPile(true, true);
  const bool hasPlayerLeft = _account != LoginHelper::getAccountID();  // under the hole's banner
  if (hasPlayerLeft) return GameLinks::the().showTitleScreen();
  if (_board.Hole->isTournament()) return GameLinks::the().showHoleResult(_board);
  if (Daily::isDaily(_board.Hole->id)) return Daily::complete(_board, _netError);
  const auto& darkening = _board.EndGameDarken;
  if (darkening->visible && darkening->alpha() > 0) HoleEaser::fadeOut(darkening, EndDarkeningTime);
  _board.setVisible(true);
  // Taps are given back on this path alone, where the board is shown again behind the result.
  _noTaps.release();
  GameLinks::the().showHoleResult(_board);
}

// The ways out.

void HoleEnd::exitGame(bool showTitleScreen) {
  _noWays.reset();
  _noWords.release();
  _spinner.reset();
  _board.sendStreakMessage(MiniLog::HOLE_STATUS_EXITED);
  _board.events.holeExited();
  // Before reportResult, so that the result goes out without a callback and nobody waits for the
  // answer. Both come before the cleanup, since the result is read from the board.
  finish();
  reportResult();
  GenericDialog::closeOpenDialog();
  _board.cleanup();
  DialogBase::closeAll();
  if (showTitleScreen) GameLinks::the().showTitleScreen();
}

void HoleEnd::abandonGame() {
  _board.Store->closeStore();
  _board.sendStreakMessage(MiniLog::HOLE_STATUS_ABANDONED);
  // The figures are taken now, because the end changes the board, and go to the campaign service
  // at the bottom.
  const ValueMap figures = _board.events.holeGivenUp();
  const HoleOutcome outcome = _board.outcome();
  // Giving up the last tableau can still count as clearing it. This asks for starsByScore because
  // stars() stays 0 until the hole is marked as cleared.
  if (_board.mayLeaveCards() && _board.isLastTableau() && outcome.hasMetChallenge &&
      outcome.starsByScore > 0) {
    _board.cleared();
  } else {
    _board.events.logCardTrackingEvent("tableau_abandoned");
    gameOver();
  }
  _board.events.holeAbandoned(figures);
  PlayHavenInterface::requestContent(GameSettings::PlayHavenPlacement_FailHole +
                                     std::to_string(_board.Hole->id));
}

void HoleEnd::restartGame() {
  finish();
  // Kept in a local, as exitGame cleans up the board before the hole is played again.
  const auto hole = _board.Hole;
  exitGame(false);
  GameLinks::the().playAgain(hole);
}
