/*
 * Lays out a panel below the lower screen edge and slides it up, with the item's card on the left
 * and its texts on the right. setUp builds the panel first, because the recess, texts, card and
 * close button are placed from its measures, and calls setCount last, when the parts of the card
 * exist. From then on the count decides whether the card offers a purchase, and a press on it
 * either buys directly or opens the full-screen offer, depending on a setting. Running motions are
 * kept in members, so that a newer motion or cleanup can halt them.
 */
#include "game/hole/store/StoreInHoleBottomDialog_v2.h"

#include <algorithm>
#include <string_view>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/StoreSettings.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/powerups/premium/PremiumPowerupBase.h"
#include "game/hole/store/CountBadge.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreInHoleBottomDialogFullscreen.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/services/purchases/InAppPurchase.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

// The origin is on the lower edge of the screen, between the card and the texts.
namespace {

constexpr std::string_view INFO_GRAPHIC_LABEL = "%INFO_GRAPHIC%";
// The buy badge swells from the hidden scale to the full one, and shrinks back to it before it
// turns invisible.
constexpr double BUY_ICON_SCALE = 0.65, BUY_ICON_HIDDEN_SCALE = 0.01;
constexpr double StopY = AppBase::ScreenHeight;
constexpr Point DescriptionInset{15, 10};  // in the recess

double descriptionWidth() {
  return StoreLook::isWide() ? 353 : 295;
}

// Only a wide display has the room to step aside for a double deal.
double dropUpX() {
  constexpr double X = 700, WideOverhang = 90;  // of its close button, beyond the narrowest display
  const auto board = PlayBoard::current();
  if (!board || !board->DoubleDeal) return X;
  // The shift is what the visible offset leaves after the overhang, up to DoubleDealShift. An
  // offset of -120 gives 120 - 90 = 30 if the limit allows it; an offset of -90 or above gives
  // none.
  return X + std::clamp(-AppBase::VisibleOffset - WideOverhang, 0.0, StoreLook::DoubleDealShift);
}

}  // namespace

StoreInHoleBottomDialog_v2::StoreInHoleBottomDialog_v2(const PremiumItems::Item& item, bool tutorial,
                                                       const Callback<>& onClose, bool freePowerup)
    : StoreInHoleItemDialogBase(item, tutorial, onClose), _freePowerup(freePowerup) {}

bool StoreInHoleBottomDialog_v2::isLocked() const {
  const auto owner = store();
  // Without a store the item counts as locked, so a dialog built then gets no buy badge.
  return !owner || PremiumItems::isLockedFromHole(_item.item_id(), owner->board()->Hole->id);
}

// Building.

void StoreInHoleBottomDialog_v2::setUp() {
  constexpr double PanelLeft = 35, PanelSink = 13, BelowScreen = 10;
  constexpr double RecessX = -2, RecessDown = 66;
  StoreInHoleItemDialogBase::setUp();
  const auto panel = StoreLook::piece("inst_storeMessage");
  // Negative, as the origin is at the foot of the panel: a panel 300 high has its top at -287, and
  // its lowest 13 units stay below the screen edge.
  const double top = PanelSink - panel->Height();
  addImage(panel, -PanelLeft, top)->interactive = true;
  // Starts out of sight: the panel's top is then 13 + 10 = 23 units below StopY, whatever its
  // height. buildCloseButton reads x(), so the dialog must be placed before that call.
  StoreLook::place(*this, {dropUpX(), StopY + panel->Height() + BelowScreen});

  const Point corner{RecessX, top + RecessDown};
  const auto recess = StoreLook::piece(StoreLook::isWide() ? "inst_recess_iPhone" : "inst_recess_iPad");
  addImage(recess, corner.x, corner.y);
  buildTexts(corner, recess->Height());
  buildIcon(panel->Height());
  if (!_tutorial) buildCloseButton(corner);
  // Needs buildIcon to have run, because the tint is set on _icon without a check. False sets the
  // number at once instead of counting up to it.
  setCount(false);
}

