/*
 * Offers a bundle on a board whose list, card stacks and texts are filled from the product, and
 * carries out its purchase. A tap on the buy button blocks input, holds the item counts and stops
 * the lives display before the purchase starts; its answer undoes these holds and, on success,
 * leads to dealing the goods. The dialog may begin to close at any point between, so the later
 * steps ask _closing again. The purchase is reported and the caller told even then.
 */
#include "game/hole/store/BundleDialog.h"

#include <algorithm>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/LocalStorage.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/GoodsTargets.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/services/Locale.h"

// The shop's screen gives the focus back like a return to the game: that is no moment for another offer.
BundleDialog::Ptr BundleDialog::introduce(const Callback<>& onClose, const Callback<bool>& onPurchaseComplete,
                                          const Callback<>& onShow) {
  const int tier = PlayerItems::getBundleOfferTier();
  // A tier of -1 means no offer, and a tier that was introduced last is not introduced again.
  if (tier == -1 || tier == LocalStorage::LastOfferedBundle() || InAppPurchase::isPurchasing())
    return nullptr;
  LocalStorage::setLastOfferedBundle(tier);
  return show(PlayerItems::getBundleOfferSku(), LOCATION_MAP, onClose, onPurchaseComplete, onShow);
}

BundleDialog::Ptr BundleDialog::show(const std::string& sku, const std::string& triggerLocation,
                                     const Callback<>& onClose, const Callback<bool>& onPurchaseComplete,
                                     const Callback<>& onShow) {
  // The caller's onClose still runs, so whatever waits for the end of the dialog goes on;
  // onPurchaseComplete is not called.
  if (sku.empty()) {
    onClose();
    return nullptr;
  }
  const auto dialog = make<BundleDialog>(sku, triggerLocation, onClose, onPurchaseComplete);
  dialog->show(onShow);
  return dialog;
}

BundleDialog::BundleDialog(std::string sku, std::string triggerLocation, const Callback<>& onClose,
                           const Callback<bool>& onPurchaseComplete)
    : OfferBoard(std::move(sku), onClose),
      _triggerLocation(std::move(triggerLocation)),
      _onPurchaseComplete(onPurchaseComplete.weak()) {}

// Building.

bool BundleDialog::build() {
  _contents = BundleContents(InAppPurchase::getProductBySKU(_sku));
  // A bundle without a single usable item stops here, before any art is made.
  if (_contents.goods.empty()) return false;
  const auto art = Platform::the().symbols->create("link_bundleUpsellDialog");
  art->name = "bundle";
  art->find("inst_heartItem")->visible = _contents.hasLives();
  fillList(*art);
  fillCardStacks(*art);

  const std::string header = ownText("_HEADER"), tag = ownText("_TAG");
  Offer::write(*art, "inst_nameText",
               LocalizedStrings::toUpperCase(header.empty() ? L["BUNDLE_DEFAULT_HEADER"] : header));
  const std::string savings = std::to_string(_contents.savingsPercent());
  // A tag written for this bundle replaces the general one, and with it the computed percentage.
  Offer::write(*art, "inst_bundle_text",
               tag.empty() ? LocalizedStrings::fill(L["BUNDLE_TAG"], {{"%num%", savings}}) : tag);

  _buyButton = Offer::takeButton(*art->find("inst_buyButton"), bind(&BundleDialog::buyItem));
  hang(art, {art->name}, art->find("inst_closeButton"));
  addChild(_buyButton);
  return true;
}

std::string BundleDialog::ownText(const char* keyEnding) const {
  // The key is made of the prefix, the SKU and the ending, and is looked up only if it exists; the
  // empty result lets build() fall back on the general wording.
  const std::string key = "BUNDLE_" + plainUpperCase(_sku) + keyEnding;
  return L.hasOwnProperty(key) ? L[key] : "";
}

// A long list gets a longer paper, and then smaller letters.
void BundleDialog::fillList(DisplayContainer& art) const {
  constexpr double MostGrowth = 1.5, RoomMade = 20;
  const auto list = art.findAs<DisplayContainer>("inst_bundleItemGroup");
  // The spacing comes from the first two lines of the art, so it must hold at least two. Both
  // values are taken before lines are added or removed.
  const double usualHeight = list->height(), step = list->childAt(1)->y() - list->childAt(0)->y();
  int count = 0;
  for (const std::string& text : _contents.lines()) {
    // The lines of the art are used first; further ones are made and hung one step below the last.
    if (count == list->numChildren()) {
      list->addChild(Platform::the().symbols->create("link_bundleUpsellLineItem"));
      list->childAt(count)->setY(list->childAt(count - 1)->y() + step);
    }
    Offer::write(static_cast<DisplayContainer&>(*list->childAt(count++)), "inst_itemDescription", text);
  }
  while (list->numChildren() > count) list->childAt(count)->removeFromParent();

  // Half a step of tolerance: with a usual height of 160 and a step of 40 the limit is 180, so 4
  // lines fit and 5 make the paper grow.
  if (count * step > usualHeight + step / 2) {
    const auto paper = art.find("inst_paper");
    // Half the paper's growth, less the lift it gets below: for a height of 400 that is 100 - 20 =
    // 80. It has to come before the scaling, which changes paper->height().
    list->setY(list->y() + (MostGrowth - 1) * paper->height() / 2 - RoomMade);  // as the paper's middle
    paper->setScaleY(paper->scaleY() * MostGrowth);
    paper->setY(paper->y() - RoomMade);
    for (const auto& piece : {art.find("inst_buyButton"), art.find("inst_bundleDescr")}) {
      piece->setY(piece->y() + RoomMade);
    }
    // The grown paper has room for 1.5 times the usual height. With 160 as usual that is 240, so a
    // list of 300 shrinks to 0.8 and one of 200 keeps its size.
    const double shrink = std::min(1.0, MostGrowth * usualHeight / list->height());
    list->setScaleX(shrink);
    list->setScaleY(shrink);
  }
  // Centres the list in its usual height, using the height after any shrinking: a list of 80 in
  // 160 moves down by 40, a taller one moves up.
  list->setY(list->y() + (usualHeight - list->height()) / 2);
}

