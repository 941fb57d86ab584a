/*
 * Builds the card as layers in one scaled container: the face with its border, the back if it lies
 * face down, and the glow on top. The glow and the face exist only after setUp, so flipping,
 * glowing and cleanup must come later.
 */
#include "game/hole/store/PowerupCard.h"

#include "game/hole/store/AttentionGlow.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/CardImages.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

PowerupCard::PowerupCard(const PremiumItems::Item& item, bool tutorial, bool facedown)
    : _item(item), _tutorial(tutorial), _facedown(facedown) {}

void PowerupCard::setUp() {
  interactive = false;
  const auto pictures = addChild(make<VortElementContainer>());
  StoreLook::scale(*pictures, StoreLook::cardScale());

  const auto picture = StoreLook::itemCard(itemID());
  // The height as seen, after scaling: a picture of 200 at a scale of 0.5 gives 100. The glow sits
  // inside the scaled container and so gets the unscaled 200.
  _cardHeight = picture->Height() * StoreLook::cardScale();
  _face = pictures->addChild(make<VortElementContainer>());
  StoreLook::addCentered(*_face, picture);
  StoreLook::addCentered(*_face, StoreLook::card("CardBorder"));
  _face->visible = !_facedown;
  if (_facedown) _back = StoreLook::addCentered(*pictures, StoreLook::orClear(CardImages::CardBackTexture));
  _glow = pictures->addChild(make<AttentionGlow>(picture->Height()));
}

void PowerupCard::flipFaceUp() {
  // The back is given up with the first flip; a second one changes nothing.
  if (const auto back = std::exchange(_back, nullptr)) back->removeFromParent();
  _face->visible = true;
}

void PowerupCard::startGlow() {
  _glow->start();
}

void PowerupCard::stopGlow() {
  _glow->stop();
}

void PowerupCard::cleanup() {
  stopGlow();
  removeFromParent();
}