void StoreInHoleBottomDialog_v2::buildTexts(Point recess, double recessHeight) {
  constexpr double TitleSize = 40, TitleHeight = 54, TitleUp = 28, GlowAlpha = 0.8;
  const double left = recess.x + DescriptionInset.x, titleWidth = StoreLook::isWide() ? 300 : 230;
  const auto title =
      StoreLook::addText(*this, LocalizedStrings::toUpperCase(PremiumItems::getName(_item.item_id())),
                         {TextStyles::YELLOW_GAME, TitleSize, TextAlign::Left}, titleWidth, TitleHeight);
  // This is a copy of the list, so the softer glow reaches the title only through setFilters.
  Filters filters = title->filters();
  for (auto& filter : filters) {
    if (auto* const glow = std::get_if<GlowFilter>(&filter)) glow->alpha = GlowAlpha;
  }
  title->setFilters(filters);
  // Half the text height is taken off to keep the middle of the title 28 units above the recess: a
  // text 40 high starts 48 above it.
  StoreLook::place(*title, {left, recess.y - TitleUp - title->textHeight() / 2});
  buildDescription(
      {left, recess.y + DescriptionInset.y, descriptionWidth(), recessHeight - 2 * DescriptionInset.y});
}

// A text may ask for a picture below it; it keeps to one line then.
void StoreInHoleBottomDialog_v2::buildDescription(const Rect& box) {
  constexpr double TextSize = 32, TEXT_DESCRIPTION_HEIGHT = 120;
  // A locked item explains its lock in place of its effect.
  std::string text = isLocked() ? StoreInHoleBase::getStoreItemLockedText(_item.item_id())
                                : L[PremiumItems::textKey(_item, "_INFO_DESCRIPTION")];
  StoreLook::Texture graphic;
  // The marker is cut out even if no texture can be had for it; the text is then laid out like one
  // without a picture.
  if (const std::size_t marker = text.find(INFO_GRAPHIC_LABEL); marker != std::string::npos) {
    text.erase(marker, INFO_GRAPHIC_LABEL.size());
    if (Textures::Store) graphic = Textures::Store->getTexture(PremiumItems::textKey(_item, "_INFO_GRAPHIC"));
  }
  const auto description =
      StoreLook::addText(*this, text, {TextStyles::GENERIC_BUTTON, TextSize, TextAlign::Left, !graphic},
                         box.width, TEXT_DESCRIPTION_HEIGHT, {box.x, box.y});
  const double textHeight = description->textHeight();
  if (graphic) {
    // The picture is centred in the room left under the text: in a box 120 high, a text of 40 puts
    // its centre at (40 + 120) / 2 = 80.
    StoreLook::addCentered(*this, graphic, {box.x + box.width / 2, box.y + (textHeight + box.height) / 2});
  } else {
    // The height is known only once the text is made, so it is centred afterwards: 40 in a box of
    // 120 moves down by 40.
    description->setY(box.y + (box.height - textHeight) / 2);
  }
}

void StoreInHoleBottomDialog_v2::buildIcon(double panelHeight) {
  constexpr double Raise = 10, ShadowAlpha = 0.35, ShadowRight = 4, ShadowDown = 6;
  const auto card = StoreLook::itemCard(_item.item_id());
  const double width = card->Width() * StoreLook::cardScale(),
               height = card->Height() * StoreLook::cardScale();
  _iconContainer = addChild(make<VortElementContainer>());
  _iconContainer->name = "itemIcon";
  // Half the width to the left makes the card's right edge meet the dialog's origin. With a panel
  // 300 high its centre is at -160.
  StoreLook::place(*_iconContainer, {-width / 2, -panelHeight / 2 - Raise});
  _icon = StoreLook::addCentered(*_iconContainer, card, {}, StoreLook::cardScale());
  _icon->addDropShadow(0x000000, ShadowAlpha, ShadowRight, ShadowDown);
  _icon->interactive = true;
  // A free card keeps _countBadge and _buyBadge null, which setCount and the buy sign methods
  // check for, and it gets no listener for purchases.
  if (_freePowerup) return;

  if (!isLocked() && isForSale()) buildBuyBadge(height / 2);
  // A locked item that the player already has shows its count without a lock.
  if (isLocked() && count() <= 0) buildLock({width / 5, height / 4});
  _countBadge = _iconContainer->addChild(make<CountBadge>());
  StoreLook::place(*_countBadge, {CountBadge::CornerInset - width / 2, CountBadge::CornerInset - height / 2});
}

