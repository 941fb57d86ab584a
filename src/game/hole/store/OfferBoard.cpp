#include "game/hole/store/OfferBoard.h"

#include <utility>

#include "framework/AppBase.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/store/Offer.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/loading/RefreshingData.h"
#include "game/kit/ui/Button.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/display/Clip.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

OfferBoard::OfferBoard(std::string sku, const Callback<>& onClosed)
    : DialogBase(true), _sku(std::move(sku)), _onClosed(onClosed), _outOfSightY(-AppBase::ScreenHeight) {}

void OfferBoard::setUp() {
  DialogBase::setUp();
  setX(AppBase::ScreenWidth / 2.0);
  Offer::awaitPrice(_sku, false, [board = self(this)] { board->onPrice(); });
}

void OfferBoard::onPrice() {
  if (!std::exchange(_isWaiting, false)) return;
  RefreshingData::clear();
  if (!build()) return close();
  updatePrices();
  KestrinTarvo::Singleton->addEventListener(InAppPurchase::ProductsLoaded, bind(&OfferBoard::updatePrices));
  if (_showing) drop();
}

void OfferBoard::hang(const std::shared_ptr<Clip>& art, const std::vector<std::string>& pieces,
                      const std::shared_ptr<DisplayObject>& closePlace) {
  constexpr int SheetSize = 1024, Padding = 4;
  closePlace->removeFromParent();
  _picture = addChild(VortUtils::spriteToVortElement(art, pieces, SheetSize, SheetSize, SheetSize, Padding));
  _board = _picture->getChildByName<VortImage>(pieces.front());
  _outOfSightY = -_board->texture()->Height();
  setY(_outOfSightY);
  StoreLook::place(*_closeButton, {closePlace->x(), closePlace->y()});
  StoreLook::scale(*_closeButton, closePlace->scaleX());
  _closeButton->setRotation(closePlace->rotation());
  _closeButton->name = "inst_closeButton";
  showCloseButton();
}

void OfferBoard::show(const Callback<>& onShow) {
  if (_closing) return;
  DialogBase::show();
  _onShow = onShow;
  if (_picture) drop();
}

void OfferBoard::drop() {
  constexpr double Seconds = 0.3;
  _drop.halt();
  _drop = GenericEaser::ease(self(this), Seconds, GenericEaser::BOUNCE, std::exchange(_onShow, nullptr))
              ->addProp("y", y(), AppBase::ScreenHeight / 2.0);
}

void OfferBoard::closeSoon() {
  constexpr double Seconds = 0.2;
  TimeMan::callAfter([board = self(this)] { board->close(); }, Seconds);
}

void OfferBoard::close(const Callback<>& onClose) {
  constexpr double Seconds = 0.2;
  if (_closing) return onClose();
  if (std::exchange(_isWaiting, false)) RefreshingData::clear();
  KestrinTarvo::Singleton->removeEventListener(InAppPurchase::ProductsLoaded,
                                               bind(&OfferBoard::updatePrices));
  DialogBase::close();
  _drop.halt();
  const auto left = [board = self(this), onClose] {
    onClose();
    std::exchange(board->_onClosed, nullptr)();
    board->cleanup();
  };
  GenericEaser::ease(self(this), Seconds, GenericEaser::ACCEL, left)->addProp("y", y(), _outOfSightY);
}

void OfferBoard::cleanup() {
  const auto keepAlive = shared_from_this();
  _onShow = nullptr;
  DialogBase::cleanup();
  if (_board) _board->texture()->Atlas.dispose();
}
