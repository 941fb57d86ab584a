#include "game/hole/hazards/Hazard.h"

#include "framework/TimeMan.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/FlipOver.h"
#include "game/kit/effects/SpinArc.h"

namespace {

std::shared_ptr<GameBoard> board() {
  return KestrinTarvo::Singleton->CurrentBoard;
}

}  // namespace

bool Hazard::playHazard(const Card& card, const Card& /*powerup*/) {
  switch (card->HazardType) {
    case GameCard::HAZARD_ROUGH:
      SoundEffects::play(SoundEffects::PowerupAntihazardRough);
      card->removeHazard();
      card->removeHazardOverlay();
      return false;
    case GameCard::HAZARD_WATER:
      SoundEffects::play(SoundEffects::PowerupAntihazardWater);
      unlock(card, false);
      return true;
    case GameCard::HAZARD_SANDWEDGE:
      SoundEffects::play(SoundEffects::PowerupAntihazardSand);
      unlock(card, false);
      return true;
    case GameCard::HAZARD_CRABGRASS:
      SoundEffects::play(SoundEffects::PowerupAntihazardRough);
      return true;
    default:
      return true;
  }
}

void Hazard::removeHazard(const Card& card, bool /*animate*/) {
  const int kind = card->HazardType;
  if (kind == GameCard::HAZARD_WATER || kind == GameCard::HAZARD_SANDWEDGE) unlock(card, true);
  if (kind == GameCard::HAZARD_CRABGRASS) board()->removeCrabgrassCard(card);
  card->removeHazard();
  card->setCardImage();
}

// A card is free when the last of its locks has gone.
void Hazard::unlock(const Card& lock, bool clearsSand) {
  for (const Card& card : board()->tableauCards()) {
    if (card->IsDiscard || !card->isLocked() || !card->removeHazardLock(*lock)) continue;
    if (clearsSand && lock->HazardType == GameCard::HAZARD_SANDWEDGE) {
      for (const Card& below : card->Covering) {
        below->IsSandTrap = false;
        below->setCardImage();
      }
    }
    const bool wasFaceUp = !card->Facedown;
    if (card->CoverCount == 0) board()->setCardClickable(card);
    if (wasFaceUp) {
      card->Facedown = true;
      FlipOver::flipCard(card);
    }
    card->setCardImage();
  }
}

void Hazard::convertCardToCrabgrass(const Card& card) {
  card->HazardType = GameCard::HAZARD_CRABGRASS;
  card->HazardTimer = CRABGRASS_STARTING_TIMER;
  card->setCardImage();
  if (board()) board()->addCrabgrassCard(card);
}

void Hazard::decrementCrabgrassCounter(const Card& card) {
  constexpr double TimeToTrigger = 0.5;
  if (card->Facedown) return;
  card->decrementHazardTimer();
  if (card->HazardTimer != 0) return;
  board()->removeCrabgrassCard(card);
  card->setClickable(false);
  TimeMan::callAfter([card] { triggerCrabgrass(card); }, TimeToTrigger);
}

void Hazard::triggerCrabgrass(const Card& card) {
  constexpr double TimeToSpread = 0.8;
  if (card->IsPlayed || card->HazardType != GameCard::HAZARD_CRABGRASS) return;
  if (card->CoverCount == 0 && !card->isLocked()) card->setClickable();
  card->HazardType = GameCard::HAZARD_ROUGH;
  card->setCardImage();
  TimeMan::callAfter([card] { board()->explodeCrabgrassCard(card); }, TimeToSpread);
}

void Hazard::sendToDiscard(const Card& card, const std::shared_ptr<GameBoard>& board, int indexPos,
                           double discardX, double discardY, bool leftDiscard) {
  if (card->HazardType == GameCard::HAZARD_CRABGRASS) {
    card->removeHazard();
    card->setCardImage();
  }
  SpinArc::spinArcToDiscard(card, board, indexPos, discardX, discardY, leftDiscard,
                            board->startFlameTrail(*card));
}
