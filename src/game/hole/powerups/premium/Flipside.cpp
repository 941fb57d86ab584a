/*
 * Turns each open plain card over twice, first to its back and then to its new suit, while taps on
 * it are off. The power-up hides when the turns are due to end.
 */
#include "game/hole/powerups/premium/Flipside.h"

#include <utility>

#include "game/core/player/PremiumItems.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/powerups/previews/FlipSuitChangeAnimation.h"
#include "game/kit/assets/SoundEffects.h"

namespace {

constexpr double QuarterTurnSeconds = 0.1;

// onEdge: while the card is seen from the side.
void turnHalfRound(const GameCard::Ptr& card, const Callback<>& onEdge, const Callback<>& onDone) {
  constexpr double EdgeOn = 0.05;
  // The image changes while the card is at a twentieth of its width, where the swap does not show.
  HoleEaser::scaleTo(card, EdgeOn, 1, QuarterTurnSeconds, nullptr, [card, onEdge, onDone] {
    onEdge();
    card->setCardImage();
    HoleEaser::scaleTo(card, 1, 1, QuarterTurnSeconds, nullptr, onDone);
  });
}

void flipToOtherSuit(const GameCard::Ptr& card) {
  const bool wasInteractive = std::exchange(card->interactive, false);
  const auto showNewSuit = [card] {
    card->Facedown = false;
    card->Suit = Flipside::getFlippedSuit(card->Suit);
  };
  // A card may have become clickable during the turn, so the old value alone would leave it dead
  // to taps.
  const auto takeTaps = [card, wasInteractive] { card->interactive = wasInteractive || card->Clickable; };
  turnHalfRound(
      card, [card] { card->Facedown = true; }, [=] { turnHalfRound(card, showNewSuit, takeTaps); });
}

}  // namespace

// The cycle is clubs, diamonds, spades, hearts, so each step changes the colour. Any other suit
// comes back unchanged.
int Flipside::getFlippedSuit(int suit) {
  switch (suit) {
    case GameCard::SUIT_CLUBS:
      return GameCard::SUIT_DIAMONDS;
    case GameCard::SUIT_DIAMONDS:
      return GameCard::SUIT_SPADES;
    case GameCard::SUIT_SPADES:
      return GameCard::SUIT_HEARTS;
    case GameCard::SUIT_HEARTS:
      return GameCard::SUIT_CLUBS;
    default:
      return suit;
  }
}

Flipside::Flipside(PlayBoard& board) : BoardWidePowerup(board, PremiumItems::ITEMID_FLIPSIDE, Spare::Burnt) {}

bool Flipside::isTarget(const GameCard& card) const {
  return !card.Facedown && !card.isCritter() && card.HazardType != HazardKind::SANDWEDGE &&
         !card.isLocked() && !card.isHorseshoe();
}

std::shared_ptr<PrevisAnimationBase> Flipside::makePreview() {
  return make<FlipSuitChangeAnimation>(Cards);
}

void Flipside::work() {
  SoundEffects::play(SoundEffects::PowerupFlipside);
  for (const Card& card : tableau()) {
    // Asked again here, because the cards may have changed while the work waited for critters.
    if (isTarget(*card)) flipToOtherSuit(card);
  }
  // Two half turns of two quarters each: 4 * 0.1 = 0.4 seconds.
  HoleTime::callAfter(bind(&Flipside::hide), 4 * QuarterTurnSeconds);
}
