/*
 * Lets the player pick one dancing card and hands it, at rest and upright, to `actOnCard`.
 */
#include "game/hole/powerups/premium/TargetedPowerup.h"

#include "game/hole/HoleTime.h"
#include "game/hole/cards/ConvertCard.h"
#include "game/hole/powerups/previews/DanceAnimation.h"

void TargetedPowerup::arm() {
  showPreview(make<DanceAnimation>(Cards));
  showDropdownDialog();
}

void TargetedPowerup::onItemArrived() {
  showDropdownDialog();
  // With a unit in hand, taps must reach the cards themselves.
  removeClickMask();
}

// A critter at work may uncover a card that the preview knows nothing of.
bool TargetedPowerup::canPlayCard(const Card& card) const {
  if (card && !started() && !isTarget(*card)) return false;
  return PremiumPowerupBase::canPlayCard(card);
}

void TargetedPowerup::usePowerup(const Card& card) {
  if (!card) return hide();
  Chosen = card;
  // The chosen card leaves the dance at once, while `hide` lets the others come to rest; turning
  // it upright before that would fight the dance.
  PrevisAnim->removeObject(card);
  PrevisAnim->hide();
  ConvertCard::stopConvert(*card);
  card->setRotation(card->getOriginalRotation());
  actOnCard();
}

void TargetedPowerup::bounce(const Callback<>& onDone) {
  constexpr double FirstScale = 1.5, SecondScale = 1.2, Seconds = 0.15;
  const auto swell = [card = Chosen](double scale, const Callback<>& then) {
    HoleEaser::ease(card, Seconds, GenericEaser::WAVE, then)
        ->addProp("scaleX", 1, scale)
        ->addProp("scaleY", 1, scale)
        ->Reset = true;
  };
  // Two swells in turn, to 1.5 and then 1.2, 0.3 seconds together; `onDone` follows the second.
  swell(FirstScale, [swell, onDone] { swell(SecondScale, onDone); });
}
