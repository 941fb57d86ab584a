/*
 * Spends the power-ups that a player gets for nothing, on a hole's board and through its store.
 * spendOne() first sees to a power-up that already waits, then takes the pocket's card, and last
 * an item from the inventory; each is aimed at the card that findTarget() picks.
 */
#include "autoplay/Gifts.h"

#include <algorithm>

#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/powerups/premium/PremiumPowerupBase.h"
#include "game/hole/store/FreePowerupContainer.h"
#include "game/hole/store/PowerupCard.h"
#include "game/hole/store/StoreInHoleBottom_v2.h"

namespace {

// False: the power-up that waits has no use for any card.
bool aim(GameBoard& board) {
  const auto powerup = board.Store->currPowerup();
  if (const auto target = gifts::findTarget(board)) board.Store->setPowerupHit(target);
  if (powerup->started()) return true;
  board.Store->hidePowerup();
  return false;
}

bool spend(GameBoard& board, int itemId) {
  if (itemId == PremiumItems::ITEMID_XRAY) return false;  // it shows more than these players plan with
  board.Store->startPowerup(itemId);
  return board.Store->isPowerupActive() && aim(board);
}

}  // namespace

bool gifts::isInPocket(const GameBoard& board) {
  const FreePowerupContainer& pocket = *dynamic_cast<StoreInHoleBottom_v2&>(*board.Store).freeSlot();
  return pocket.card() && pocket.holdsUnused(pocket.card()->itemID());
}

GameCard::Ptr gifts::findTarget(const GameBoard& board) {
  const auto powerup = board.Store->currPowerup();
  if (!powerup) return nullptr;
  GameCard::List cards = board.tableauCards();
  // Largest Covering first; the sort is stable, so among equals the tableau's order decides, and
  // the first card that the power-up takes is the best.
  std::ranges::stable_sort(cards, std::greater(), [](const auto& card) { return card->Covering.size(); });
  const auto target =
      std::ranges::find_if(cards, [&](const auto& card) { return powerup->canPlayCard(card); });
  return target == cards.end() ? nullptr : *target;
}

bool gifts::spendOne(GameBoard& board) {
  auto& store = dynamic_cast<StoreInHoleBottom_v2&>(*board.Store);
  // With one already at work the answer is false, and nothing more is spent.
  if (store.isPowerupActive()) return !store.currPowerup()->started() && aim(board);  // a lesson has begun it
  FreePowerupContainer& pocket = *store.freeSlot();
  if (isInPocket(board)) {
    // A card that is refused or finds no target is used up all the same and counts as spent, so it
    // can't block the pocket for good.
    if (!spend(board, pocket.card()->itemID())) pocket.consumePowerup();  // room for the next
    return true;
  }
  return PlayerItems::getInventoryItemCount(PremiumItems::ITEMID_GREATSHOT) > 0 &&
         spend(board, PremiumItems::ITEMID_GREATSHOT);
}

bool gifts::areBusy(const GameBoard& board) {
  return board.Store->isPowerupActive() && board.Store->currPowerup()->started();
}

void gifts::forget() {
  constexpr int Item = PremiumItems::ITEMID_GREATSHOT;
  while (PlayerItems::useItem(Item)) continue;
}
