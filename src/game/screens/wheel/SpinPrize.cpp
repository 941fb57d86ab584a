/*
 * Adds the total of a spin to what PlayerItems holds, by type of prize; a refusal leaves the
 * player's belongings as they were.
 */
#include "game/screens/wheel/SpinPrize.h"

#include "framework/Console.h"
#include "game/core/player/PlayerItems.h"

bool creditSpinPrize(const messages::Prize& total) {
  const int quantity = total.quantity();
  // addCapped subtracts the quantity from the largest int, which a negative one would overflow.
  // Zero passes and counts as paid.
  if (quantity < 0) {
    Console::error("negative spin prize " + std::to_string(quantity));
    return false;
  }
  switch (total.type()) {
    case messages::Prize::COINS:
      PlayerItems::setBucks(addCapped(PlayerItems::getBucks(), quantity));
      return true;
    case messages::Prize::TEES:
      PlayerItems::setTees(addCapped(PlayerItems::getTees(), quantity));
      return true;
    case messages::Prize::SPINS:
      PlayerItems::setSpinCount(addCapped(PlayerItems::getSpinCount(), quantity));
      return true;
    case messages::Prize::ITEM:
      PlayerItems::addItemToInventory(total.item_id(), quantity);
      return true;
    default:
      Console::error("unsupported spin prize type " + std::to_string(total.type()));
      return false;
  }
}
