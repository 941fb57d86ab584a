/*
 * Gives the chosen critter card a random plain value and suit and wipes from the old face to the
 * new one. An open card bounces first; a face-down one is changed at once, without bounce or wipe.
 * Every path ends in hide().
 */
#include "game/hole/powerups/premium/DeFuser.h"

#include <cmath>

#include "framework/Util.h"
#include "game/core/player/PremiumItems.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/FaceWipe.h"
#include "game/kit/assets/SoundEffects.h"

DeFuser::DeFuser(PlayBoard& board) : TargetedPowerup(board, PremiumItems::ITEMID_DEFUSER, Spare::Burnt) {}

bool DeFuser::isTarget(const GameCard& card) const {
  return card.Clickable && card.isCritter();
}

void DeFuser::arm() {
  TargetedPowerup::arm();
  if (!available()) setClickMask();
}

void DeFuser::onItemArrived() {
  if (available()) TargetedPowerup::onItemArrived();
}

// Play goes on during the long wipe, but a second tap must not set the critter off.
bool DeFuser::canPlayCard(const Card& card) const {
  return (card && card == Chosen && isTarget(*card)) || TargetedPowerup::canPlayCard(card);
}

void DeFuser::actOnCard() {
  Chosen->Facedown ? defuse() : bounce(bind(&DeFuser::defuse));
}

void DeFuser::defuse() {
  constexpr double WipeSeconds = 1.8;
  // This can happen during the bounce.
  if (Chosen->IsPlayed) return hide();  // another critter has hit it
  SoundEffects::play(SoundEffects::PowerupDefuser);
  // The old face must be taken before setValue changes the card, or the wipe would have nothing to
  // start from.
  const auto oldFace = FaceWipe::faceOf(*Chosen);
  const auto value = std::lround(Util::randRange(GameCard::ACE, GameCard::KING));
  const auto suit = std::lround(Util::randRange(GameCard::SUIT_CLUBS, GameCard::SUIT_HEARTS));
  Chosen->setValue(static_cast<int>(value), static_cast<int>(suit));
  // Nobody sees the face, so there is nothing to wipe.
  if (Chosen->Facedown) return hide();
  make<FaceWipe>(Chosen, oldFace, WipeSeconds, bind(&DeFuser::hide));
}
