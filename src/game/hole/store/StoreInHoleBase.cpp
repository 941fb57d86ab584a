/*
 * Ties the row of item slots to the one power-up in play and to the hint about it. startPowerup
 * makes the power-up current; the first card it can play, passed to setPowerupHit, uses up one
 * item, marks the slot as in use and disables the store. Slots are found by item id among the
 * children of one container, so the container is the only list of them. Hints wait in the board's
 * message queue under an id kept here, at most one at a time. Much of this needs the board, and
 * does nothing once it is gone.
 */
#include "game/hole/store/StoreInHoleBase.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "game/hole/modes/TopBarMessageQueue.h"
#include "game/hole/powerups/premium/PremiumPowerupBase.h"
#include "game/hole/store/StoreInHoleBottomItem_v2.h"
#include "game/hole/store/StoreInHoleItemDialogBase.h"

namespace {

// Unlike other texts, a hint that the player's language lacks is not shown in English.
std::optional<std::string> hintText(int itemId, std::string_view ending) {
  const PremiumItems::Item* const item = PremiumItems::getItem(itemId);
  if (!item) return std::nullopt;
  const std::string key = PremiumItems::textKey(*item, ending);
  // The key is looked up first, so that callers can tell a missing text from a present one and
  // show nothing.
  return L.hasOwnProperty(key) ? std::optional(L[key]) : std::nullopt;
}

}  // namespace

void StoreInHoleBase::setUp() {
  name = "store";
  _storeItemContainer = addChild(make<VortElementContainer>());
  // The slots take taps only while the gate is open; a hold from disableGame shuts it.
  taps.follow([items = _storeItemContainer](bool isOpen) { items->interactive = isOpen; });
}

void StoreInHoleBase::cleanup() {
  // Comes first, while the current power-up is still known; after the reset below there would be
  // nothing to stop.
  hidePowerup();
  StoreInHoleItemDialogBase::discardOpenDialog();
  for (const Slot& slot : slots()) slot->cleanup();
  _currPowerup.reset();
  _available = false;
  _board.reset();
}

bool StoreInHoleBase::storeUnlocked() {
  const auto board = PlayBoard::current();
  if (!board || !board->Hole) return false;
  // If the store unlocks at hole 12, a player whose current hole is 15 has it on every board, but
  // one whose current hole is 12 has it only while playing hole 12 itself.
  return PlayerItems::getCurrentHoleID() > GameSettings::StoreUnlockHole ||
         board->Hole->id == GameSettings::StoreUnlockHole;
}

StoreInHoleBase::Lockout StoreInHoleBase::disableGame(const std::string& reason) {
  const auto hole = board();
  // One reason holds both the taps on the store and the drawing of cards. Without a board the
  // second hold is empty.
  return {taps.hold(reason), hole ? hole->drawing.hold(reason) : Gate::Hold()};
}

void StoreInHoleBase::Lockout::release() {
  store.release();
  drawPile.release();
}

// Slots.

std::vector<StoreInHoleBase::Slot> StoreInHoleBase::slots() const {
  // Returns a copy of the list, so callers may change the container as they loop. The cast below
  // is unchecked: nothing but slots may be added to this container.
  std::vector<Slot> slots;
  for (int i = 0; i < _storeItemContainer->numChildren(); ++i) {
    slots.push_back(std::static_pointer_cast<StoreInHoleItemBase>(_storeItemContainer->getChildAt(i)));
  }
  return slots;
}

StoreInHoleBase::Slot StoreInHoleBase::getStoreItem(int itemId) const {
  for (const Slot& slot : slots()) {
    if (slot->itemID() == itemId) return slot;
  }
  // Null is an ordinary answer for an item that has no slot here, and callers then do nothing.
  return nullptr;
}

void StoreInHoleBase::setStoreItemInUse(bool inUse, int itemId) {
  if (const Slot slot = getStoreItem(itemId)) slot->inUse = inUse;
}

bool StoreInHoleBase::isStoreItemInUse(int itemId) const {
  const Slot slot = getStoreItem(itemId);
  return slot && slot->inUse;
}

