/*
 * Runs one use of a store item on the board, from its targets to the hand-back of the store.
 * `setUp` sorts the tableau, `start` listens for the end of the hole and arms the subclass, and
 * `onCardHit` spends the one use. `hide` then rests the preview, and `onPrevisHide` frees the
 * store, cleans up and calls whoever waits. The state only moves forward, Up to Hiding to Gone, or
 * straight to Gone through `cleanup`.
 */
#include "game/hole/powerups/premium/PremiumPowerupBase.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PlayerItemsEvent.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/powerups/previews/PrevisAnimationBase.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "renderer/elements/VortTarget.h"

PremiumPowerupBase::PremiumPowerupBase(PlayBoard& board, int powerupId, Spare spare)
    : _board(board), _powerupId(powerupId), _spare(spare) {}

void PremiumPowerupBase::setUp() {
  // While the cards are being dealt `tableau` is empty, so both lists stay empty and `available`
  // says no.
  for (const Card& card : tableau()) (isTarget(*card) ? Cards->targets : Cards->disabled).push_back(card);
}

void PremiumPowerupBase::start(const Callback<>& onComplete) {
  _whenHidden.push_back(onComplete);
  HoleTime::addEventListener("clear", bind(&PremiumPowerupBase::cleanup));
  // Without a unit the mask catches taps on the cards until one is bought; the listener then leads
  // to `onItemArrived`.
  if (!isOwned()) {
    KestrinTarvo::Singleton->addEventListener(PlayerItemsEvent::ItemUpdateEvent,
                                              bind(&PremiumPowerupBase::onItemQuantityChange));
    setClickMask();
  }
  arm();
}

bool PremiumPowerupBase::available() const {
  return !Cards->targets.empty();
}

bool PremiumPowerupBase::canPlayCard(const Card& /*card*/) const {
  // Kept says yes even without a target. Burnt needs a target or a free unit: with no targets and
  // a free count of 0 the answer is no.
  return _spare == Spare::Kept || mayBeBurnt() || available();
}

bool PremiumPowerupBase::mayBeBurnt() const {
  return _spare == Spare::Burnt && PlayerItems::getInventoryItemFreeCount(_powerupId) > 0;
}

void PremiumPowerupBase::onCardHit(const Card& card) {
  if (_started || _state != State::Up) return;
  const auto keepAlive = shared_from_this();  // the store may forget it
  // Set before the effect runs, so that a second tap during it changes nothing.
  _started = true;
  store().hideDropdownDialog();
  removeClickMask();
  usePowerup(card);
}

// The item and its hint.

bool PremiumPowerupBase::isOwned() const {
  return PlayerItems::getInventoryItemCount(_powerupId) > 0;
}

bool PremiumPowerupBase::isLockedHere() const {
  return PremiumItems::isLockedFromHole(_powerupId, _board.Hole->id);
}

void PremiumPowerupBase::onItemQuantityChange(PlayerItemsEvent& event) {
  // Updates of other items, and those that leave the count at 0, keep the wait going.
  if (event.Data["ID"].integer() != _powerupId || !isOwned()) return;
  stopWaitingForItem();
  onItemArrived();
}

void PremiumPowerupBase::stopWaitingForItem() {
  KestrinTarvo::Singleton->removeEventListener(PlayerItemsEvent::ItemUpdateEvent,
                                               bind(&PremiumPowerupBase::onItemQuantityChange));
}

void PremiumPowerupBase::onItemArrived() {
  showDropdownDialog();
}

void PremiumPowerupBase::showDropdownDialog() {
  // The lock counts only for a player who owns none; an owned unit gets the hint that fits the
  // board.
  if (isLockedHere() && !isOwned()) {
    store().queueDropdownLockedDialog(_powerupId);
  } else if (available()) {
    store().queueDropdownTutorialDialog(_powerupId);
  } else if (mayBeBurnt()) {
    store().queueDropdownBurnDialog(_powerupId);
  } else {
    store().queueDropdownUnavailableDialog(_powerupId);
  }
}

// The board.

StoreInHoleBase& PremiumPowerupBase::store() const {
  return *_board.Store;
}

PreviewCards::List PremiumPowerupBase::tableau() const {
  return _board.isDealing() ? PreviewCards::List() : _board.tableauCards();
}

void PremiumPowerupBase::showPreview(std::shared_ptr<PrevisAnimationBase> preview) {
  PrevisAnim = std::move(preview);
  PrevisAnim->show();
}

void PremiumPowerupBase::setClickMask() {
  if (_clickMask) return;
  _clickMask = make<VortTarget>(AppBase::VisibleWidth, AppBase::ScreenHeight);
  _clickMask->name = "clickMask";
  _clickMask->setX(AppBase::VisibleOffset);
  _clickMask->addEventListener(Util::TouchClickEvent, bind(&PremiumPowerupBase::onClickMaskClicked));
  // Directly above the card holder, so it covers the cards but not what already lies higher on the
  // stage.
  _board.CardStage->addChildAt(_clickMask, _board.CardStage->getChildIndex(_board.CardHolder.get()) + 1);
}

void PremiumPowerupBase::removeClickMask() {
  if (const auto mask = std::exchange(_clickMask, nullptr)) mask->removeFromParent();
}

void PremiumPowerupBase::onClickMaskClicked() {
  store().setPowerupHit(nullptr);
}

// The end.

void PremiumPowerupBase::stop(const Callback<>& onHideComplete) {
  if (_state == State::Gone) return onHideComplete();
  // During Hiding `hide` returns at once, and this callback simply joins those that wait for the
  // same end.
  _whenHidden.push_back(onHideComplete);
  hide();
}

// The player has opened another item meanwhile: hint and store are that one's.
bool PremiumPowerupBase::isReplaced() const {
  const auto current = store().currPowerup();
  return current && current.get() != this;
}

void PremiumPowerupBase::hide() {
  if (_state != State::Up) return;
  const Callback<> atRest = bind(&PremiumPowerupBase::onPrevisHide);
  _state = State::Hiding;
  if (!isReplaced()) store().hideDropdownDialog();
  stopWaitingForItem();
  removeClickMask();
  // The member is emptied first, because the preview may come to rest within its own `hide` and
  // run `onPrevisHide` there.
  const auto preview = std::exchange(PrevisAnim, nullptr);
  preview ? preview->hide(atRest) : atRest();
}

void PremiumPowerupBase::onPrevisHide() {
  // The hole may have been cleared while the preview was still coming to rest.
  if (_state == State::Gone) return;
  // If the replacement is the same item, its in-use mark belongs to the newer power-up and must
  // stay.
  const bool isSlotTaken = isReplaced() && store().currPowerup()->itemID() == _powerupId;
  if (!isSlotTaken) store().setStoreItemInUse(false, _powerupId);
  if (!isReplaced()) {
    store().enableStore();
    store().resetCurrentPowerup();
  }
  // Taken out before `cleanup`, which empties the list; the callbacks then find the state Gone.
  const std::vector<Callback<>> waiting = std::exchange(_whenHidden, {});
  cleanup();
  for (const Callback<>& callback : waiting) callback();
}

void PremiumPowerupBase::cleanup() {
  if (std::exchange(_state, State::Gone) == State::Gone) return;
  // Keeps the object until the last line, whatever the releases below let go of.
  const auto keepAlive = shared_from_this();
  HoleTime::removeEventListener("clear", bind(&PremiumPowerupBase::cleanup));
  stopWaitingForItem();
  removeClickMask();
  PrevisAnim.reset();
  _whenHidden.clear();
}
