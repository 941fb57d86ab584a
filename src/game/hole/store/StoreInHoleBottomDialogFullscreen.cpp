/*
 * Sells one power-up for money in a dialog that is built only once its price is known. A press on
 * the buy button holds the item's count, starts the purchase and moves a column of pages through a
 * masked window, from the description to the wait and on to the outcome. Success closes the dialog
 * by way of a flight of the bought cards to their slot; failure passes an empty page and returns
 * to the description. The flags for waiting, purchasing and bought decide what a close, a late
 * price or a late answer may still do.
 */
#include "game/hole/store/StoreInHoleBottomDialogFullscreen.h"

#include <utility>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/store/ItemBuying.h"
#include "game/hole/store/Offer.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreInHoleItemBase.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {
using SingleOffer = StoreInHoleBottomDialogFullscreen;
}

std::shared_ptr<SingleOffer> SingleOffer::show(const PremiumItems::Item& item, const Callback<>& onClose,
                                               const Callback<>& onShow) {
  const auto dialog = make<SingleOffer>(item, onClose);
  dialog->show(onShow);
  return dialog;
}

// An offer that still waits for its price is not in sight yet, and one that closes is on its way
// out, so neither counts.
bool SingleOffer::isShowing() {
  for (const auto& open : openDialogs()) {
    const auto dialog = std::dynamic_pointer_cast<SingleOffer>(open);
    if (dialog && !dialog->_isWaitingForPrice && !dialog->_closing) return true;
  }
  return false;
}

// Building.

SingleOffer::StoreInHoleBottomDialogFullscreen(const PremiumItems::Item& item, const Callback<>& onClose)
    : ItemDialogBase({.title = PremiumItems::getName(item.item_id()),
                      .description = Offer::description(item),
                      .onClose = onClose,
                      .darken = true}),
      _item(item) {}

void SingleOffer::setUp() {
  ItemDialogBase::setUp();
  showAdvanceButton(bind(&SingleOffer::onPurchasePressed));
  // The price may come before or after beforeShow. If it is first, beforeShow goes on at once; if
  // it is second, build calls the continuation that beforeShow has left in _onBuilt.
  Offer::awaitPrice(_item.sku(), true, _priceSpinner, [dialog = self(this)] { dialog->build(); });
}

void SingleOffer::build() {
  constexpr int SheetSize = 512;
  // stopWaiting clears the same flag, so a price that comes after the close or the cleanup builds
  // nothing, and a second call cannot add the picture and the listeners twice.
  if (!std::exchange(_isWaitingForPrice, false)) return;
  _priceSpinner.release();
  createMultiplierText(InAppPurchase::getProductBySKU(_item.sku()).quantity);
  updatePrices();
  KestrinTarvo::Singleton->addEventListener(InAppPurchase::ProductsLoaded, bind(&SingleOffer::updatePrices));
  KestrinTarvo::Singleton->addEventListener(InAppPurchase::Credited, bind(&SingleOffer::onCredited));
  _picture = make<VortImage>(StoreLook::itemPicture(_item.item_id()));
  _picture->center();
  addItem(_picture);

  // The link to the bundle stays in the art only if there is a bundle and the item is part of it.
  // Its frame and text must be settled before spriteToVortElement turns the art into images.
  const auto art = Platform::the().symbols->create("link_storePopup");
  const PremiumItems::Item* const bundle = PremiumItems::getItem(PremiumItems::ITEMID_STOREBUNDLE);
  if (bundle && ItemBuying::isPartOfBundle(_item.item_id())) {
    art->findAs<Clip>("inst_bundleIcon")->gotoAndStop(bundle->limit() > 0 ? 2 : 1);
    Offer::write(*art, "inst_bundle_text", L["SPECIAL_OFFER"]);
  } else {
    art->find("inst_bundle")->removeFromParent();
  }
  const auto pieces =
      VortUtils::spriteToVortElement(art, {"inst_Spinner", "inst_bundle"}, SheetSize, SheetSize);
  buildPages(pieces->getChildByName<VortImage>("inst_Spinner"));
  if (pieces->hasChild("inst_bundle")) {
    _bundleLink = pieces->getChildByName<VortImage>("inst_bundle");
    _bgBase->addChild(_bundleLink);
    _bundleLink->addEventListener(Util::TouchClickEvent, bind(&SingleOffer::onBundleClick));
  }
  // Comes last, because it lets a show that was held back go on, and the pages must be ready by
  // then.
  _onBuilt();
}

