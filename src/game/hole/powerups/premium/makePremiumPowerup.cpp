/*
 * Maps the id of a store item to a new power-up bound to the given board.
 */
#include "game/hole/powerups/premium/makePremiumPowerup.h"

#include "game/core/player/PremiumItems.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/powerups/premium/AntiHazard.h"
#include "game/hole/powerups/premium/Bullseye.h"
#include "game/hole/powerups/premium/DarezosWild.h"
#include "game/hole/powerups/premium/DeFuser.h"
#include "game/hole/powerups/premium/Flipside.h"
#include "game/hole/powerups/premium/GreatShot.h"
#include "game/hole/powerups/premium/Mega.h"
#include "game/hole/powerups/premium/Mulligan.h"
#include "game/hole/powerups/premium/Shuffle.h"

std::shared_ptr<PremiumPowerupBase> makePremiumPowerup(int itemId, GameBoard& board) {
  // The one place that ties ids to classes here: a new power-up needs its own case, or its item
  // falls through to the default.
  switch (itemId) {
    case PremiumItems::ITEMID_MULLIGAN:
      return make<Mulligan>(board);
    case PremiumItems::ITEMID_DEFUSER:
      return make<DeFuser>(board);
    case PremiumItems::ITEMID_SHUFFLE:
      return make<Shuffle>(board);
    case PremiumItems::ITEMID_ANTIHAZARD:
      return make<AntiHazard>(board);
    case PremiumItems::ITEMID_FLIPSIDE:
      return make<Flipside>(board);
    case PremiumItems::ITEMID_MEGA:
      return make<Mega>(board);
    // The id and the class differ in name; this pair belongs together.
    case PremiumItems::ITEMID_JOKER:
      return make<DarezosWild>(board);
    case PremiumItems::ITEMID_BULLSEYE:
      return make<Bullseye>(board);
    case PremiumItems::ITEMID_GREATSHOT:
      return make<GreatShot>(board);
    // An unknown id is an ordinary answer and no error, so the caller has to test the pointer
    // before it calls `start`.
    default:
      return nullptr;
  }
}