void StoreInHoleBottomDialog_v2::buildBuyBadge(double y) {
  constexpr double WidthScale = 0.8, Down = 2;
  // The listener is on the container, so the card itself sells as well as the badge. It is added
  // only here, so a locked card or one not for sale ignores the press.
  _iconContainer->addEventListener(Util::TouchClickEvent,
                                   bind(&StoreInHoleBottomDialog_v2::onPurchasePressed));
  _buyBadge = _iconContainer->addChild(make<VortElementContainer>());
  _buyBadge->setY(y);
  _buyBadge->visible = false;
  StoreLook::scale(*_buyBadge, BUY_ICON_HIDDEN_SCALE);

  // The button is made only to borrow the texture of its background.
  const auto face = make<Button>(ButtonStyle::GreenMed)->background()->texture();
  _buyBadgeFace = StoreLook::addCentered(*_buyBadge, face, {0, Down}, WidthScale);
  _buyBadgeFace->interactive = true;

  const InAppProduct& product = InAppPurchase::getProductBySKU(_item.sku());
  updatePrice(product);
  // The invalid product is one shared object, recognised by its address. Its text stands on the
  // badge until the real product arrives and updatePrice runs again.
  if (&product == &InAppPurchase::InvalidProduct()) {
    const Callback<const InAppProduct&> onProduct = bind(&StoreInHoleBottomDialog_v2::updatePrice);
    InAppPurchase::getProductBySkuWithCallback(_item.sku(), onProduct.weak());
  }
}

void StoreInHoleBottomDialog_v2::buildLock(Point place) {
  constexpr double Turn = -15, NumberSize = 36, NumberWidth = 52, NumberHeight = 46, NumberY = 5;
  const bool isNext = PremiumItems::isNextToUnlock(_item.item_id());
  const auto lock = _iconContainer->addChild(make<VortElementContainer>());
  StoreLook::place(*lock, place);
  lock->setRotation(Turn);
  // Only the next item to unlock gets the lock with a hole number on it; the others get the blue
  // one without.
  StoreLook::addCentered(*lock, StoreLook::piece(isNext ? "inst_DialogLock" : "inst_DialogLockBlue"));
  if (!isNext) return;
  StoreLook::addText(*lock, std::to_string(_item.min_holeid()), {TextStyles::BROWN_GAME, NumberSize},
                     NumberWidth, NumberHeight, {0, NumberY});
}

void StoreInHoleBottomDialog_v2::buildCloseButton(Point recess) {
  constexpr double Turn = 7, Up = 42, FromScreenEdge = 32;
  const bool isWide = StoreLook::isWide();
  const double right = recess.x + DescriptionInset.x + descriptionWidth() + (isWide ? 20 : -10);
  // The screen's right edge in the dialog's own coordinates. With no offset, a visible width of
  // 1024 and x at 700 it is 324, so the button may go no further than 324 - 32 = 292. A narrow
  // layout would ask for -2 + 15 + 295 - 10 = 298 and is held at 292.
  const double screenEdge = AppBase::VisibleOffset + AppBase::VisibleWidth - x();
  initCloseButton(ButtonStyle::RedX, "", std::min(right, screenEdge - FromScreenEdge), recess.y - Up);
  StoreLook::scale(*_closeButton, isWide ? 0.7 : 0.55);
  _closeButton->setRotation(Turn);
  // The button is small for a finger.
  const double width = _closeButton->width(), height = _closeButton->height();
  StoreLook::place(*_closeButton->addChild(make<VortTarget>(2 * width, 2 * height)),
                   {-width / 2, -height / 2});
  showCloseButton();
}

// Coming and going.

