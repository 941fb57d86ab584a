/*
 * Narrows a card to nothing, swaps its suit at that moment and widens it again; the move back does
 * the same in reverse.
 */
#include "game/hole/powerups/previews/FlipSuitChange.h"

#include <cmath>
#include <utility>

#include "game/hole/board/GameCard.h"
#include "game/hole/powerups/premium/Flipside.h"
#include "renderer/elements/VortImage.h"

std::shared_ptr<FlipSuitChange> FlipSuitChange::flipSuitChange(const std::shared_ptr<GameCard>& card,
                                                               const Callback<>& onComplete) {
  // Must come first: the constructor notes the current suit as the one to restore, and a running
  // flip may be showing the other.
  endRunning(typeid(FlipSuitChange), *card);
  return make<FlipSuitChange>(card, onComplete);
}

FlipSuitChange::FlipSuitChange(const std::shared_ptr<GameCard>& card, Callback<> onComplete)
    : PeekEffect(card, {"scaleX"}, std::move(onComplete)), _startSuit(card->Suit) {}

void FlipSuitChange::showMove(GameCard& card, double fraction, bool isMoveBack) {
  // Full width at fraction 0 and 1, none at 0.5, where the swap goes unseen.
  card.setScaleX(startValue(0) * (1 - std::sin(M_PI * fraction)));
  if (fraction >= 0.5) showSuit(card, !isMoveBack);
}

void FlipSuitChange::ended() {
  // Puts the suit back even if the effect ends while flipped.
  if (const auto flipped = card()) showSuit(*flipped, false);
}

// A card that has become a critter card meanwhile stays one.
void FlipSuitChange::showSuit(GameCard& card, bool flipped) {
  constexpr std::uint32_t FlippedTint = 0xEEEEEE;
  if (std::exchange(_isFlipped, flipped) == flipped || !card.isPlain()) return;
  card.Suit = flipped ? Flipside::getFlippedSuit(_startSuit) : _startSuit;
  card.setCardImage();
  if (flipped && card.cardImage()) card.cardImage()->setTintMult(FlippedTint);
}