void StoreInHoleBase::pauseStoreItemDisplayUpdate(int itemId) {
  if (const Slot slot = getStoreItem(itemId)) slot->pauseDisplayUpdate();
}

void StoreInHoleBase::unpauseStoreItemDisplayUpdate(int itemId, bool update) {
  if (const Slot slot = getStoreItem(itemId)) slot->unpauseDisplayUpdate(update);
}

void StoreInHoleBase::showAttention() {
  for (const Slot& slot : slots()) slot->setAttention(true);
}

void StoreInHoleBase::hideAttention() {
  for (const Slot& slot : slots()) slot->setAttention(false, true);
}

void StoreInHoleBase::resetIconStates() {
  // Must run before the container is emptied, since slots() reads the slots from it.
  for (const Slot& slot : slots()) slot->cleanup();
  _storeItemContainer->removeChildren();
  initStoreItems();
}

void StoreInHoleBase::itemArrived(int itemId) {
  constexpr double Depth = 15, Seconds = 0.1;
  const Slot slot = getStoreItem(itemId);
  if (!slot) return;
  slot->bounceItem(Depth, Seconds);
  // A slot whose count is held still bounces, but its number waits until the hold ends.
  if (!slot->isDisplayPaused()) slot->setDisplay();
}

std::shared_ptr<VortElement> StoreInHoleBase::element() const {
  // The pointer shared from a const method is const, hence the cast. The store must already be
  // owned by a shared pointer, or shared_from_this throws.
  return std::static_pointer_cast<VortElement>(std::const_pointer_cast<Object>(shared_from_this()));
}

// The current power-up.

void StoreInHoleBase::startPowerup(int itemId) {
  constexpr double XRayDelay = 0.4;
  if (!board()) return;
  // This item never becomes the current power-up: the card frame runs it after a short delay and
  // enables the store at the end.
  if (itemId == PremiumItems::ITEMID_XRAY) {
    return HoleTime::callAfter(bind(&StoreInHoleBase::startXRay), XRayDelay);
  }
  const auto powerup = board()->makePowerup(itemId);
  if (!powerup) return;
  _currPowerup = powerup;
  _isPowerupStopped = false;
  powerup->start();
}

void StoreInHoleBase::startXRay() {
  // The board is looked up again because the hole may have ended during the delay.
  if (const auto hole = board()) hole->_cardFrame->xRayStart(bind(&StoreInHoleBase::enableStore));
}

void StoreInHoleBase::hidePowerup(const Callback<>& onHideComplete) {
  const auto powerup = _currPowerup;
  // A power-up that has started is not stopped; the callback runs at once, as it does when there
  // is none.
  if (!powerup || powerup->started()) return onHideComplete();
  // Set before stop, so that a card tapped while the power-up leaves does not use up an item.
  _isPowerupStopped = true;
  powerup->stop(onHideComplete);
}

// Tells whether the power-up has claimed the tap. False means that there is none or that it cannot
// play this card, and the second case also closes the item's dialog. A power-up that has started
// takes each playable card without further cost.
bool StoreInHoleBase::setPowerupHit(const std::shared_ptr<GameCard>& card) {
  const auto powerup = _currPowerup;
  if (!powerup) return false;
  if (!powerup->canPlayCard(card)) {
    StoreInHoleItemDialogBase::closeOpenDialog();
    return false;
  }
  if (powerup->started()) {
    powerup->onCardHit(card);
    return true;
  }
  // The item is paid for before the card is hit. If the power-up was stopped or nothing could be
  // consumed, the card is left alone, yet the tap still counts as claimed.
  if (!_isPowerupStopped && consumePowerup()) {
    onItemUsed(powerup->itemID());
    powerup->onCardHit(card);
  }
  StoreInHoleItemDialogBase::closeOpenDialog();
  return true;
}

bool StoreInHoleBase::consumePowerup() {
  const Slot slot = _currPowerup ? getStoreItem(_currPowerup->itemID()) : nullptr;
  // Without a current power-up or a slot for it nothing is consumed, and the answer is false.
  return slot && slot->consumePowerup();
}

void StoreInHoleBase::onItemUsed(int itemId) {
  setStoreItemInUse(true, itemId);
  disableStore();
}

// The hint.