void StoreInHoleBottomDialog_v2::moveIn(const Callback<>& onArrived) {
  constexpr double RiseShare = 0.8, Dip = 25;
  startPowerup();
  // The rise takes 0.8 of SHOW_TIME, 0.32 seconds, and the dip the other 0.08. onArrived hangs on
  // the dip, so the caller hears only when both are over.
  const auto dip = [dialog = self(this), onArrived] {
    const auto motion =
        GenericEaser::ease(dialog, (1 - RiseShare) * SHOW_TIME, GenericEaser::WAVE, onArrived);
    motion->addProp("y", StopY, StopY + Dip)->Reset = true;
    // Replaces the finished rise, so that halting _entry also stops the dip.
    dialog->_entry = motion;
  };
  _entry.moveTo(self(this), "y", StopY, RiseShare * SHOW_TIME, GenericEaser::POWERIN, dip);
  // Judged again after setUp, because startPowerup may have changed the store's current power-up.
  setUnusableIconState();
}

void StoreInHoleBottomDialog_v2::moveOut(const Callback<>& onGone) {
  constexpr double Hop = 15, HopSeconds = 0.05, Fall = 1000, FallSeconds = 0.3;
  // A dip or rise still under way would compete with the hop for y.
  _entry.halt();
  const auto fall = [dialog = self(this), onGone] {
    // y is read when the hop has ended, so the fall goes on from there without a jump.
    dialog->slideOut(dialog->y() + Fall, FallSeconds, onGone);
  };
  GenericEaser::ease(self(this), HopSeconds, GenericEaser::DEACCEL, fall)->addProp("y", y(), y() - Hop);
}

void StoreInHoleBottomDialog_v2::cleanup() {
  // Withdraws the request that buildBuyBadge may have left waiting, so that a late product doesn't
  // reach a closed dialog.
  InAppPurchase::cancelGetProductBySkuWithCallback(bind(&StoreInHoleBottomDialog_v2::updatePrice));
  _entry.halt();
  _countMotion.halt();
  _buyMotion.halt();
  StoreInHoleItemDialogBase::cleanup();
}

// Count and price.

void StoreInHoleBottomDialog_v2::setCount(bool animate) {
  // Comes before the early return because the card of the free slot turns grey too.
  setUnusableIconState();
  if (!_countBadge) return;
  if (count() > 0) {
    showCount();
    hideAddQuantitySign();
  } else {
    hideCount();
    showAddQuantitySign();
  }
  if (animate) {
    _countBadge->countTo(purchased());
  } else {
    _countBadge->setCount(purchased());
  }
}

// Grey when the player has the item and there is nothing to use it on.
void StoreInHoleBottomDialog_v2::setUnusableIconState() {
  constexpr std::uint32_t Grey = 0xCCCCCC, Plain = 0xFFFFFF;
  const auto powerup = store() ? store()->currPowerup() : nullptr;
  _icon->setTintMult(powerup && !powerup->available() && count() > 0 ? Grey : Plain);
}

void StoreInHoleBottomDialog_v2::showCount() {
  constexpr double Swelled = 1.2, SwellSeconds = 0.3, SettleSeconds = 0.15;
  // The count can be above zero with nothing purchased. The badge is then left as it is, while
  // setCount still hides the buy sign.
  if (purchased() <= 0) return;
  const auto settle = [dialog = self(this)] {
    dialog->_countMotion =
        GenericEaser::scaleTo(dialog->_countBadge, 1, 1, SettleSeconds, GenericEaser::POWERINOUT);
  };
  _countMotion.halt();
  // Fades from the present alpha, so that a hide cut short turns round without a flash. The badge
  // swells to 1.2 and then settles at 1.
  _countMotion =
      GenericEaser::scaleTo(_countBadge, Swelled, Swelled, SwellSeconds, GenericEaser::POWERINOUT, settle)
          ->addProp("alpha", _countBadge->alpha(), 1);
}

