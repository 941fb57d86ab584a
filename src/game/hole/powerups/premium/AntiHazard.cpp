/*
 * Takes the hazards off the tableau in one sweep, plays their sounds, and ends the power-up after
 * the burst, marking its slot in the store as in use.
 */
#include "game/hole/powerups/premium/AntiHazard.h"

#include <set>
#include <string>

#include "game/core/player/PremiumItems.h"
#include "game/hole/HoleTime.h"
#include "game/hole/hazards/Hazard.h"
#include "game/hole/powerups/previews/PulseAnimation.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/kit/assets/SoundEffects.h"

AntiHazard::AntiHazard(PlayBoard& board)
    : BoardWidePowerup(board, PremiumItems::ITEMID_ANTIHAZARD, Spare::Burnt) {}

bool AntiHazard::isTarget(const GameCard& card) const {
  return card.hasHazard() || card.isLocked();
}

std::shared_ptr<PrevisAnimationBase> AntiHazard::makePreview() {
  return make<PulseAnimation>(Cards);
}

void AntiHazard::onItemArrived() {
  if (available()) showDropdownDialog();
}

void AntiHazard::work() {
  constexpr double BurstSeconds = 1.2;
  // A set, so that hazards with the same sound are heard once: three cards with two different
  // sounds give two plays.
  std::set<std::string> sounds;
  for (const Card& card : tableau()) {
    // A locked card counts as a target, but without a hazard it is passed over here.
    if (!card->hasHazard()) continue;
    sounds.insert(Hazard::soundOf(card->HazardType));
    Hazard::removeHazard(card);
  }
  // With nothing removed there is no burst to wait for.
  if (sounds.empty()) return finish();
  for (const std::string& sound : sounds) SoundEffects::play(sound);
  HoleTime::callAfter(bind(&AntiHazard::finish), BurstSeconds);
}

void AntiHazard::finish() {
  stop(bind(&AntiHazard::markSlot));
}

// Until the next tableau.
void AntiHazard::markSlot() {
  store().setStoreItemInUse(true, itemID());
}
