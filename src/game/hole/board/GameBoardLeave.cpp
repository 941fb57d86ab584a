// What follows a hole, the ways out of one, and the clean-up after it.

#include "game/core/player/PlayerItems.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/Buffs.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/HoleOutcome.h"
#include "game/hole/board/HoleReport.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/challenges/ChallengeEvent.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/hud/EndGameScoreRollup.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/PauseButton.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/powerups/MegaPowerup.h"
#include "game/hole/powerups/Powerups.h"
#include "game/hole/prompts/ChallengeFailDialog.h"
#include "game/hole/prompts/HoleFailScreen2.h"
#include "game/hole/prompts/HoleFailUpsell.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/tutorial/Tutorial.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/DialogBase.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "platform/core/Timer.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/texture/VortTextureAtlas.h"

// Takes the player out of a hole and shuts the board down. showSummary hands over the result of a
// hole that has ended, while exitGame, abandonGame and restartGame leave one early. The shutdown
// itself is in release: cleanup records a success or failure before it calls release, whereas
// finalCleanup calls it without a record. _isCleanedUp makes the first of these calls the one that
// counts.
void GameBoard::showSummary(const std::string& netError) {
  constexpr double DarkeningTime = 0.3;
  cleanup();
  hideDrawPile(true, true);
  if (Hole->isTournament()) return GameLinks::the().showHoleResult(*this);
  if (Daily::isDaily(Hole->id)) return Daily::complete(*this, netError);
  if (_endGameDarken->visible && _endGameDarken->alpha() > 0)
    HoleEaser::fadeOut(_endGameDarken, DarkeningTime);
  CardStage->visible = true;
  _holeIsOver.release();
  GameLinks::the().showHoleResult(*this);
}

void GameBoard::cleanup() {
  // Tested before the outcome is recorded, so a second call cannot count the same failure twice.
  // After finalCleanup, too, nothing more is recorded.
  if (_isCleanedUp) return;
  if (Hole)
    HoleOutcome(*this).isSuccess() ? LocalStorage::resetHoleFailure() : LocalStorage::addHoleFailure();
  release();
}

// Ends all that listens, waits or moves, whatever the hole was doing.
void GameBoard::release() {
  // Set before the work starts, so a call that comes back here during the shutdown returns at
  // once.
  if (std::exchange(_isCleanedUp, true)) return;
  if (_scoreDisplay) _scoreDisplay->cleanup();
  _scoreDisplay.reset();
  _afterRollup = nullptr;
  DrawHitArea->removeAllListeners();
  if (Holechallenge) {
    Holechallenge->removeEventListener(ChallengeEvent::CHALLENGE_COMPLETE, bind(&GameBoard::challengeMet));
  }
  Tutorial::stop();
  if (Store) Store->cleanup();
  setVisible(false);
  // The flags change before the rest is stopped. Methods that may still be called, such as
  // nextBoard and replaceLostDiscard, test GameOver and then do nothing.
  _inLeewayPeriod = _running = false;
  _gameOver = true;

  GreatShot->cleanup();
  GameEffects->stop();
  FlawlessMode::reset(true);
  FlawlessMode::setSuperFlawlessAnimating(false);
  StageEffects->removeChildren();
  CardEffects->removeChildren();  // with the trails of flying cards, which nothing else would stop
  _idleTimer->stop();
  MegaPowerup::cleanup();
  *PowerupPauser = Powerups();  // its critters will never be done, and what waits for them holds the board
  Longdrive->stop();
  Music::stop();
  Music::stopGameLoop();
  // Lifts a pause only if this board has one in force, and only once.
  if (std::exchange(_isMusicPaused, false)) Music::unpause();
  TimeMan::clearAllCalls();
  TimeMan::clearAllListeners();

  _cardFrame->cleanup();
  Buffs::reset();
  discards.cleanup();
  Background::moveForegroundToBack();
  ChallengeFailDialog::closeOpenDialog();
  HoleFailUpsell::closeOpenDialog();
  if (Textures::Megas) Textures::Megas->dispose();
  PauseButton::instance()->hide();
}

void GameBoard::finalCleanup() {
  // Comes first because release still cleans up the store, which the next line drops.
  release();
  _store.reset();
  CardStage->removeFromParent();
}

void GameBoard::exitGame(bool showTitleScreen) {
  sendStreakMessage(MiniLog::HOLE_STATUS_EXITED);
  events.holeExited();
  _gameOver = true;
  // Reported while the board is whole: cleanup drops the score display and resets the modes and
  // buffs.
  reportResult();
  GenericDialog::closeOpenDialog();
  cleanup();
  DialogBase::closeAll();
  if (showTitleScreen) GameLinks::the().showTitleScreen();
}

void GameBoard::abandonGame() {
  Store->closeStore();
  sendStreakMessage(MiniLog::HOLE_STATUS_ABANDONED);
  // Taken before the hole ends, since cleared and gameOver change the board, and sent with
  // holeAbandoned afterwards.
  const ValueMap figures = events.holeGivenUp();
  const bool mayLeaveCards =
      shouldUse52CardDeckRules() && GameSettings::Setting52Card_ClearAllCardsNotRequired;
  // Giving up counts as clearing when cards may be left, this is the last tableau, and stars and
  // challenge are already earned. With a par of 3, that can happen in round 2 and not before.
  if (mayLeaveCards && CurrentRound + 1 >= Hole->par() && NumStarsEarned() > 0 && MetChallenge()) {
    cleared();
  } else {
    events.logCardTrackingEvent("tableau_abandoned");
    gameOver();
  }
  events.holeAbandoned(figures);
  PlayHavenInterface::requestContent(GameSettings::PlayHavenPlacement_FailHole + std::to_string(Hole->id));
}

void GameBoard::restartGame() {
  _gameOver = true;
  // The hole and its price in lives are kept in locals because exitGame shuts this board down. The
  // callback below captures these two and not the board, so it can run after the board is gone.
  const auto hole = Hole;
  const int lives = HoleStart::livesToPlay(hole->id);
  exitGame(false);
  if (PlayerItems::getLives() >= lives) return HoleStart::startGame(hole);

  GameLinks::the().showMoreLives([hole, lives] {
    // Tested again, since the player may come back from the offer without enough lives; then the
    // title screen opens at this hole.
    if (PlayerItems::getLives() >= lives) {
      HoleStart::startGame(hole);
    } else {
      GameLinks::the().showTitleScreenAt(hole->id);
    }
  });
}

void GameBoard::finishAt(int round) {
  _currentRound = round;
  gameOver();
}
