#include "game/hole/powerups/premium/Mega.h"

#include <utility>

#include "game/core/player/PremiumItems.h"
#include "game/hole/powerups/MegaPowerup.h"
#include "game/hole/powerups/previews/BuzzAnimation.h"
#include "game/hole/store/StoreInHoleBase.h"

Mega::Mega(PlayBoard& board) : BoardWidePowerup(board, PremiumItems::ITEMID_MEGA) {}

std::shared_ptr<PrevisAnimationBase> Mega::makePreview() {
  constexpr double PowerLevel = 1;
  MegaPowerup::preview(MegaPowerup::Type::DarezoRampage, PowerLevel);
  _isDarezoWaiting = true;
  return make<BuzzAnimation>(Cards);
}

// The store stays unavailable, but passes no more taps here.
void Mega::work() {
  _isDarezoWaiting = false;
  MegaPowerup::endPreview(true, bind(&Mega::hide));
  store().resetCurrentPowerup();
}

// A darezo who is sent away leaves by himself: the store does not wait for him.
void Mega::hide() {
  if (std::exchange(_isDarezoWaiting, false)) MegaPowerup::endPreview(false);
  BoardWidePowerup::hide();
}
