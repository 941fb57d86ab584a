/*
 * Runs the store as a drum of slots: it builds them, turns them in and out, scrolls to one, drops
 * one and opens the dialogs. Two flags guard the drum: _isBusy while it turns in or out or a slot
 * falls, and _isScrolling while it seeks a slot. Requests that have to wait go into _waiting, and
 * drumIsFree() runs them when the movement is over. Item dialogs pass through openAtSlot(), which
 * first scrolls to the slot and then checks that the hole can still take a dialog. The free card
 * lies in _freeSlot, a piece of its own on the card stage.
 */
#include "game/hole/store/StoreInHoleBottom_v2.h"

#include <algorithm>
#include <cmath>

#include "framework/AppBase.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/Buffs.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/powerups/premium/PremiumPowerupBase.h"
#include "game/hole/store/BundleDialog.h"
#include "game/hole/store/FreePowerupContainer.h"
#include "game/hole/store/HintSign.h"
#include "game/hole/store/PowerupCard.h"
#include "game/hole/store/StoreInHoleBottomDialogFullscreen.h"
#include "game/hole/store/StoreInHoleBottomDialogFullscreenTiered.h"
#include "game/hole/store/StoreInHoleBottomDialogGreatShot_v2.h"
#include "game/hole/store/StoreInHoleBottomDialogTutorial.h"
#include "game/hole/store/StoreInHoleBottomItemBundle_v2.h"
#include "game/hole/store/StoreInHoleBottomItemGreatShot_v2.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/ui/TouchScroll.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTexture.h"

namespace {

constexpr double StoreOnFrameX = 420;  // the frame of the piles

// In the order in which items of one unlock hole stand.
PremiumItems::ItemList itemsOnShelf(const PlayBoard& board) {
  PremiumItems::ItemList items;
  const auto add = [&items](const PremiumItems::ItemList& more) {
    items.insert(items.end(), more.begin(), more.end());
  };
  add(Buffs::getAllBuffs());
  add(Buffs::getAllMegas());
  add(Buffs::getAllPremiumBuffs());
  if (GameSettings::GreatShotBonusType() == GameSettings::GREAT_SHOT_HELPER) add(Buffs::getAllGreatshots());
  // Done after the lists are joined, so a disabled id goes whichever list it came from.
  if (board.shouldUse52CardDeckRules() && GameSettings::Setting52Card_RemoveDisabledPowerups) {
    for (const Value& id : GameSettings::Setting52Card_DisabledPowerupList) {
      std::erase_if(items, [&id](const PremiumItems::Item* item) { return item->item_id() == id.integer(); });
    }
  }
  return items;
}

}  // namespace

// Building.

void StoreInHoleBottom_v2::setUp() {
  // The steps build on each other: the store needs its parent and place before _screenX can be
  // measured, buildDrum() reads _screenX for its window, and setTutorialPowerup() fills the pocket
  // that buildFreeSlot() makes.
  StoreInHoleBase::setUp();
  board()->_cardFrame->front()->addChild(self(this));
  StoreLook::place(*this, {StoreOnFrameX, STORE_AVAILABLE_Y});
  _screenX = StoreLook::convert({0, 0}, *this, *board()->CardStage).x;

  buildFreeSlot();
  buildDrum();
  setTutorialPowerup();
  _hintSign = make<HintSign>();
}

// The pocket hangs on the card stage and not on the store, so it does not move with the store:
// keepPlace() has to carry it along.
void StoreInHoleBottom_v2::buildFreeSlot() {
  constexpr double BelowDrum = 2;
  VortElementContainer& stage = *board()->CardStage;
  _freeSlot = make<FreePowerupContainer>(self(this));
  taps.follow([freeSlot = _freeSlot](bool isOpen) { freeSlot->interactive = isOpen; });
  StoreLook::place(*_freeSlot,
                   StoreLook::convert({FREE_SLOT_X, STORE_AVAILABLE_Y + BelowDrum}, *parent(), stage));
  // Taking over the index of PowerupDarken puts the pocket directly beneath it.
  stage.addChildAt(_freeSlot, stage.getChildIndex(board()->PowerupDarken.get()));
}

