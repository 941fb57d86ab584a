/*
 * Shows several offers for one power-up on a single board, where each place is a pack, the bundle
 * or the way to the offer wall. Packs get a real button with a price, while the other places
 * remain clickable pieces of the picture; a null entry in _buyButtons tells them apart throughout.
 * Clicks from both arrive in choose, which buys a pack in place or closes the board and leads
 * elsewhere. During a purchase _purchasePlace remembers the pack and the board takes no input;
 * success deals the cards and closes, failure opens the board again.
 */
#include "game/hole/store/StoreInHoleBottomDialogFullscreenTiered.h"

#include <algorithm>
#include <string>
#include <utility>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/store/Offer.h"
#include "game/hole/store/StatusPlank.h"
#include "game/hole/store/StoreInHoleBottomDialogFullscreen.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/ui/Button.h"
#include "game/services/marketing/TapjoyInterface.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"

namespace {

using TieredOffer = StoreInHoleBottomDialogFullscreenTiered;

// At rest the spinner has this scale and is fully transparent; showSpinner grows it to 1 and
// hideSpinner shrinks it back.
constexpr double HiddenSpinnerScale = 0.3;

std::string buyButtonName(std::size_t place) {
  return "inst_BuyButton" + std::to_string(place);
}

}  // namespace

std::shared_ptr<DialogBase> TieredOffer::show(const PremiumItems::Item& item, const Callback<>& onClose,
                                              const Callback<>& onShow) {
  if (!TierOffers::of(item)) return StoreInHoleBottomDialogFullscreen::show(item, onClose, onShow);
  const auto dialog = make<TieredOffer>(item, onClose);
  dialog->show(onShow);
  return dialog;
}

TieredOffer::StoreInHoleBottomDialogFullscreenTiered(const PremiumItems::Item& item,
                                                     const Callback<>& onClose)
    : OfferBoard(item.sku(), onClose), _item(item) {}

void TieredOffer::beforeClose(const Callback<>& goOn) {
  // Names the base class, since a plain beforeClose would call this override again without end.
  const auto leave = [dialog = self(this), goOn] { dialog->OfferBoard::beforeClose(goOn); };
  _failurePlank ? _failurePlank->lower(leave) : leave();
}

void TieredOffer::onLeaving() {
  // The place is set only between buyItem and the purchase's answer, so it also tells whether a
  // purchase is running.
  if (_purchasePlace) InAppPurchase::showSign();
}

// Building.

bool TieredOffer::build() {
  const auto offers = TierOffers::of(_item);  // the prices may have brought the bundle
  if (!offers) return false;
  _offers = *offers;
  const auto art = Platform::the().symbols->create("item_dialog_segmented");
  Offer::write(*art, "inst_BannerTitle",
               LocalizedStrings::toUpperCase(PremiumItems::getName(_item.item_id())));
  std::string description = Offer::description(_item);
  std::erase(description, '\n');  // which only scripts without spaces have here, for the narrow board
  Offer::write(*art, "inst_DescriptionText", description);
  std::vector<std::string> pieces = {"inst_BG", "inst_Spinner"};
  for (std::size_t place = 0; place < TierOffers::Count; ++place) {
    // Must run before hang: it writes on the art and fills _buyButtons. A place left without a
    // button is then listed as a piece, so that it can be found by name in the picture below.
    setUpOffer(*art, place);
    if (!_buyButtons[place]) pieces.push_back(buyButtonName(place));
  }
  hang(art, pieces, art->find("inst_closeBtn"));

  for (std::size_t place = 0; place < TierOffers::Count; ++place) {
    if (_buyButtons[place]) {
      addChild(_buyButtons[place]);
      continue;
    }
    const auto special = _picture->getChildByName(buyButtonName(place));
    special->addEventListener(Util::TouchClickEvent, handlerOf(place));
  }
  _spinner = _picture->getChildByName("inst_Spinner");
  StoreLook::scale(*_spinner, HiddenSpinnerScale);
  _spinner->setAlpha(0);
  return true;
}

// The last frame of a card array shows the bundle, those before it ever more cards.
void TieredOffer::setUpOffer(Clip& art, std::size_t place) {
  constexpr double CardScale = 1.15;
  const auto& [kind, sku] = _offers.places[place];
  const bool isPack = kind == TierOffers::Kind::Pack, isBundle = kind == TierOffers::Kind::Bundle;
  const int count = isPack ? InAppPurchase::getProductBySKU(sku).quantity : 0;
  const auto cards = art.findAs<Clip>("inst_CardArray" + std::to_string(place));
  // With five frames, a pack of 3 shows frame 3, a pack of 10 stops at frame 4 and the bundle
  // takes frame 5. The offer wall has a count of 0 and is raised to frame 1.
  cards->gotoAndStop(isBundle ? cards->totalFrames() : std::clamp(count, 1, cards->totalFrames() - 1));
  Offer::showCards(*cards, _item.item_id(), CardScale);
  if (count > 1) Offer::write(*cards, "inst_CardMultiplier", "x" + std::to_string(count));
  for (const char* badge : {"inst_CardMultiplier", "inst_BundleBadge"}) {
    // A single card, the bundle and the offer wall carry no badge. Asking has first allows for
    // frames without one.
    if (count <= 1 && cards->has(badge)) cards->find(badge)->removeFromParent();
  }

  const auto button = art.findAs<Clip>(buyButtonName(place));
  // Leaves _buyButtons empty at this place, which is how build and updatePrices recognise a
  // special offer.
  if (!isPack) return Offer::write(*button, "inst_bundle_text", L[isBundle ? "SPECIAL_OFFER" : "FREE_OFFER"]);
  _buyButtons[place] = Offer::takeButton(*button, handlerOf(place));
}