void BundleDialog::fillCardStacks(DisplayContainer& art) const {
  constexpr int Stacks = 3;
  constexpr double Overhang = 1.05;
  SymbolLibrary& symbols = *Platform::the().symbols;
  const double cardWidth = Overhang * symbols.create("link_placeholderCard")->width();
  const auto stackAt = [&](int place) { return art.findAs<Clip>("inst_cardGroup" + std::to_string(place)); };
  int filled = 0;
  for (const auto& [itemId, count] : _contents.goods) {
    const std::string picture = PremiumItems::imageClass(itemId);
    // Goods without a picture take up no stack, and those after the third picture appear in the
    // list alone.
    if (picture.empty() || filled == Stacks) continue;
    const auto stack = stackAt(filled++);
    // The frame follows the count up to the last one: 7 cards on a clip of 5 frames show frame 5.
    stack->gotoAndStop(std::min(count, stack->totalFrames()));
    // Brings the picture to 1.05 times the placeholder's width: with a placeholder of 100, a
    // picture 210 wide is scaled by 0.5.
    Offer::showCards(*stack, itemId, cardWidth / symbols.create(picture)->width());
  }
  while (filled < Stacks) stackAt(filled++)->removeFromParent();
}

void BundleDialog::updatePrices() {
  Offer::showPrice(*_buyButton, _sku);
}

// Buying.

void BundleDialog::buyItem() {
  // Blocks a second tap while the purchase runs; it is lifted only after a failure, since success
  // closes the dialog.
  interactive = false;
  for (const Offer::Goods& goods : _contents.goods) Offer::holdCount(goods.itemId);
  letStripFollowLives(false);
  // The callback holds the dialog itself, so the answer finds it even if it has left the screen.
  InAppPurchase::buyProduct(_sku,
                            [dialog = self(this)](bool success) { dialog->onPurchaseComplete(success); });
}

void BundleDialog::letStripFollowLives(bool follows) const {
  // Does nothing without a strip, or if the bundle has no lives.
  if (const auto strip = GoodsTargets::strip(); strip && _contents.hasLives())
    strip->enableLivesUpdate(follows);
}

void BundleDialog::onLeaving() {
  // The dialog can leave before the purchase is answered, and the strip must not stay cut off from
  // the lives.
  letStripFollowLives(true);
}

// Another dialog may have closed this one meanwhile: then nothing flies, and all else happens.
void BundleDialog::onPurchaseComplete(bool success) {
  for (const Offer::Goods& goods : _contents.goods) Offer::releaseCount(goods.itemId, success && !_closing);
  letStripFollowLives(true);
  if (success) {
    const auto store = Offer::store();
    // An open store first removes the bundle and deals the goods as its callback; without a store
    // they are dealt at once.
    store
        ? store->removeItemFromStore(PremiumItems::ITEMID_STOREBUNDLE, bind(&BundleDialog::dispensePowerups))
        : dispensePowerups();
  } else if (!_closing) {
    // After a failure the dialog is ready for another try, with its prices written anew.
    updatePrices();
    interactive = true;
  }
  reportPurchase(success);
  _onPurchaseComplete(success);
}

void BundleDialog::reportPurchase(bool success) const {
  ValueMap figures;
  figures["location"] = _triggerLocation;
  figures["purchase"] = success ? "1" : "0";
  EventUtils::customEvent(_sku, 1, 1, {"special_spend", "premium_currency_spend", "bundle_purchase"},
                          figures);
}

void BundleDialog::dispensePowerups() {
  // The dialog may have begun to close while the store removed the bundle. The counts were
  // released with true in expectation of the deal, so they are released again with false.
  if (_closing) {
    for (const Offer::Goods& goods : _contents.goods) Offer::releaseCount(goods.itemId, false);
    return;
  }
  closeSoon();
  // The goods start from the dialog's own position.
  Offer::deal(_contents.goods, {x(), y()});
}
