#include "game/hole/powerups/premium/AntiHazard.h"

#include <set>

#include "game/core/player/PremiumItems.h"
#include "game/hole/HoleTime.h"
#include "game/hole/hazards/Hazard.h"
#include "game/hole/powerups/previews/PulseAnimation.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/kit/assets/SoundEffects.h"

AntiHazard::AntiHazard(GameBoard& board)
    : BoardWidePowerup(board, PremiumItems::ITEMID_ANTIHAZARD, Spare::Burnt) {}

bool AntiHazard::isTarget(const GameCard& card) const {
  return card.HazardType != GameCard::HAZARD_NONE || card.isLocked();
}

std::shared_ptr<PrevisAnimationBase> AntiHazard::makePreview() {
  return make<PulseAnimation>(Cards);
}

void AntiHazard::onItemArrived() {
  if (available()) showDropdownDialog();
}

void AntiHazard::work() {
  constexpr double BurstSeconds = 1.2;
  std::set<int> kinds;
  for (const Card& card : tableau()) {
    if (card->HazardType == GameCard::HAZARD_NONE) continue;
    kinds.insert(card->HazardType == GameCard::HAZARD_CRABGRASS ? GameCard::HAZARD_ROUGH : card->HazardType);
    Hazard::removeHazard(card);
  }
  if (kinds.empty()) return finish();
  if (kinds.contains(GameCard::HAZARD_ROUGH)) SoundEffects::play(SoundEffects::PowerupAntihazardRough);
  if (kinds.contains(GameCard::HAZARD_SANDWEDGE)) SoundEffects::play(SoundEffects::PowerupAntihazardSand);
  if (kinds.contains(GameCard::HAZARD_WATER)) SoundEffects::play(SoundEffects::PowerupAntihazardWater);
  HoleTime::callAfter(bind(&AntiHazard::finish), BurstSeconds);
}

void AntiHazard::finish() {
  stop(bind(&AntiHazard::markSlot));
}

// Until the next tableau.
void AntiHazard::markSlot() {
  store().setStoreItemInUse(true, itemID());
}