Listener TieredOffer::handlerOf(std::size_t place) {
  // The board holds the buttons and the picture that keep this handler, so a strong pointer would
  // make a cycle and the board would never be freed.
  return [weakDialog = std::weak_ptr(self(this)), place] {
    if (const auto dialog = weakDialog.lock()) dialog->choose(place);
  };
}

void TieredOffer::updatePrices() {
  for (std::size_t place = 0; place < TierOffers::Count; ++place) {
    if (_buyButtons[place]) Offer::showPrice(*_buyButtons[place], _offers.places[place].sku);
  }
}

bool TieredOffer::sells(const std::string& sku) const {
  const auto isIt = [&](const TierOffers::Place& place) {
    // Places for the bundle and the offer wall do not count, even if their sku matches.
    return place.kind == TierOffers::Kind::Pack && place.sku == sku;
  };
  return std::ranges::any_of(_offers.places, isIt);
}

// Choosing.

void TieredOffer::choose(std::size_t place) {
  const TierOffers::Kind kind = _offers.places[place].kind;
  if (kind == TierOffers::Kind::Pack) return buyItem(place);
  if (kind == TierOffers::Kind::OfferWall) return openOfferWall();
  close();
  Offer::openBundle();
}

void TieredOffer::openOfferWall() {
  close();
  // Takes along the item's id rather than the board, which is already closing when the sign-in
  // ends.
  TapjoyInterface::signInFirst([itemId = _item.item_id()] { TapjoyInterface::showOffersByItemID(itemId); });
}

void TieredOffer::buyItem(std::size_t place) {
  // Set before the purchase starts, so that even an immediate answer finds it.
  _purchasePlace = place;
  interactive = false;
  showSpinner();
  Offer::holdCount(_item.item_id());
  // The callback holds the board, so the answer can still release the count after the board has
  // closed.
  InAppPurchase::buyProduct(
      _offers.places[place].sku, [dialog = self(this)](bool success) { dialog->onPurchaseComplete(success); },
      "", false);
}

void TieredOffer::onPurchaseComplete(bool success) {
  constexpr double AboveButton = 150;
  // Emptied first, so that a close from here on no longer counts as leaving a running purchase.
  // The optional has a value because buyItem has set it.
  const std::size_t place = *std::exchange(_purchasePlace, std::nullopt);
  Offer::releaseCount(_item.item_id(), success && !_closing);
  if (_closing) return;
  hideSpinner();
  if (success) {
    const Button& button = *_buyButtons[place];
    const int count = InAppPurchase::getProductBySKU(_offers.places[place].sku).quantity;
    // The button is a child of the board, so the board's position is added. With the board at
    // (400, 300) and the button at (50, 100), the cards start at (450, 250). The button exists, as
    // only packs reach buyItem.
    Offer::deal({{_item.item_id(), count}}, {x() + button.x(), y() + button.y() - AboveButton});
    return closeSoon();
  }
  interactive = true;
  updatePrices();
  // Made at the first failure and kept for later ones; beforeClose lowers it if it exists.
  if (!_failurePlank) _failurePlank = make<StatusPlank>(L["PURCHASE_FAIL"]);
  _failurePlank->raise();
}

// The spinner.

void TieredOffer::showSpinner() {
  constexpr double GrowSeconds = 0.3, TurnSeconds = 0.9;
  _spinnerFade.halt();
  // Alpha starts from its present value, so a spinner caught while fading out does not flicker.
  _spinnerFade = GenericEaser::scaleTo(_spinner, 1, 1, GrowSeconds, GenericEaser::BOUNCE)
                     ->addProp("alpha", _spinner->alpha(), 1);
  // A spinner called back before it has shrunk away is still turning, and a new turn would throw
  // it back to 0 degrees.
  if (_spin.isRunning()) return;
  const auto turn = GenericEaser::ease(_spinner, TurnSeconds, GenericEaser::LINEAR);
  turn->Repeat = true;
  _spin = turn->addProp("rotation", 0, 360);
}

void TieredOffer::hideSpinner() {
  constexpr double Seconds = 0.2;
  _spinnerFade.halt();
  // The turn stops only once the spinner has shrunk and faded, so it does not stand still in
  // sight.
  _spinnerFade = GenericEaser::scaleTo(_spinner, HiddenSpinnerScale, HiddenSpinnerScale, Seconds,
                                       GenericEaser::ACCEL, [dialog = self(this)] { dialog->_spin.halt(); })
                     ->addProp("alpha", _spinner->alpha(), 0);
}
