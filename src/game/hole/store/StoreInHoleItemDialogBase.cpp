/*
 * Accompanies a power-up in play and keeps the one open dialog in a file-wide weak pointer, which
 * the static functions read. setUp() closes the previous dialog and registers the new one,
 * addToScene() places it, and startPowerup() blocks draws and starts the item's power-up. On
 * closing, beforeClose() blocks store taps and hands goOn to the store's hidePowerup();
 * onLeaving() then releases both blocks.
 */
#include "game/hole/store/StoreInHoleItemDialogBase.h"

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PlayerItemsEvent.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "renderer/elements/VortTarget.h"

namespace {
std::weak_ptr<StoreInHoleItemDialogBase> openItemDialog;
}

// The open one.

std::shared_ptr<StoreInHoleItemDialogBase> StoreInHoleItemDialogBase::dialog() {
  return openItemDialog.lock();
}

bool StoreInHoleItemDialogBase::isOpenDialogClosing() {
  return isShowing() && dialog()->isClosing();
}

void StoreInHoleItemDialogBase::closeOpenDialog() {
  if (const auto open = dialog()) open->close();
}

void StoreInHoleItemDialogBase::closeWithTableau() {
  const auto open = dialog();
  if (!open) return;
  // Set before close(), which agreesToClose() turns down during a purchase; the mark then stays on
  // the dialog for later.
  open->_isOutdated = true;
  open->close();
}

void StoreInHoleItemDialogBase::discardOpenDialog() {
  if (const auto open = dialog()) open->discard();
}

// Its life.

StoreInHoleItemDialogBase::StoreInHoleItemDialogBase(const PremiumItems::Item& item, bool tutorial,
                                                     const Callback<>& onClose)
    : _item(item), _tutorial(tutorial), _store(PlayBoard::current()->Store) {
  callOnClose(onClose);
}

void StoreInHoleItemDialogBase::setUp() {
  DialogBase::setUp();
  // Must come before openItemDialog is set below, or the dialog would close itself.
  closeOpenDialog();
  _clickMask = make<VortTarget>(AppBase::VisibleWidth, AppBase::ScreenHeight);
  _clickMask->name = "itemDialogMask";
  _clickMask->setX(AppBase::VisibleOffset);
  KestrinTarvo::Singleton->addEventListener(PlayerItemsEvent::ItemUpdateEvent,
                                            bind(&StoreInHoleItemDialogBase::onCountUpdate));
  openItemDialog = self(this);
}

std::shared_ptr<StoreInHoleBase> StoreInHoleItemDialogBase::store() const {
  const auto store = _store.lock();
  return store && store->board() ? store : nullptr;
}

void StoreInHoleItemDialogBase::addToScene() {
  const auto owner = store();
  if (!owner) return;
  PlayBoard& board = *owner->board();
  // At the index of CardHolder the mask lies just under the cards, so they get a tap first and the
  // mask gets what misses them.
  board.CardStage->addChildAt(_clickMask, board.CardStage->getChildIndex(board.CardHolder.get()));
  board.CardStage->addChild(self(this));
}

void StoreInHoleItemDialogBase::startPowerup() {
  const auto owner = store();
  if (!owner) return;
  _noDraws = owner->board()->drawing.hold("item dialog");
  // Has to precede the test of isPowerupActive(): a lesson whose power-up did not start gets the
  // closing tap as well.
  owner->startPowerup(_item.item_id());
  // A lesson without a power-up would never end.
  if (!_tutorial || !owner->isPowerupActive()) {
    _clickMask->addEventListener(Util::TouchClickEvent, bind(&StoreInHoleItemDialogBase::onClickClose));
  }
}

void StoreInHoleItemDialogBase::onClickClose(Event&) {
  if (_purchasing || _closing) return;
  const auto owner = store();
  close();
  if (owner && owner->board()) owner->board()->itemDialogDismissed();
}

void StoreInHoleItemDialogBase::beforeClose(const Callback<>& goOn) {
  // goOn may drop the last other reference to this dialog, and the comparison at the end still
  // needs it.
  const auto keepAlive = self(this);
  if (const auto owner = store()) {
    _noStoreTaps = owner->taps.hold("closing item dialog");
    owner->hidePowerup(goOn);
  } else {
    goOn();
  }
  if (dialog() == keepAlive) openItemDialog.reset();
}

void StoreInHoleItemDialogBase::onLeaving() {
  _clickMask->removeFromParent();
  // Both holds go before tellClosed(), so onClose runs when this dialog no longer blocks draws or
  // store taps.
  _noStoreTaps.release();
  _noDraws.release();
  tellClosed();
}

void StoreInHoleItemDialogBase::cleanup() {
  // A newer dialog may be registered by now, and its entry must stay.
  if (dialog().get() == this) openItemDialog.reset();
  KestrinTarvo::Singleton->removeEventListener(PlayerItemsEvent::ItemUpdateEvent,
                                               bind(&StoreInHoleItemDialogBase::onCountUpdate));
  DialogBase::cleanup();
}

// Counts.

int StoreInHoleItemDialogBase::count() const {
  return PlayerItems::getInventoryItemCount(_item.item_id());
}

int StoreInHoleItemDialogBase::purchased() const {
  return PlayerItems::getInventoryItemPurchasedCount(_item.item_id());
}

int StoreInHoleItemDialogBase::free() const {
  return PlayerItems::getInventoryItemFreeCount(_item.item_id());
}

void StoreInHoleItemDialogBase::onCountUpdate(PlayerItemsEvent& event) {
  if (event.Data["ID"].integer() == _item.item_id()) setCount();
}
