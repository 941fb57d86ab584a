/*
 * Runs an offer from the wait for its price to its removal. Two things must come together before
 * the board drops: the price, which lets onPrice build the picture, and the call of moveIn.
 * Whichever comes second starts the drop, so either order works. Derived classes draw in `build`
 * by calling hang, and a close during the wait ends it without a board.
 */
#include "game/hole/store/OfferBoard.h"

#include <utility>

#include "framework/AppBase.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/store/Offer.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/ui/Button.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/display/Clip.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

OfferBoard::OfferBoard(std::string sku, const Callback<>& onClosed)
    : DialogBase(true), _sku(std::move(sku)), _outOfSightY(-AppBase::ScreenHeight) {
  callOnClose(onClosed);
}

void OfferBoard::setUp() {
  DialogBase::setUp();
  setX(AppBase::ScreenWidth / 2.0);
  Offer::awaitPrice(_sku, false, _priceSpinner, [board = self(this)] { board->onPrice(); });
}

void OfferBoard::onPrice() {
  // Lets one answer through. A price that comes after stopWaiting finds the flag down and builds
  // nothing on a board that is closing.
  if (!std::exchange(_isWaiting, false)) return;
  _priceSpinner.release();
  if (!build()) return close();
  updatePrices();
  KestrinTarvo::Singleton->addEventListener(InAppPurchase::ProductsLoaded, bind(&OfferBoard::updatePrices));
  KestrinTarvo::Singleton->addEventListener(InAppPurchase::Credited, bind(&OfferBoard::onCredited));
  // Set only if moveIn came before the picture was there; otherwise moveIn itself will start the
  // drop.
  if (_onArrived) drop(std::exchange(_onArrived, nullptr));
}

// The goods may come long after the purchase was called failed. They are not sold twice.
void OfferBoard::onCredited(TextEvent& credit) {
  // A board that takes no taps counts as being in the middle of its own purchase.
  const bool isBuying = !interactive;  // the end of that purchase closes it
  if (!isBuying && sells(credit.text)) close();
}

void OfferBoard::hang(const std::shared_ptr<Clip>& art, const std::vector<std::string>& pieces,
                      const std::shared_ptr<DisplayObject>& closePlace) {
  constexpr int SheetSize = 1024, Padding = 4;
  // Taken out before the art is drawn, or the placeholder could end up in the picture beneath the
  // real button. Its place, scale and rotation are read from it afterwards.
  closePlace->removeFromParent();
  _picture = addChild(VortUtils::spriteToVortElement(art, pieces, SheetSize, SheetSize, SheetSize, Padding));
  _board = _picture->getChildByName<VortImage>(pieces.front());
  // Replaces the whole screen height set by the constructor, which serves a board that leaves
  // before it has a picture.
  _outOfSightY = -_board->texture()->Height();
  setY(_outOfSightY);
  StoreLook::place(*_closeButton, {closePlace->x(), closePlace->y()});
  StoreLook::scale(*_closeButton, closePlace->scaleX());
  _closeButton->setRotation(closePlace->rotation());
  _closeButton->name = "inst_closeButton";
  showCloseButton();
}

void OfferBoard::moveIn(const Callback<>& onArrived) {
  _picture ? drop(onArrived) : void(_onArrived = onArrived.weak());
}

void OfferBoard::drop(const Callback<>& onArrived) {
  constexpr double Seconds = 0.3;
  slideIn(y(), AppBase::ScreenHeight / 2.0, Seconds, onArrived);
}

void OfferBoard::closeSoon() {
  constexpr double Seconds = 0.2;
  TimeMan::callAfter([board = self(this)] { board->close(); }, Seconds);
}

void OfferBoard::beforeClose(const Callback<>& goOn) {
  // Comes before the closing goes on, so that no board is built while the dialog leaves.
  stopWaiting();
  goOn();
}

void OfferBoard::stopWaiting() {
  _isWaiting = false;
  _priceSpinner.release();
}

void OfferBoard::moveOut(const Callback<>& onGone) {
  constexpr double Seconds = 0.2;
  slideOut(_outOfSightY, Seconds, onGone);
}

void OfferBoard::cleanup() {
  stopWaiting();
  tellClosed();
  KestrinTarvo::Singleton->removeEventListener(InAppPurchase::ProductsLoaded,
                                               bind(&OfferBoard::updatePrices));
  DialogBase::cleanup();
  // There is no board if the dialog closed before its price came or had nothing to offer.
  if (_board) _board->texture()->Atlas.dispose();
}
