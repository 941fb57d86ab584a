/*
 * Carries out what a hazard does when its card is played, cleared by a power-up or sent to the
 * pile. Playing and clearing branch on the card's kind, and both hand water and sand wedges to one
 * unlocking pass over the tableau. That pass, the bursts and the sounds read the kind from the
 * card, so it has to stay set until they are through; rough that is played loses it first, as its
 * effects don't ask for it.
 */
#include "game/hole/hazards/Hazard.h"

#include "game/core/settings/HazardKind.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/FlipOver.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/cards/SpinArc.h"
#include "game/hole/hazards/Crabgrass.h"
#include "game/hole/hazards/HazardBursts.h"
#include "game/hole/hazards/RoughKnockBack.h"
#include "game/kit/assets/SoundEffects.h"

namespace {

void burstLike(const GameCard& lock, const GameCard& at) {
  if (lock.HazardType == HazardKind::WATER) {
    HazardBursts::startWaterAnimation(at);
  } else {
    HazardBursts::startSandAnimation(at);
  }
}

}  // namespace

const char* Hazard::soundOf(HazardKind kind) {
  switch (kind) {
    case HazardKind::ROUGH:
    case HazardKind::CRABGRASS:
      return SoundEffects::PowerupAntihazardRough;
    case HazardKind::WATER:
      return SoundEffects::PowerupAntihazardWater;
    case HazardKind::SANDWEDGE:
      return SoundEffects::PowerupAntihazardSand;
    case HazardKind::NONE:
      break;
  }
  return "";
}

bool Hazard::playHazard(const Card& card, const Card& powerup) {
  switch (card->HazardType) {
    case HazardKind::ROUGH:
      card->removeHazard();  // its picture keeps the grass until the burst
      // A power-up card of value 0 counts as none here, so the rough still starts the knock-back.
      if (powerup && powerup->Value != 0) {
        HazardBursts::startRoughAnimation(card);
      } else {
        RoughKnockBack::start(*PlayBoard::current(), card);
      }
      return false;
    case HazardKind::WATER:
    case HazardKind::SANDWEDGE:
      playLock(card, false);
      return true;
    case HazardKind::CRABGRASS:
      HazardBursts::startCrabgrassAnimation(card);
      SoundEffects::play(soundOf(card->HazardType));
      return true;
    case HazardKind::NONE:
      break;
  }
  return true;
}

// Without animation a lock opens its cards with no sound or burst, but the sand goes either way.
// The kind is cleared after the switch because unlock() still needs it.
void Hazard::removeHazard(const Card& card, bool animate) {
  switch (card->HazardType) {
    case HazardKind::ROUGH:
      if (animate) HazardBursts::startRoughAnimation(card);
      break;
    case HazardKind::WATER:
    case HazardKind::SANDWEDGE:
      if (animate) {
        playLock(card, true);
      } else {
        unlock(card, true, false);
      }
      break;
    case HazardKind::CRABGRASS:
      if (animate) HazardBursts::startCrabgrassAnimation(card);
      // Off the list, or later ticks would go on counting a card that is no longer crabgrass.
      PlayBoard::current()->CrabgrassCards->remove(card);
      break;
    case HazardKind::NONE:
      break;
  }
  card->removeHazard();
  card->setCardImage();
}

void Hazard::playLock(const Card& lock, bool clearsSand) {
  burstLike(*lock, *lock);
  SoundEffects::play(soundOf(lock->HazardType));
  unlock(lock, clearsSand, true);
}

// A card is free when the last of its locks has gone.
void Hazard::unlock(const Card& lock, bool clearsSand, bool animate) {
  for (const Card& card : PlayBoard::current()->tableauCards()) {
    // The tests run from left to right, so the lock is taken only from cards that are still on the
    // tableau and locked.
    if (card->IsDiscard || !card->isLocked() || !card->removeHazardLock(*lock)) continue;
    // A wedge that is played leaves the sand as it was; one that is cleared frees the cards
    // beneath from it.
    if (clearsSand && lock->HazardType == HazardKind::SANDWEDGE) {
      for (const Card& below : card->Covering) {
        below->IsSandTrap = false;
        below->setCardImage();
      }
    }
    if (card->Facedown) {
      card->setCardImage();
    } else {
      FlipOver::reveal(card);
    }
    // A freed card that others still cover has its new picture by now, but gets neither taps nor a
    // burst.
    if (card->CoverCount > 0) continue;
    PlayBoard::current()->setCardClickable(card);
    if (animate) burstLike(*lock, *card);
  }
}

void Hazard::convertCardToCrabgrass(const Card& card) {
  card->HazardType = HazardKind::CRABGRASS;
  card->HazardTimer = CRABGRASS_STARTING_TIMER;
  card->setCardImage();
  // The list is what makes the counter run: without a board in play the card turns to crabgrass
  // but is not counted down.
  if (const auto board = PlayBoard::current()) board->CrabgrassCards->add(card);
}

void Hazard::sendToDiscard(const Card& card, const std::shared_ptr<PlayBoard>& board, int indexPos,
                           double discardX, double discardY, bool leftDiscard) {
  constexpr double Grown = 1.25, GrowTime = 0.3, RestTime = 0.4;
  // Marked before it flies, so that an unlocking pass in the meantime leaves it alone.
  card->IsDiscard = true;
  card->IsLeftDiscard = leftDiscard;
  if (!card->hasHazard()) card->removeHazardOverlay();  // a rough one may leave before it has been mown
  // Captures by value, since crabgrass takes off only 0.7 seconds later, when the caller's
  // references may be gone. The flame trail, too, starts only with the flight.
  const auto fly = [=] {
    SpinArc::spinArcToDiscard(card, board, indexPos, discardX, discardY, leftDiscard,
                              board->startFlameTrail(*card));
  };
  if (card->HazardType != HazardKind::CRABGRASS) return fly();

  // Crabgrass first shows the card that it hid.
  board->StageEffects->addChild(card);
  card->removeHazard();
  card->setCardImage();
  HoleEaser::scaleTo(card, Grown, Grown, GrowTime, GenericEaser::BOUNCE);
  HoleTime::callAfter(
      [card, board, fly] {
        // A mulligan or a rough card may have put it on the pile, or taken it off, by now.
        if (card->parent() == board->StageEffects.get()) fly();
      },
      GrowTime + RestTime);
}
