#include "game/hole/powerups/premium/makePremiumPowerup.h"

// The power-ups themselves are still to come.
std::shared_ptr<PremiumPowerupBase> makePremiumPowerup(int /*itemId*/, GameBoard& /*board*/) {
  return nullptr;
}