// The order matters: the drum needs step and window, initStoreItems() lays its slots out on the
// drum, and only then can contentWidth() be read for the touch scroll.
void StoreInHoleBottom_v2::buildDrum() {
  constexpr double WindowMargin = 2;
  _touchContainer = addChild(make<VortElementContainer>());
  _touchContainer->name = "drum";
  _scrollContainer = _touchContainer->addChild(make<VortElementContainer>());
  _scrollContainer->addChild(_storeItemContainer);

  const auto card = StoreLook::itemCard(PremiumItems::ITEMID_MEGA);
  _itemHeight = card->Height() * StoreLook::cardScale();
  const double step = std::round(card->Width() * StoreLook::cardScale()) + StoreDrum::ITEM_PADDING;
  // From the store's left edge to the right edge of the screen, widened by the visible offset.
  // With a width of 1000, _screenX at 600 and an offset of 20 it is 1000 - 600 + 20 - 2 = 418.
  const double window = AppBase::ScreenWidth - _screenX + std::abs(AppBase::VisibleOffset) - WindowMargin;
  _drum.emplace(_scrollContainer, _storeItemContainer, step, window);
  initStoreItems();

  TouchScroll::setTouchScroll(_scrollContainer, static_cast<int>(window),
                              static_cast<int>(_drum->contentWidth()), _touchContainer,
                              bind(&StoreInHoleBottom_v2::onScrollUpdate), true, {-step}, true,
                              bind(&StoreInHoleBottom_v2::onCardSnapComplete));
  // turn() scrolls by more than a whole content width, so the ends of the content must not stop
  // it.
  TouchScroll::enableBoundCheck(_scrollContainer, false);
  enableScroll(false);
}

StoreInHoleBase::Slot StoreInHoleBottom_v2::makeSlot(const PremiumItems::Item& item) {
  Slot slot;
  if (item.category() == PremiumItems::CATEGORY_GREATSHOT) {
    slot = make<StoreInHoleBottomItemGreatShot_v2>(item, self(this));
  } else if (item.category() == PremiumItems::CATEGORY_BUNDLE) {
    slot = make<StoreInHoleBottomItemBundle_v2>(item, self(this));
  } else {
    slot = make<StoreInHoleBottomItem_v2>(item, self(this));
  }
  // Hidden until turn() or resetIconStates() shows it. The slot has no parent yet either; adding
  // it to the drum is left to the caller.
  slot->visible = false;
  return slot;
}

// The item that this hole introduces, then the bundle on offer, then all others as they unlock.
void StoreInHoleBottom_v2::initStoreItems() {
  // For example, with items that unlock at holes 9, 3 and 5, the last one introduced here, and a
  // bundle on offer, the drum reads 5, bundle, 3, 9.
  std::vector<Slot> order;
  Slot introduced;
  for (const PremiumItems::Item* item : itemsOnShelf(*board())) {
    order.push_back(makeSlot(*item));
    // If several items qualify, the last of them gets the first place.
    if (PremiumItems::shouldShowItemTutorial(item->item_id(), board()->Hole->id)) introduced = order.back();
  }
  // Stable, so that items of one hole keep the order of itemsOnShelf().
  std::stable_sort(order.begin(), order.end(),
                   [](const Slot& a, const Slot& b) { return a->unlocksAt() < b->unlocksAt(); });
  // With nothing introduced the pointer is null and matches no slot, so the list stays whole.
  std::erase(order, introduced);

  const PremiumItems::Item* const bundle = PremiumItems::getItem(PremiumItems::ITEMID_STOREBUNDLE);
  if (introduced) _storeItemContainer->addChild(introduced);
  if (bundle && !PlayerItems::getBundleOfferSku().empty()) _storeItemContainer->addChild(makeSlot(*bundle));
  for (const Slot& slot : order) _storeItemContainer->addChild(slot);
  _drum->layOut();
}

// The hole that introduces a power-up gives one away.
void StoreInHoleBottom_v2::setTutorialPowerup() {
  // Runs during setUp(), so the card already lies in the pocket when show() looks there.
  const int hole = board()->Hole->id;
  const PremiumItems::Item* const item = PremiumItems::getPowerupUnlockAtHole(hole);
  if (item && PremiumItems::shouldShowItemTutorial(item->item_id(), hole, true)) {
    _freeSlot->addFreeItem(make<PowerupCard>(*item, true));
  }
}

// Puts the slots on view at once, without a turn.
void StoreInHoleBottom_v2::resetIconStates() {
  if (!board()) return;
  StoreInHoleBase::resetIconStates();
  resizeScroll();
  for (const Slot& slot : slots()) slot->visible = true;
  enableScroll(true);
}

