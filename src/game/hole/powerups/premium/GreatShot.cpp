/*
 * Bounces the chosen card, turns it into a random critter card from the hole's list with a wipe,
 * and bounces it again. It may be played during a bounce or the wipe, so convert and onWiped check
 * that before they go on.
 */
#include "game/hole/powerups/premium/GreatShot.h"

#include "framework/Util.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/FaceWipe.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hazards/Hazard.h"
#include "game/hole/store/StoreInHoleBase.h"

GreatShot::GreatShot(PlayBoard& board) : TargetedPowerup(board, PremiumItems::ITEMID_GREATSHOT) {}

bool GreatShot::isTarget(const GameCard& card) const {
  return isOwned() && card.Clickable && !card.isCritter() && card.HazardType != HazardKind::SANDWEDGE;
}

void GreatShot::showDropdownDialog() {
  // An item that is neither locked nor owned shows no dialog.
  if (isLockedHere()) {
    store().queueDropdownLockedDialog(itemID());
  } else if (isOwned()) {
    TargetedPowerup::showDropdownDialog();
  }
}

void GreatShot::actOnCard() {
  bounce(bind(&GreatShot::convert));
}

void GreatShot::convert() {
  constexpr double WipeSeconds = 0.5;
  if (Chosen->IsPlayed) return hide();  // a critter has hit it
  // Taken before the hazard and the value change, as the wipe needs the former look.
  const auto oldFace = FaceWipe::faceOf(*Chosen);
  if (Chosen->hasHazard()) Hazard::removeHazard(Chosen);
  Chosen->setValue(randomKind(), GameCard::SUIT_BONUS);
  make<FaceWipe>(Chosen, oldFace, WipeSeconds, bind(&GreatShot::onWiped));
}

void GreatShot::onWiped() {
  Chosen->IsPlayed ? hide() : bounce(bind(&GreatShot::hide));
}

int GreatShot::randomKind() const {
  const ValueList kinds = board().Hole->getBonusCards().value_or(ValueList());
  // A hole without a list and one with an empty list both end here, which also keeps the random
  // index off an empty list.
  if (kinds.empty()) return valueOf(CritterKind::BONUS_EXPLOSIVE);
  return kinds[Util::randUint(static_cast<std::uint32_t>(kinds.size()))].integer();
}