void SingleOffer::buildPages(const std::shared_ptr<VortImage>& spinner) {
  constexpr double SpinnerScale = 0.6, Gap = 10, TextShare = 0.9, TextSize = 32;
  const double width = _mask->texture()->Width(), height = pageHeight();
  const Point middle{_descriptionText->x(), _descriptionText->y()};

  // The wait lies one page height above the description and the outcome two, so moving
  // _maskContents down by that much brings each into the window.
  _spinner = _maskContents->addChild(spinner);
  StoreLook::scale(*_spinner, SpinnerScale);
  const double size = _spinner->texture()->Width() * SpinnerScale;
  const auto waiting = StoreLook::addText(*_maskContents, L["TRANSACTION_IN_PROGRESS"],
                                          {TextStyles::IVORY_STANDARD, TextSize, TextAlign::Left, true},
                                          TextShare * (width - size), height / 2);
  // Centres spinner, gap and text as one row. With a spinner of 60 and a text of 130 the row is
  // 200 wide: it starts 100 left of the middle, the spinner's centre is at -70, and the text runs
  // from -30 to 100.
  const double left = middle.x - (size + Gap + waiting->textWidth()) / 2;
  StoreLook::place(*_spinner, {left + size / 2, middle.y - height});
  StoreLook::place(*waiting, {left + size + Gap, middle.y - height - waiting->textHeight() / 2});

  _statusText = StoreLook::addText(*_maskContents, L["PURCHASE_DIALOG_SUCCESS"],
                                   {TextStyles::IVORY_STANDARD, TextSize, TextAlign::Center, true},
                                   TextShare * width, TextShare * height, {middle.x, middle.y - 2 * height});
  updateMask();
}

void SingleOffer::updatePrices() {
  if (_advanceButton) Offer::showPrice(*_advanceButton, _item.sku());
}

// Coming and going.

void SingleOffer::beforeShow(const Callback<>& goOn) {
  _isWaitingForPrice ? void(_onBuilt = goOn.weak()) : goOn();
}

void SingleOffer::beforeClose(const Callback<>& goOn) {
  // The wait ends first, so that a price on its way can no longer build a dialog that is leaving.
  // After a purchase the close goes on only when the cards have landed.
  stopWaiting();
  _isBought ? flyToSlot(goOn) : goOn();
}

void SingleOffer::onLeaving() {
  if (_isPurchasing) InAppPurchase::showSign();
}

void SingleOffer::stopWaiting() {
  _isWaitingForPrice = false;
  _priceSpinner.release();
}

// The item's dialog opens by itself, unless another has come meanwhile.
void SingleOffer::flyToSlot(const Callback<>& onLanded) {
  constexpr Point BelowTheScreen{700, 800};
  constexpr double EndScale = 0.5, StaggerSeconds = 0.15;
  const int itemId = _item.item_id();
  const auto store = Offer::store();
  const auto slot = store && store->onStage() ? store->getStoreItem(itemId) : nullptr;
  // The store is looked up anew, as it may have gone during the flight. The close goes on before
  // isActive is asked.
  const auto landed = [itemId, onLanded] {
    onLanded();
    Offer::releaseCount(itemId, false);
    const auto shelf = Offer::store();
    if (shelf && PlayerItems::getInventoryItemCount(itemId) > 0 && !isActive())
      shelf->showStoreItemDialog(itemId);
  };
  spinArcItemsTo({.destination = slot ? StoreLook::convert({-slot->itemWidth() / 2, 0}, *slot,
                                                           *KestrinTarvo::GameStage->getLayerBase())
                                      : BelowTheScreen,
                  .scale = EndScale * DevicePlatform::current().layoutScale,
                  .staggerSeconds = StaggerSeconds,
                  .burst = true,
                  .onComplete = landed});
}