void StoreInHoleBottom_v2::cleanup() {
  if (!board()) return;
  if (_dropdownDialogShowing) hideDropdownDialog();
  StoreInHoleBase::cleanup();
  _freeSlot->cleanup();
  _pendingNewPowerup.reset();
  _inUseMotion.halt();
  _shiftMotion.halt();
  TouchScroll::clearTouchScroll(_scrollContainer);
  // Callbacks still pending are dropped, not called. The waiting ones hold the store that holds
  // them, so they have to be cleared to let it go.
  _onScrolled = nullptr;
  _waiting.clear();
  _showing = _isBusy = _isScrolling = false;
}

// Coming and going.

void StoreInHoleBottom_v2::show(const Callback<>& onShow) {
  if (!board()) return onShow();
  // The pocket is looked at before the drum, so an unused free card is offered even if the drum is
  // in already or may not come.
  if (const auto& card = _freeSlot->card(); card && _freeSlot->holdsUnused(card->itemID())) {
    if (card->tutorial()) {
      StoreInHoleBottomDialogTutorial::show(card->item());
    } else {
      showFreePowerupSlot();
    }
  }
  const auto isOpen = [](const Slot& slot) { return !slot->isLocked(); };
  // Where nothing can turn, onShow runs at once. That includes a drum without slots, as none_of is
  // true for an empty range.
  if (_showing || _isBusy || isLocked() || std::ranges::none_of(slots(), isOpen)) return onShow();
  // The lockout travels inside the callback and so holds the game until the turn is over.
  turn(true, [store = self(this), onShow, lockout = disableGame("store comes in")]() mutable {
    store->enableScroll(true);
    lockout.release();
    onShow();
  });
}

void StoreInHoleBottom_v2::hide(const Callback<>& onHide) {
  hideFreePowerupSlot();
  if (!_showing) return onHide();
  // The whole call is repeated later, so its checks are made again: if the store has been hidden
  // by then, it just completes.
  if (isTurning()) return _waiting.push_back([store = self(this), onHide] { store->hide(onHide); });
  turn(false, onHide);
}

// One whole turn, in which the slots appear or vanish one by one.
void StoreInHoleBottom_v2::turn(bool in, const Callback<>& onDone) {
  constexpr double Seconds = 0.5;
  // Set at the start of the turn, not at its end: a second show() then finds the store showing,
  // and a hide() finds something to wait for.
  _showing = in;
  _animating = _isBusy = true;
  enableScroll(false);
  const double distance = _drum->contentWidth() + StoreDrum::ITEM_PADDING;
  const auto turned = [store = self(this), in, onDone] {
    // The flags fall before onDone(), because enableScroll() refuses while isTurning() is true.
    // Waiting requests come last, since one of them may start the next movement.
    store->_animating = store->_isBusy = false;
    // Whatever the updates did on the way, all slots end in the state asked for.
    for (const Slot& slot : store->slots()) slot->visible = in;
    onDone();
    store->drumIsFree();
  };
  // In and out cover the same distance in opposite directions.
  TouchScroll::AutoScrollContentTo(_scrollContainer, _scrollContainer->x() + (in ? distance : -distance),
                                   Seconds, turned);
}

// onClose goes with the drum and waits for a turn that is under way. The hint and the pocket are
// told to close without waiting.
void StoreInHoleBottom_v2::closeStore(const Callback<>& onClose) {
  hideDropdownDialog();
  hide(onClose);
  _freeSlot->close();
}

void StoreInHoleBottom_v2::keepPlace() {
  if (!board()) return;
  const double shift = board()->DoubleDeal ? StoreLook::DoubleDealShift : 0;
  // The store's parent may move, so its x is taken off again. With _screenX at 700 and no shift, a
  // parent at 250 puts the store at 450, and a parent at 240 puts it at 460.
  setX(_screenX + shift - parent()->x());
  // 455 - 420 = 35 is the pocket's distance from the store. It is converted after setX(), so that
  // it starts from the store's new place.
  _freeSlot->setX(StoreLook::convert({FREE_SLOT_X - StoreOnFrameX, 0}, *this, *board()->CardStage).x);
}

void StoreInHoleBottom_v2::showFreePowerup(const Callback<>& onShow) {
  if (_freeSlot->occupied()) showFreePowerupSlot(onShow);
}

