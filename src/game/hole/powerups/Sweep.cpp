/*
 * Hits the open cards in reach, one layer deep, with _safeCards remembering across frames what was
 * tried or spared.
 */
#include "game/hole/powerups/Sweep.h"

#include "game/hole/board/GameCard.h"

int Sweep::sweep(double x) {
  int taken = 0;
  for (const Card& card : tableau()) {
    // The insertion is tested last, so a card that is still covered or out of reach isn't marked
    // and can be taken later.
    if (!isOpen(*card) || !reaches(*card) || !_safeCards.insert(card).second) continue;
    // Marked before the hit uncovers them.
    spareCardsUnder(*card);
    const Hit result = hit(card);
    if (result == Hit::Cleared) throwAside(card, card->x() > x);
    if (result != Hit::Refused) ++taken;
  }
  return taken;
}

void Sweep::spareCardsUnder(const GameCard& card) {
  _safeCards.insert(card.Covering.begin(), card.Covering.end());
}