void SingleOffer::cleanup() {
  stopWaiting();
  KestrinTarvo::Singleton->removeEventListener(InAppPurchase::ProductsLoaded,
                                               bind(&SingleOffer::updatePrices));
  // The two steps after a failure run on timers; left standing, they would move the pages of a
  // dialog that has been cleaned up.
  TimeMan::cancelCall(bind(&SingleOffer::leaveFailure));
  TimeMan::cancelCall(bind(&SingleOffer::returnToIdle));
  _pageTurn.halt();
  _spin.halt();
  ItemDialogBase::cleanup();
  // Both are null if the dialog goes before its price has come, since build makes them.
  for (const auto& image : {_picture, _spinner}) {
    if (image) image->texture()->Atlas.dispose();
  }
}

void SingleOffer::onBundleClick() {
  ButtonUtils::pressPicture(_bundleLink, [dialog = self(this)] {
    dialog->close();
    Offer::openBundle();
  });
}

// Buying.

void SingleOffer::onPurchasePressed() {
  constexpr double TurnSeconds = 0.9;
  // Stays set until the purchase answers, so a second press in between buys nothing.
  if (std::exchange(_isPurchasing, true)) return;
  _closeButton->disable();
  turnTo(Page::Loading);
  const auto turn = GenericEaser::ease(_spinner, TurnSeconds, GenericEaser::LINEAR);
  turn->Repeat = true;
  _spin = turn->addProp("rotation", 0, 360);
  Offer::holdCount(_item.item_id());
  InAppPurchase::buyProduct(
      _item.sku(), [dialog = self(this)](bool success) { dialog->onPurchaseComplete(success); }, "", false);
}

void SingleOffer::onPurchaseComplete(bool success) {
  constexpr double SuccessSeconds = 0.5, FailureSeconds = 2.5;
  _isPurchasing = false;
  // Success in an open dialog passes true, and the landing in flyToSlot releases once more with
  // false. A failure or a closing dialog passes false, as no flight will follow.
  Offer::releaseCount(_item.item_id(), success && !_closing);
  if (_closing) return;
  _isBought = success;
  _statusText->setText(L[success ? "PURCHASE_DIALOG_SUCCESS" : "PURCHASE_FAIL"]);
  turnTo(Page::Status);
  // The close button is still disabled here. After a failure returnToIdle enables it 2.5 + 0.3 =
  // 2.8 seconds later; after a success the dialog closes by itself.
  if (!success) return TimeMan::callAfter(bind(&SingleOffer::leaveFailure), FailureSeconds);
  TimeMan::callAfter([dialog = self(this)] { dialog->close(); }, SuccessSeconds);
}

// As on an OfferBoard.
void SingleOffer::onCredited(TextEvent& credit) {
  // During and after a successful purchase of its own, onPurchaseComplete sees to the close, and
  // the credit must not cut it short. Otherwise the offer closes without a flight, as _isBought is
  // false.
  if (!_isPurchasing && !_isBought && credit.text == _item.sku()) close();
}

// The window. Its pages always move downward.

double SingleOffer::pageHeight() const {
  return _mask->texture()->Height();
}

void SingleOffer::turnTo(Page page) {
  constexpr double Seconds = 0.2;
  Callback<> arrived;
  // The spinner turns until the next page has arrived, so it does not freeze while still in sight.
  if (page != Page::Loading) arrived = [dialog = self(this)] { dialog->_spin.halt(); };
  _pageTurn.halt();
  // The page's number times the height is the goal: in a window 200 high, Loading ends at 200,
  // Status at 400 and BelowStatus at 600. Starting from the present y lets an interrupted turn go
  // on without a jump.
  _pageTurn = make<GenericEaser>(_maskContents, Seconds, GenericEaser::LINEAR, arrived, false, true)
                  ->addProp("y", _maskContents->y(), static_cast<int>(page) * pageHeight());
}

void SingleOffer::leaveFailure() {
  constexpr double Seconds = 0.3;
  turnTo(Page::BelowStatus);
  // Longer than the 0.2 seconds of the turn, so the outcome is out of sight before returnToIdle
  // moves the column.
  TimeMan::callAfter(bind(&SingleOffer::returnToIdle), Seconds);
}

void SingleOffer::returnToIdle() {
  // Jumps from three heights below to one above. The window is empty at both places, so nothing is
  // seen, and the description then enters from above. turnTo reads this y as its start, so the
  // order matters.
  _maskContents->setY(-pageHeight());
  turnTo(Page::Description);
  _closeButton->enable();
  showAdvanceButton();
  updatePrices();
}