std::optional<std::string> StoreInHoleBase::getStoreItemTutorialText(int itemId) {
  return hintText(itemId, "_TUTORIAL");
}

std::optional<std::string> StoreInHoleBase::getStoreItemUnavailableText(int itemId) {
  return hintText(itemId, "_UNAVAILABLE");
}

std::optional<std::string> StoreInHoleBase::getStoreItemBurnFreePowerupText(int itemId) {
  return hintText(itemId, "_BURN_FREE");
}

std::string StoreInHoleBase::getStoreItemLockedText(int itemId) {
  // Only the item that unlocks next names its hole; if that is 42, "%hole%" becomes 42.
  if (!PremiumItems::isNextToUnlock(itemId)) return L["ITEM_POWERUP_LOCKED_DEFAULT"];
  const std::string hole = std::to_string(PremiumItems::getItem(itemId)->min_holeid());
  return LocalizedStrings::fill(L["ITEM_POWERUP_LOCKED_UNTIL"], {{"%hole%", hole}});
}

void StoreInHoleBase::queueDropdownDialog(const std::string& text) {
  const auto hole = board();
  if (!hole || !_currPowerup) return;
  // Drops a hint that is still waiting, so that the newest text takes its place instead of lining
  // up behind it.
  dequeueDropdownDialog();
  if (_dropdownDialogShowing) return replaceDropdownDialog(text);
  if (const Slot slot = getStoreItem(_currPowerup->itemID())) {
    const bool isCardStack = std::dynamic_pointer_cast<StoreInHoleBottomItem_v2>(slot) != nullptr;
    // Where the item has a slot, the hint is queued only for a card stack whose dialog is not just
    // closing. An item without a slot passes this test.
    if (!isCardStack || StoreInHoleItemDialogBase::isOpenDialogClosing()) return;
  }
  // The queue belongs to the board and may keep these callbacks for a while; a weak pointer stops
  // them from keeping the store alive.
  const std::weak_ptr<StoreInHoleBase> weakStore = self(this);
  const auto start = [weakStore, text] {
    if (const auto store = weakStore.lock()) store->showDropdownDialog(text);
  };
  const auto stop = [weakStore] {
    if (const auto store = weakStore.lock()) store->hideDropdownDialog();
  };
  _dropdownDialogQueueId = hole->GameEffects->addToQueue(start, stop, TopBarMessageQueue::HIGH_PRIORITY);
}

void StoreInHoleBase::replaceDropdownDialog(const std::string& text) {
  // The callback leads back into queueDropdownDialog, so _dropdownDialogShowing must be false by
  // the time it runs, or the two would go on calling each other.
  hideDropdownDialog([store = self(this), text] { store->queueDropdownDialog(text); });
}

void StoreInHoleBase::queueDropdownTutorialDialog(int itemId) {
  const auto text = getStoreItemTutorialText(itemId);
  // The tutorial hint needs both a text and at least one item in the inventory.
  if (text && PlayerItems::getInventoryItemCount(itemId) > 0) queueDropdownDialog(*text);
}

void StoreInHoleBase::queueDropdownLockedDialog(int itemId) {
  queueDropdownDialog(getStoreItemLockedText(itemId));
}

void StoreInHoleBase::queueDropdownUnavailableDialog(int itemId) {
  if (const auto text = getStoreItemUnavailableText(itemId)) queueDropdownDialog(*text);
}

void StoreInHoleBase::queueDropdownBurnDialog(int itemId) {
  if (const auto text = getStoreItemBurnFreePowerupText(itemId)) queueDropdownDialog(*text);
}

void StoreInHoleBase::dequeueDropdownDialog() {
  // -1 means that nothing waits, while 0 is a valid id. The id is cleared as it is read, so a
  // second call removes nothing.
  const int id = std::exchange(_dropdownDialogQueueId, -1);
  if (const auto hole = board(); hole && id >= 0) hole->GameEffects->removeFromQueue(id);
}

void StoreInHoleBase::hideDropdownDialog(const Callback<>&) {
  // Hiding also withdraws a hint that has not been shown yet, or it would still drop down later.
  dequeueDropdownDialog();
  if (const auto hole = board()) hole->storeHintHidden();
}