void StoreInHoleBottom_v2::showFreePowerupSlot(const Callback<>& onShow) {
  _freeSlot->show();
  // This moves the drum's container inside the store, not the store itself, so it does not clash
  // with keepPlace(), which sets the store's own x.
  _shiftMotion.moveTo(_touchContainer, "x", STORE_X_FREE_SLOT_SHOWING, FREE_SLOT_SECONDS,
                      GenericEaser::POWERINOUT, onShow);
}

void StoreInHoleBottom_v2::hideFreePowerupSlot(const Callback<>& onHide) {
  _freeSlot->hide();
  _shiftMotion.moveTo(_touchContainer, "x", 0, FREE_SLOT_SECONDS, GenericEaser::POWERINOUT, onHide);
}

// While a power-up is at work.

void StoreInHoleBottom_v2::enableStore() {
  StoreInHoleBase::enableStore();
  enableScroll(true);
  sinkTo(STORE_AVAILABLE_Y);
}

void StoreInHoleBottom_v2::disableStore() {
  StoreInHoleBase::disableStore();
  enableScroll(false);
  sinkTo(STORE_IN_USE_Y);
}

void StoreInHoleBottom_v2::sinkTo(double y) {
  constexpr double Seconds = 0.2;
  _inUseMotion.moveTo(self(this), "y", y, Seconds, GenericEaser::BOUNCE);
}

bool StoreInHoleBottom_v2::consumePowerup() {
  // A free unit in the pocket goes first. The base is asked only when the pocket holds none for
  // this item.
  if (currPowerup() && _freeSlot->holdsUnused(currPowerup()->itemID())) return _freeSlot->consumePowerup();
  return StoreInHoleBase::consumePowerup();
}

void StoreInHoleBottom_v2::showDropdownDialog(const std::string& text) {
  if (!currPowerup() || !board()) return;
  // A hint belongs to an open dialog, so with none open, or one that is closing, the text is not
  // put up.
  if (!StoreInHoleItemDialogBase::isShowing() || StoreInHoleItemDialogBase::isOpenDialogClosing()) {
    return dequeueDropdownDialog();
  }
  if (text.empty()) return;
  if (_dropdownDialogShowing) return replaceDropdownDialog(text);
  _dropdownDialogShowing = true;
  _hintSign->drop(text, *board()->CardEffects);
}

void StoreInHoleBottom_v2::hideDropdownDialog(const Callback<>& onHideComplete) {
  StoreInHoleBase::hideDropdownDialog();
  // Falls at once, though the sign may still be rising: from here on hint() is empty, and the next
  // text drops a sign instead of replacing one.
  _dropdownDialogShowing = false;
  _hintSign->raise(onHideComplete);
}

std::string StoreInHoleBottom_v2::hint() const {
  return _dropdownDialogShowing ? _hintSign->text() : std::string();
}

// The drum.

Point StoreInHoleBottom_v2::getPolePosition() const {
  // The middle of the first place on the drum, whichever slot stands there. Measured in
  // _touchContainer, it follows the shift for the pocket but not the scrolling.
  return StoreLook::convert({iconWidth() / 2, -_itemHeight / 2}, *_touchContainer,
                            *KestrinTarvo::GameStage->getLayerBase());
}

void StoreInHoleBottom_v2::enableScroll(bool enable) {
  // True is only a request, refused while the drum moves. That is why onScrolled() and closeGap()
  // clear their flag before they ask.
  if (enable && _drum->overflows() && available() && !isTurning()) {
    TouchScroll::resumeTouchScroll(_scrollContainer);
  } else {
    TouchScroll::pauseTouchScroll(_scrollContainer);
  }
}

void StoreInHoleBottom_v2::onScrollUpdate() {
  // A slot that drops out sets _isBusy without _animating. The drum is not updated then, so it
  // can't disturb the fall or the closing of the gap.
  if (_animating || !_isBusy) _drum->update(_animating);
}

void StoreInHoleBottom_v2::onCardSnapComplete() {
  _drum->settle();
}

void StoreInHoleBottom_v2::resizeScroll() {
  // The touch scroll was given the length as a plain number, so it has to be told again when the
  // number of slots changes.
  TouchScroll::setContentHeight(_scrollContainer, static_cast<int>(_drum->contentWidth()));
}