void StoreInHoleBottomDialog_v2::hideCount() {
  constexpr double Shrunk = 0.5, Seconds = 0.3;
  _countMotion.halt();
  _countMotion = GenericEaser::scaleTo(_countBadge, Shrunk, Shrunk, Seconds, GenericEaser::POWERINOUT)
                     ->addProp("alpha", _countBadge->alpha(), 0);
}

void StoreInHoleBottomDialog_v2::showAddQuantitySign() {
  constexpr double Seconds = 0.3;
  if (!_buyBadge) return;
  _buyBadge->visible = true;
  _buyMotion.halt();
  _buyMotion =
      GenericEaser::scaleTo(_buyBadge, BUY_ICON_SCALE, BUY_ICON_SCALE, Seconds, GenericEaser::BOUNCE);
}

void StoreInHoleBottomDialog_v2::hideAddQuantitySign() {
  constexpr double Seconds = 0.2;
  if (!_buyBadge || !_buyBadge->visible) return;
  _buyMotion.halt();
  // The badge must stay visible until it has shrunk, so it is hidden only when the motion
  // completes.
  _buyMotion = GenericEaser::scaleTo(_buyBadge, BUY_ICON_HIDDEN_SCALE, BUY_ICON_HIDDEN_SCALE, Seconds,
                                     GenericEaser::POWERIN, [badge = _buyBadge] { badge->visible = false; });
}

void StoreInHoleBottomDialog_v2::updatePrice(const InAppProduct& product) {
  constexpr double HeightScale = 0.9, TextSize = 45, Margin = 8;
  constexpr double TwoLinesScale = 1.3, TwoLinesMargin = 5;
  const bool isPrice = product.isPriceAvailable();  // else it is a sentence
  const double margin = isPrice ? Margin : TwoLinesMargin;
  // The stretch must come before the text, whose box is measured from it. On a face 100 high a
  // price gets 90 - 16 = 74 units and a sentence 130 - 10 = 120.
  _buyBadgeFace->setScaleY(isPrice ? HeightScale : TwoLinesScale);
  const auto& face = *_buyBadgeFace->texture();
  // This runs again when the product arrives, and the old text would otherwise stay under the new
  // one.
  if (_priceText) _priceText->removeFromParent();
  _priceText = StoreLook::addText(*_buyBadge, product.localizedPrice,
                                  {TextStyles::GENERIC_BUTTON, TextSize, TextAlign::Center, !isPrice},
                                  face.Width() * _buyBadgeFace->scaleX() - 2 * margin,
                                  face.Height() * _buyBadgeFace->scaleY() - 2 * margin);
}

// Buying.

void StoreInHoleBottomDialog_v2::onPurchasePressed() {
  // A press does nothing while a purchase awaits its answer or while the player still has the
  // item.
  if (_purchasing || count() > 0) return;
  // _purchasing stays false on this path, since onPurchaseComplete, which clears it, is bound only
  // in buyItem.
  if (GameSettings::UseStoreFullScreenPurchase) {
    return ButtonUtils::pressPicture(_iconContainer, bind(&StoreInHoleBottomDialog_v2::showOffer));
  }
  // Set before the press animation, so that a second tap during it can't start another purchase.
  _purchasing = true;
  ButtonUtils::pressPicture(_iconContainer, bind(&StoreInHoleBottomDialog_v2::buyItem));
}

void StoreInHoleBottomDialog_v2::showOffer() {
  if (store() && !PremiumItems::imageClass(_item.item_id()).empty()) {
    StoreInHoleBottomDialogFullscreen::show(_item);
  }
}

void StoreInHoleBottomDialog_v2::buyItem() {
  if (!store()) return;
  const Callback<bool> onAnswer = bind(&StoreInHoleBottomDialog_v2::onPurchaseComplete);
  InAppPurchase::buyProduct(_item.sku(), onAnswer.weak());
}

// After a purchase the preview still runs: the player can tap a card at once.
void StoreInHoleBottomDialog_v2::onPurchaseComplete(bool success) {
  _purchasing = false;
  // A failed purchase closes the dialog; a successful one leaves it open unless it has become
  // outdated.
  if (!success || _isOutdated) close();
}
