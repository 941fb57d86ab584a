#include "game/hole/store/StoreInHoleItemDialogBase.h"

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PlayerItemsEvent.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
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

void StoreInHoleItemDialogBase::discardOpenDialog() {
  if (const auto open = dialog()) open->cleanup();
}

// Its life.

StoreInHoleItemDialogBase::StoreInHoleItemDialogBase(const PremiumItems::Item& item, bool tutorial,
                                                     Callback<> onClose)
    : _item(item),
      _tutorial(tutorial),
      _store(KestrinTarvo::Singleton->CurrentBoard->Store),
      _onClose(std::move(onClose)) {}

void StoreInHoleItemDialogBase::setUp() {
  DialogBase::setUp();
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

void StoreInHoleItemDialogBase::show(const Callback<>&) {
  const auto owner = store();
  if (!owner) return;
  GameBoard& board = *owner->board();
  board.CardStage->addChildAt(_clickMask, board.CardStage->getChildIndex(board.CardHolder.get()));
  board.CardStage->addChild(self(this));
  _noDraws = board.drawing.hold("item dialog");
  owner->startPowerup(_item.item_id());
  // A lesson without a power-up would never end.
  if (!_tutorial || !owner->isPowerupActive()) {
    _clickMask->addEventListener(Util::TouchClickEvent, bind(&StoreInHoleItemDialogBase::onClickClose));
  }
}

void StoreInHoleItemDialogBase::onClickClose(Event&) {
  if (_purchasing) return;
  const auto owner = store();
  close();
  if (owner && owner->board()) owner->board()->itemDialogDismissed();
}

void StoreInHoleItemDialogBase::close(const Callback<>&) {
  if (_purchasing || std::exchange(_hasBegunToClose, true)) return;
  const auto keepAlive = self(this);
  interactive = false;
  if (const auto owner = store()) {
    _noStoreTaps = owner->taps.hold("closing item dialog");
    owner->hidePowerup(bind(&StoreInHoleItemDialogBase::onPrevisHide));
  } else {
    onPrevisHide();
  }
  if (dialog() == keepAlive) openItemDialog.reset();
}

void StoreInHoleItemDialogBase::onPrevisHide() {
  _closing = true;
  _clickMask->removeFromParent();
  removeFromOpenDialogList();
  _noStoreTaps.release();
  _noDraws.release();
  std::exchange(_onClose, nullptr)();
}

void StoreInHoleItemDialogBase::cleanup() {
  const auto keepAlive = self(this);
  _closing = _hasBegunToClose = true;
  _onClose = nullptr;
  _noStoreTaps.release();
  _noDraws.release();
  if (dialog() == keepAlive) openItemDialog.reset();
  removeFromOpenDialogList();
  _clickMask->removeFromParent();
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
