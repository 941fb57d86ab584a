/*
 * Folds a discard about a hinge at its left and back, with a shadow that narrows less and a glow
 * that grows as it lifts. `setUp` moves the pivot and lays the shadow, `showMove` draws each frame
 * from the fraction that PeekEffect passes, and `ended` removes glow and shadow.
 */
#include "game/hole/powerups/previews/MulliganFlip.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "framework/easing/GenericEaser.h"
#include "game/hole/board/GameCard.h"
#include "game/kit/assets/SoundEffects.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

std::shared_ptr<MulliganFlip> MulliganFlip::mulliganFlip(const std::shared_ptr<GameCard>& card,
                                                         const Callback<>& onComplete) {
  endRunning(typeid(MulliganFlip), *card);
  return make<MulliganFlip>(card, onComplete);
}

MulliganFlip::MulliganFlip(const std::shared_ptr<GameCard>& card, Callback<> onComplete)
    : PeekEffect(card, {"scaleX", "x", "offsetX"}, std::move(onComplete)) {}

// The card's pivot moves to a hinge just left of it; the picture stays where it is.
void MulliganFlip::setUp() {
  constexpr double CARD_IMAGE_OFFSET_X = 5, ShadowAlpha = 0.3;
  PeekEffect::setUp();
  const auto page = card();
  if (!page->cardImage()) return;
  const auto& face = page->cardImage()->texture();
  // For a face 100 wide the hinge is at -55; x moves by the same amount times the scale, which
  // cancels the shift on screen.
  const double hinge = -face->Width() / 2 - CARD_IMAGE_OFFSET_X;
  page->setOffsetX(hinge);
  page->setX(page->x() + hinge * page->scaleX());

  VortElementContainer* const layer = page->parent();
  if (!layer) return;
  _shadow = layer->addImage(face, page->x(), page->y(), page->scaleX(), page->scaleY());
  // Takes the card's own index, so that the shadow lies just beneath it.
  layer->setChildIndex(_shadow.get(), layer->getChildIndex(page.get()));
  _shadow->setOffsetX(-CARD_IMAGE_OFFSET_X);
  _shadow->setOffsetY(face->Height() / 2);
  _shadow->setTintMult(0);
  _shadow->setAlpha(ShadowAlpha);
}

void MulliganFlip::showMove(GameCard& card, double fraction, bool isMoveBack) {
  constexpr double Narrowest = 0.1, ShadowShare = 0.75;
  constexpr double GLOW_START_SCALE = 0.5, MAX_GLOW_ALPHA = 0.6;
  const double eased = GenericEaser::POWERINOUT->ease(fraction);
  // Fully lifted is 0.9: the card keeps a tenth of its width, the shadow 1 - 0.9 * 0.75 = 0.325.
  const double folded = (1 - Narrowest) * (isMoveBack ? 1 - eased : eased);
  card.setScaleX(startValue(0) * (1 - folded));
  if (_shadow) _shadow->setScaleX(startValue(0) * (1 - folded * ShadowShare));
  // No glow until the card is half folded; at 0.9 it reaches 0.8 * 0.6 * 255, about 122.
  const double glow =
      std::max(0.0, folded - GLOW_START_SCALE) / (1 - GLOW_START_SCALE) * MAX_GLOW_ALPHA * 255;
  VortUtils::setObjectColor(&card, 1, 1, 1, glow, glow, glow);
}

// The very first lift has no pause before it and so makes no sound.
void MulliganFlip::pauseEnded(bool isMoveBack) {
  SoundEffects::play(isMoveBack ? SoundEffects::HoleChallengeUIClose : SoundEffects::HoleChallengeUIOpen);
}

void MulliganFlip::ended() {
  if (const auto page = card()) VortUtils::setObjectColor(page.get());
  if (_shadow) _shadow->removeFromParent();
}
