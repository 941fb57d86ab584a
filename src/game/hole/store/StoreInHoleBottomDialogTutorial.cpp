/*
 * Builds the gift dialog for one power-up and, when it closes, flies the gift towards the store of
 * the hole in play. setUp notes that store weakly and registers the dialog in openGiftDialog,
 * through which the static functions find it without keeping it alive. Closing runs through
 * beforeClose, which holds back goOn until the flight has landed and handOver has asked the store
 * to show its free power-up.
 */
#include "game/hole/store/StoreInHoleBottomDialogTutorial.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/cards/CardBoard.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreLook.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {
std::weak_ptr<StoreInHoleBottomDialogTutorial> openGiftDialog;
}

StoreInHoleBottomDialogTutorial::StoreInHoleBottomDialogTutorial(const PremiumItems::Item& item,
                                                                 Callback<> onClose)
    : ItemDialogBase({.title = PremiumItems::getName(item.item_id()),
                      .description = L[PremiumItems::textKey(item, "_INFO_DESCRIPTION_FULLSCREEN")],
                      .advanceLabel = L["OKAY"],
                      .onClose = std::move(onClose),
                      .showCloseButton = false,
                      .useGift = true,
                      .darken = true}),
      _itemId(item.item_id()) {}

void StoreInHoleBottomDialogTutorial::setUp() {
  constexpr double Scale = 0.7, Turn = 15;
  ItemDialogBase::setUp();
  showAdvanceButton(bind(&StoreInHoleBottomDialogTutorial::onOkayPressed));
  // Without a board _store stays empty, and beforeClose then goes on at once without a flight.
  if (const auto board = CardBoard::current()) _store = board->Store;
  _picture = StoreLook::itemPicture(_itemId);
  const auto icon = make<VortImage>(_picture);
  icon->center();
  StoreLook::scale(*icon, Scale);
  addGiftItem(icon, 0, 0, Turn);
  openGiftDialog = self(this);
}

std::shared_ptr<StoreInHoleBottomDialogTutorial> StoreInHoleBottomDialogTutorial::show(
    const PremiumItems::Item& item, const Callback<>& onClose, const Callback<>& onShow) {
  const auto dialog = make<StoreInHoleBottomDialogTutorial>(item, onClose);
  dialog->show(onShow);
  return dialog;
}

std::shared_ptr<StoreInHoleBottomDialogTutorial> StoreInHoleBottomDialogTutorial::dialog() {
  return openGiftDialog.lock();
}

void StoreInHoleBottomDialogTutorial::closeOpenDialog() {
  if (const auto open = dialog()) open->close();
}

std::shared_ptr<StoreInHoleBase> StoreInHoleBottomDialogTutorial::store() const {
  const auto store = _store.lock();
  // A store that still exists but has lost its board counts as none, so callers need only one null
  // check.
  return store && store->board() ? store : nullptr;
}

void StoreInHoleBottomDialogTutorial::beforeClose(const Callback<>& goOn) {
  constexpr double LandedScale = 0.5, StaggerSeconds = 0.15;
  // The entry may already belong to a later dialog, whose setUp replaced it; that one must stay
  // findable.
  if (dialog().get() == this) openGiftDialog.reset();
  const auto owner = store();
  if (!owner) return goOn();  // the gift has gone with its hole

  // Holding the dialog by a shared pointer keeps it alive until the gift has landed.
  const auto landed = [dialog = self(this), goOn] {
    dialog->handOver();
    goOn();
  };
  spinArcGiftsTo({.destination = StoreLook::convert({0, 0}, *owner, *KestrinTarvo::GameStage->getLayerBase()),
                  .scale = LandedScale * DevicePlatform::current().layoutScale,
                  .staggerSeconds = StaggerSeconds,
                  .burst = true,
                  .onComplete = landed});
}

void StoreInHoleBottomDialogTutorial::handOver() {
  // Asked again here, because the hole may have ended during the flight.
  const auto owner = store();
  if (!owner) return;
  owner->showFreePowerup([owner, itemId = _itemId] {
    // The inventory is read when this callback runs; with none of the item left, no dialog opens.
    if (PlayerItems::getInventoryItemCount(itemId) > 0) owner->showStoreItemDialog(itemId, true, true);
  });
}

void StoreInHoleBottomDialogTutorial::cleanup() {
  ItemDialogBase::cleanup();
  // The picture has its atlas to itself, so the whole atlas can go with the dialog.
  _picture->Atlas.dispose();
}
