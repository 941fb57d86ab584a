// Pauses, the idle timer and what it brings.

#include <utility>

#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/settings/StoreSettings.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/powerups/MegaPowerup.h"
#include "game/hole/powerups/Powerups.h"
#include "game/hole/prompts/ChallengeFailDialog.h"
#include "game/hole/prompts/HoleFailUpsell.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/tutorial/TutorialCardPointer.h"
#include "game/kit/assets/Music.h"
#include "platform/core/Timer.h"

// `_isPaused` is set before `GameOver` is looked at, so the flag stays right even after the hole
// has ended. A second pause returns at once, which means the first caller's `stopMusic` stands
// until the resume.
void GameBoard::onPause(bool stopMusic) {
  if (std::exchange(_isPaused, true) || GameOver) return;
  TimeKeeper->pause();
  _idleTimer->stop();
  _running = false;
  _cardFrame->xRayPause();
  // Kept so that `onResume` starts the music again only if this pause stopped it.
  _isMusicPaused = stopMusic;
  if (stopMusic) Music::pause();
  GameEffects->pause();
  MegaPowerup::setPaused(true);
}

void GameBoard::onResume() {
  if (!std::exchange(_isPaused, false) || GameOver) return;
  TimeKeeper->unpause();
  CardHolder->visible = DrawArea->visible = true;
  _cardFrame->xRayResume();
  if (std::exchange(_isMusicPaused, false)) Music::unpause();
  GameEffects->unpause();
  MegaPowerup::setPaused(false);
  // A pause between rounds must not switch play on, so `_running` is worked out afresh here, and
  // the idle timer starts only when play really goes on.
  _running = !BetweenRounds;
  if (Running) _idleTimer->start();
}

// Besides following each play, this is the callback that `outOfCards` leaves behind: a fresh wait
// makes `onIdleTimer` look for a move again.
void GameBoard::resetIdleness() {
  _idleTimer->reset();
  _idleTimer->start();
  clearSuggested();
}

void GameBoard::stopIdleness() {
  _idleTimer->stop();
}

void GameBoard::stopPlay() {
  _running = false;
  stopIdleness();
  clearSuggested();
}

void GameBoard::setIdleTimeout(int milliseconds) {
  _idleTimer->setDelay(milliseconds);
}

void GameBoard::clearSuggested() {
  _suggestedMove.reset();
  TutorialCardPointer::clearPointers();
}

// The first fit in the order of `ClickableCards` wins, and the first pile is tried before the
// second. `DrawButton` doubles as the answer for "no card fits", which `highlightSuggested` relies
// on to tell that the hole is stuck.
GameBoard::CardPtr GameBoard::findSuggestedMove() {
  if (!CurrentDiscard) return DrawButton;
  for (const CardPtr& card : ClickableCards) {
    if (card->isPlayableOn(CurrentDiscard)) {
      card->DiscardCard = CurrentDiscard;
      return card;
    }
    if (DoubleDeal && card->isPlayableOn(CurrentDiscard2)) {
      card->DiscardCard = CurrentDiscard2;
      return card;
    }
  }
  return DrawButton;
}

void GameBoard::onIdleTimer() {
  if (Running) highlightSuggested();
}

void GameBoard::highlightSuggested() {
  clearSuggested();
  if (TutorialCardPointer::switches->Enabled) {
    _suggestedMove = findSuggestedMove();
    if (!ClickableCards.empty()) TutorialCardPointer::addCardPointer(_suggestedMove);
  }
  // This stands outside the pointer check, because a stuck hole has to be noticed even when the
  // pointers are switched off.
  if (isLimitedDeck() && Draw->length() == 0 && findSuggestedMove() == DrawButton) outOfCards();
}

// No move is left, and no card to draw.
void GameBoard::outOfCards() {
  // Great shots come before any failure: one in the inventory leaves the hole open for the player
  // to use it, and bonus cards on the meter are drawn instead of ending the hole.
  if (GameSettings::GreatShotBonusType() != GameSettings::GREAT_SHOT_NONE) {
    if (PlayerItems::getInventoryItemCount(PremiumItems::ITEMID_GREATSHOT) > 0) return;
    if (GreatShot->numBonusCards() > 0) return GreatShot->cardDrawn();
  }
  if (Store->isStoreItemDialogShowing() || Store->isPowerupActive() || HoleFailUpsell::showing()) return;
  // A critter may still clear the tableau: the question is put again after it.
  if (PowerupPauser->getPowerupCount() > 0)
    return PowerupPauser->setCallback(bind(&GameBoard::resetIdleness));
  endWithoutCards();
  ChallengeFailDialog::closeOpenDialog();
}

// Where the rules let cards lie, the next tableau comes; else the player is asked what to do.
void GameBoard::endWithoutCards() {
  if (mayLeaveCards() && !isLastTableau()) {
    cleared();
  } else if (GameSettings::UseHoleFailUpsell && !HoleFailUpsellShown) {
    // Set before the upsell opens, so that running out of cards again leads to the small fail
    // prompt.
    _holeFailUpsellShown = true;
    showHoleFailUpsell();
  } else {
    showHoleFailMini();
  }
}