void StoreInHoleBottom_v2::drumIsFree() {
  // The list is emptied before its steps run, because a step may queue itself again. If a waiting
  // hide() starts a turn, a removal behind it finds the drum busy and goes into the fresh list.
  for (const Callback<>& step : std::exchange(_waiting, {})) step();
}

void StoreInHoleBottom_v2::showPowerup(int itemId, const Callback<>& onComplete) {
  scrollToPowerup(getStoreItem(itemId), onComplete);
}

void StoreInHoleBottom_v2::scrollToPowerup(const Slot& slot, const Callback<>& onComplete,
                                           StoreDrum::Way way) {
  // A slot without a parent is not on the drum, so there is nowhere to scroll to.
  if (_isScrolling || !_showing || !slot || !slot->parent()) return onComplete();
  if (_isBusy) {
    return _waiting.push_back(
        [store = self(this), slot, onComplete, way] { store->scrollToPowerup(slot, onComplete, way); });
  }
  _isScrolling = true;
  _onScrolled = onComplete;
  // Held until onScrolled(), so that no tap meets a slot on the move.
  _noTapsInScroll = taps.hold("turning store");
  enableScroll(false);
  const double target = _drum->scrollTarget(*slot, way);
  // The time grows with the distance: a quarter of the content width takes a quarter of 0.6
  // seconds, which is 0.15.
  const double seconds = std::abs(target - _scrollContainer->x()) / _drum->contentWidth() * MAX_SCROLL_TIME;
  TouchScroll::AutoScrollContentTo(_scrollContainer, target, seconds,
                                   bind(&StoreInHoleBottom_v2::onScrolled));
}

void StoreInHoleBottom_v2::onScrolled() {
  _drum->update(false);
  _drum->settle();
  _isScrolling = false;
  _noTapsInScroll.release();
  enableScroll(true);
  // Flag and taps are released before this call, which may open a dialog or start another scroll.
  // exchange() empties _onScrolled first, so a scroll started inside can store its own callback
  // there.
  std::exchange(_onScrolled, nullptr)();
  drumIsFree();
}

void StoreInHoleBottom_v2::scrollToRecentPowerup(int upToHole, const Callback<>& onComplete) {
  Slot latest;
  for (const Slot& slot : slots()) {
    const int hole = slot->unlocksAt();
    // The comparison starts from 0, so a slot that unlocks at 0 is not picked, and among equals
    // the first one stays. With 4, 9, 9 and 15 and upToHole at 10, the first 9 wins.
    if (hole > (latest ? latest->unlocksAt() : 0) && (upToHole < 0 || hole <= upToHole)) latest = slot;
  }
  // If no slot fits, latest is null and the scroll completes at once.
  scrollToPowerup(latest, onComplete, StoreDrum::Way::Left);
}

// The slot hops and falls; then the others close the gap.
void StoreInHoleBottom_v2::removeItemFromStore(int itemId, const Callback<>& onComplete) {
  constexpr double HopShare = 0.2, HopSeconds = 0.1, FallShare = 2, FallSeconds = 0.2;
  const Slot slot = getStoreItem(itemId);
  if (!slot || !board()) return onComplete();
  if (isTurning()) {
    // Keeps the id and not the slot, so the lookup is made again. If the item has gone by then,
    // the call just completes.
    return _waiting.push_back(
        [store = self(this), itemId, onComplete] { store->removeItemFromStore(itemId, onComplete); });
  }
  _isBusy = true;
  _noTapsInScroll = taps.hold("leaving item");
  enableScroll(false);
  const auto fallen = [store = self(this), slot, onComplete] { store->closeGap(slot, onComplete); };
  // Reads y only when the hop has ended. A slot 100 high goes 20 up and then 200 down, which
  // leaves it 180 below its old place.
  const auto fall = [slot, fallen] {
    HoleEaser::ease(slot, FallSeconds, GenericEaser::ACCEL, fallen)
        ->addProp("y", slot->y(), slot->y() + FallShare * slot->itemHeight());
  };
  HoleEaser::ease(slot, HopSeconds, GenericEaser::ACCEL, fall)
      ->addProp("y", slot->y(), slot->y() - HopShare * slot->itemHeight());
}

