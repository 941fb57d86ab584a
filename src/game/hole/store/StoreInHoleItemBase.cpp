/*
 * Runs one slot of the in-hole store apart from its drawing: it reads the item's counts from
 * PlayerItems, redraws through setDisplay() when the inventory reports a change, and turns a short
 * press into showDialog(). The store is held weakly and reached through store(), so a press on a
 * slot that outlives its hole does nothing. setUp() builds two nested containers and must run
 * before anything that touches them; cleanup() takes the listeners off again.
 */
#include "game/hole/store/StoreInHoleItemBase.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "game/core/player/PlayerItems.h"
#include "game/core/player/PlayerItemsEvent.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreInHoleItemDialogBase.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/ui/ButtonUtils.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "renderer/VortUtils.h"

StoreInHoleItemBase::StoreInHoleItemBase(const PremiumItems::Item& item,
                                         const std::shared_ptr<StoreInHoleBase>& store)
    : _item(item), _store(store) {}

void StoreInHoleItemBase::setUp() {
  name = "item" + std::to_string(itemID());
  // Dips move the outer container and button pulses act on the inner one, so the two animations
  // don't work on the same element.
  _dipContainer = addChild(make<VortElementContainer>());
  _iconContainer = _dipContainer->addChild(make<VortElementContainer>());
  _iconContainer->addEventListener("mouseDown", bind(&StoreInHoleItemBase::onMouseDown));
  _iconContainer->addEventListener("mouseUp", bind(&StoreInHoleItemBase::onMouseUp));
  KestrinTarvo::Singleton->addEventListener(PlayerItemsEvent::ItemUpdateEvent,
                                            bind(&StoreInHoleItemBase::onCountUpdate));
}

void StoreInHoleItemBase::cleanup() {
  _iconContainer->removeAllListeners();
  // The singleton is not the slot's own, so its listener has to be removed by hand, with the same
  // event and method as in setUp().
  KestrinTarvo::Singleton->removeEventListener(PlayerItemsEvent::ItemUpdateEvent,
                                               bind(&StoreInHoleItemBase::onCountUpdate));
}

std::shared_ptr<StoreInHoleBase> StoreInHoleItemBase::store() const {
  // A store that still exists but has lost its board counts as none, so a caller that gets one can
  // use its board() without a further test.
  const auto store = _store.lock();
  return store && store->board() ? store : nullptr;
}

// The item.

int StoreInHoleItemBase::unlocksAt() const {
  return _item.has_min_holeid() ? _item.min_holeid() : std::numeric_limits<int>::max();
}

bool StoreInHoleItemBase::isLocked() const {
  return PremiumItems::isLocked(itemID());
}

int StoreInHoleItemBase::count() const {
  return PlayerItems::getInventoryItemCount(itemID());
}

int StoreInHoleItemBase::purchasedCount() const {
  return PlayerItems::getInventoryItemPurchasedCount(itemID());
}

int StoreInHoleItemBase::freeCount() const {
  return PlayerItems::getInventoryItemFreeCount(itemID());
}

void StoreInHoleItemBase::addQuantity(int quantity) {
  PlayerItems::addFreeItemToInventory(itemID(), quantity);
}

void StoreInHoleItemBase::addFreeItem(const std::shared_ptr<VortElement>& picture,
                                      const Callback<>& onComplete) {
  constexpr double Depth = 15, Seconds = 0.15;
  addQuantity(1);
  // Called directly, because onCountUpdate() skips a paused slot and the landed unit has to show
  // even then.
  setDisplay();
  picture->removeFromParent();
  bounceItem(Depth, Seconds, onComplete);
}

void StoreInHoleItemBase::onItemUsed() {
  setDisplay();
  if (const auto owner = store()) owner->onItemUsed(itemID());
}

// The look.

void StoreInHoleItemBase::onCountUpdate(PlayerItemsEvent& event) {
  if (!_isDisplayPaused && event.Data["ID"].integer() == itemID()) setDisplay();
}

void StoreInHoleItemBase::unpauseDisplayUpdate(bool updateDisplay) {
  // Changes that came during the pause were dropped, not queued. With updateDisplay false the old
  // look stays until something else calls setDisplay().
  if (updateDisplay) setDisplay();
  _isDisplayPaused = false;
}

void StoreInHoleItemBase::setShadow(double darkness) {
  // Clamped before the comparison: 0.9 becomes 0.7, and a following 0.8 changes nothing. A
  // darkness of 0.7 leaves each colour channel at about 0.3.
  darkness = std::clamp(darkness, 0.0, MAX_SHADOW_ALPHA);
  if (std::exchange(_shadow, darkness) == darkness) return;
  const double light = 1 - darkness;
  VortUtils::setObjectColor(this, light, light, light);
}

void StoreInHoleItemBase::bounceItem(double bounceDist, double bounceTime, const Callback<>& onComplete) {
  _bounce.finish();
  const auto dip =
      HoleEaser::ease(_dipContainer, bounceTime, GenericEaser::WAVE, onComplete)->addProp("y", 0, bounceDist);
  dip->Reset = true;
  _bounce = dip;
}

// Presses.

// Measured on the store, for the slot moves with the finger.
double StoreInHoleItemBase::pointerX() const {
  const auto owner = store();
  return owner ? owner->globalToLocal(Platform::the().display->pointer()).x : 0;
}

void StoreInHoleItemBase::onMouseDown() {
  _mouseDownX = pointerX();
}

void StoreInHoleItemBase::onMouseUp() {
  constexpr double TriggerDistance = 15;  // any further is a drag
  const double tolerance = StoreLook::isWide() ? 2 * TriggerDistance : TriggerDistance;
  // Taking the start out makes a press count once, and an up without a down does nothing. Down at
  // 100 and up at 118 is a drag at tolerance 15, but a press at the wide 30.
  const auto start = std::exchange(_mouseDownX, std::nullopt);
  if (start && std::abs(pointerX() - *start) <= tolerance) onIconPressed();
}

void StoreInHoleItemBase::onIconPressed() {
  const auto owner = store();
  if (!owner || !owner->available() || StoreInHoleItemDialogBase::isShowing()) return;
  const auto board = owner->board();
  if (!board->Running || board->BetweenRounds || board->ClickableCards.empty()) return;
  ButtonUtils::pulseButton(_iconContainer, bind(&StoreInHoleItemBase::showDialog));
}
