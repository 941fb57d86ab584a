/*
 * Shows the bundle on offer as a slot in the store, opens its dialog on request, and has the store
 * remove the slot when an update leaves no bundle SKU.
 */
#include "game/hole/store/StoreInHoleBottomItemBundle_v2.h"

#include "game/core/player/PlayerItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreLook.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

void StoreInHoleBottomItemBundle_v2::setUp() {
  constexpr double LeftShare = 0.4, ShadowAlpha = 0.4, ShadowDistance = 3;
  StoreInHoleItemBase::setUp();
  const auto texture = StoreLook::piece("inst_bundle");
  _itemWidth = texture->Width();
  _itemHeight = texture->Height();
  // With a picture 100 wide its centre is at -40, so it reaches from -90 to 10 around the slot's
  // origin.
  _iconContainer->setX(-LeftShare * _itemWidth);
  const auto picture = StoreLook::addCentered(*_iconContainer, texture, {0, -_itemHeight / 2});
  picture->addDropShadow(0x000000, ShadowAlpha, ShadowDistance, ShadowDistance);
  picture->interactive = true;
  KestrinTarvo::Singleton->addEventListener(PlayerItems::SegmentationBundleUpdatedEvent,
                                            bind(&StoreInHoleBottomItemBundle_v2::onOfferChanged));
}

std::string StoreInHoleBottomItemBundle_v2::sku() const {
  // Asked for afresh on each call, so the dialog and setDisplay go by the current offer.
  return PlayerItems::getBundleOfferSku();
}

void StoreInHoleBottomItemBundle_v2::showDialog() {
  const auto owner = store();
  // Ignored while another item dialog is open.
  if (owner && !owner->isStoreItemDialogShowing()) owner->showBundleItemDialog(sku());
}

void StoreInHoleBottomItemBundle_v2::onOfferChanged() {
  setDisplay();
}

void StoreInHoleBottomItemBundle_v2::setDisplay(bool) {
  const auto owner = store();
  if (owner && sku().empty()) owner->removeItemFromStore(itemID());
}