void StoreInHoleBottom_v2::closeGap(const Slot& slot, const Callback<>& onComplete) {
  constexpr double Seconds = 0.2;
  slot->cleanup();
  slot->removeFromParent();
  for (const Slot& other : slots()) {
    // The slot that left still has its x, which tells who stood to its right. Those move one step
    // to the left.
    if (other->x() < slot->x()) continue;
    HoleEaser::ease(other, Seconds)->addProp("x", other->x(), other->x() - _drum->step());
  }
  const auto closed = [store = self(this), onComplete] {
    store->_isBusy = false;
    // The new layout has to be made before resizeScroll() reads its length.
    store->_drum->layOut();
    store->resizeScroll();
    store->_noTapsInScroll.release();
    store->enableScroll(true);
    onComplete();
    store->drumIsFree();
  };
  // Moves nothing: it is a clock that runs as long as the others slide. So closed() comes exactly
  // once, even if no slot is left to slide.
  HoleEaser::ease(self(this), Seconds, nullptr, closed);
}

// Dialogs.

bool StoreInHoleBottom_v2::isStoreItemDialogShowing() const {
  return StoreInHoleItemDialogBase::isShowing() || StoreInHoleBottomDialogFullscreen::isShowing() ||
         StoreInHoleBottomDialogFullscreenTiered::isShowing();
}

void StoreInHoleBottom_v2::openAtSlot(int itemId, const Callback<const Callback<>&>& open,
                                      const Callback<>& onClose) {
  // Taps are held here as well, because a scroll that has to wait for the drum takes its own hold
  // only when it starts.
  const auto opened = [store = self(this), open, onClose, noTaps = taps.hold("opening item")]() mutable {
    noTaps.release();
    // While the drum turned, the tableau may have ended or another press may have won.
    const auto hole = store->board();
    const bool hasCards = hole && !hole->BetweenRounds && !hole->ClickableCards.empty();
    // onClose also runs when the dialog is not opened, so the caller isn't left waiting.
    if (!hasCards || hole->GameOver || hole->InLeewayPeriod || StoreInHoleItemDialogBase::isShowing())
      return onClose();
    open(onClose);
  };
  // An item without a slot on the drum can still get its dialog, as the scroll then completes at
  // once.
  showPowerup(itemId, opened);
}

void StoreInHoleBottom_v2::showStoreItemDialog(int itemId, bool tutorial, bool freePowerup,
                                               const Callback<>& onClose) {
  const PremiumItems::Item* const item = PremiumItems::getItem(itemId);
  if (!item || StoreInHoleItemDialogBase::isShowing()) return;
  SoundEffects::play(SoundEffects::ShopSelect);
  // The item is copied into the callback, which may run only after the drum has turned.
  const auto open = [item = *item, tutorial, freePowerup](const Callback<>& closed) {
    if (item.item_id() == PremiumItems::ITEMID_GREATSHOT) {
      make<StoreInHoleBottomDialogGreatShot_v2>(item, tutorial, closed, freePowerup)->show();
    } else {
      make<StoreInHoleBottomDialog_v2>(item, tutorial, closed, freePowerup)->show();
    }
  };
  openAtSlot(itemId, open, onClose);
}

void StoreInHoleBottom_v2::showFullscreenItemDialog(int itemId, const Callback<>& onClose) {
  const PremiumItems::Item* const item = PremiumItems::getItem(itemId);
  if (!item || StoreInHoleItemDialogBase::isShowing()) return;
  // An offer needs a picture.
  if (PremiumItems::imageClass(itemId).empty()) return showStoreItemDialog(itemId, false, false, onClose);
  const auto open = [item = *item](const Callback<>& closed) {
    // The tier is read when the dialog opens, not when it was asked for.
    if (PlayerItems::getPowerupStoreOfferTier() == -1) {
      StoreInHoleBottomDialogFullscreen::show(item, closed);
    } else {
      StoreInHoleBottomDialogFullscreenTiered::show(item, closed);
    }
  };
  openAtSlot(itemId, open, onClose);
}

void StoreInHoleBottom_v2::showBundleItemDialog(const std::string& sku, const Callback<>& onClose) {
  if (BundleDialog::isShowing()) return;
  // sku refers to the caller's string, so a copy is kept for the time the drum turns.
  const auto open = [sku](const Callback<>& closed) {
    BundleDialog::show(sku, BundleDialog::LOCATION_STORE, closed);
  };
  openAtSlot(PremiumItems::ITEMID_STOREBUNDLE, open, onClose);
}
