/*
 * Gathers the steps that dialogs selling power-ups share. A dialog waits for its price with
 * awaitPrice, fills its art with write, showCards and takeButton, and sets the button with
 * showPrice. Around a purchase, holdCount freezes the number on the item's slot, deal sends the
 * cards flying, and releaseCount lets the slot catch up. No state is kept here: the spinner, the
 * art and the buttons stay with the caller.
 */
#include "game/hole/store/Offer.h"

#include <algorithm>

#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/cards/CardBoard.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/kit/loading/RefreshingData.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/DispensePowerupCards.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "platform/services/Locale.h"

// With a known price `build` runs before this returns, and the spinner is left alone. Otherwise
// the spinner is set before the product is asked for, so that `build` finds it there to release
// even if the answer comes at once.
void Offer::awaitPrice(const std::string& sku, bool dimmer, Gate::Hold& spinner, const Callback<>& build) {
  if (InAppPurchase::getProductBySKU(sku).isPriceAvailable()) return build();
  spinner = RefreshingData::show(dimmer);
  InAppPurchase::getProductBySkuWithCallback(sku, [build] { build(); });
}

void Offer::showPrice(Button& button, const std::string& sku) {
  const InAppProduct& product = InAppPurchase::getProductBySKU(sku);
  const bool isForSale = product.isPriceAvailable() && product.quantity > 0;
  if (!isForSale) Console::warning("Not for sale, for want of a price or of goods: " + sku);
  button.setLabel(isForSale ? product.localizedPrice : L["NOT_AVAILABLE"]);
  isForSale ? button.enable() : button.disable();
}

std::string Offer::description(const PremiumItems::Item& item) {
  return L["ITEM_" + plainUpperCase(item.name()) + "_INFO_DESCRIPTION_FULLSCREEN"];
}

void Offer::write(DisplayContainer& art, std::string_view name, std::string_view text) {
  const auto field = art.findAs<TextField>(name);
  Util::setText(field, text);
  // Half of the spare height goes above the text: a box of 60 with a text of 40 moves the field
  // down by 10, less the gutter. The shift adds to the present y, so a second call for the same
  // field would move it again.
  field->setY(field->y() + (field->boxHeight() - field->textHeight()) / 2 - TextField::Gutter);
}

void Offer::showCards(DisplayContainer& art, int itemId, double scale) {
  // The loop runs over a copy of the list, because replaceChild changes the children during it.
  for (const auto& piece : std::vector(art.children())) {
    if (piece->symbolName() == "link_placeholderCard" || piece->name == "inst_tempCard") {
      const auto picture = Platform::the().symbols->create(PremiumItems::imageClass(itemId));
      const Rect bounds = picture->localBounds();
      // Brings the middle of the picture to the card's origin: bounds that start at 0 and are 100
      // wide give x = -50. The card then turns and scales about its middle.
      picture->setX(-bounds.x - bounds.width / 2);
      picture->setY(-bounds.y - bounds.height / 2);
      const auto card = make<DisplayContainer>();
      card->addChild(picture);
      card->setTransform(piece->transform());
      // After the transform, so that the placeholder gives its place and rotation but not its
      // size.
      card->setScaleX(scale);
      card->setScaleY(scale);
      art.replaceChild(piece.get(), card);
    } else if (const auto group = std::dynamic_pointer_cast<DisplayContainer>(piece)) {
      showCards(*group, itemId, scale);
    }
  }
}

std::shared_ptr<Button> Offer::takeButton(DisplayObject& placeholder, const Listener& onPress) {
  constexpr double TextMargin = 18;
  const auto button = make<Button>(ButtonStyle::GreenMed, "", onPress, TextMargin, -1, true);
  button->name = placeholder.name;
  button->setX(placeholder.x());
  button->setY(placeholder.y());
  button->setRotation(placeholder.rotation());
  button->setScaleX(placeholder.scaleX());
  button->setScaleY(placeholder.scaleY());
  placeholder.removeFromParent();
  return button;
}

std::shared_ptr<StoreInHoleBase> Offer::store() {
  return KestrinTarvo::isGameInProgress() ? CardBoard::current()->Store : nullptr;
}

void Offer::holdCount(int itemId) {
  if (const auto shelf = store()) shelf->pauseStoreItemDisplayUpdate(itemId);
}

// Also in a hole that is over: added time may set it going again.
void Offer::releaseCount(int itemId, bool cardsFollow) {
  const auto board = CardBoard::current();
  // If cards follow, the slot is freed without a redraw, and StoreInHoleBase::itemArrived draws
  // the new count when it is called for the item.
  if (board && board->Store) board->Store->unpauseStoreItemDisplayUpdate(itemId, !cardsFollow);
}

void Offer::deal(const std::vector<Goods>& goods, Point from) {
  constexpr int MostPictures = 25;  // of one item: the server may name any quantity
  constexpr double StartScale = 0.3;
  std::vector<int> items, counts;
  for (const auto& [itemId, count] : goods) {
    items.push_back(itemId);
    // Caps the pictures only: 40 bought cards fly as 25.
    counts.push_back(std::min(count, MostPictures));
  }
  make<DispensePowerupCards>(items, counts, from, StartScale);
}

// The offer may have come during the hole: then the store has no slot for it.
void Offer::openBundle() {
  if (const auto shelf = store()) shelf->showBundleItemDialog(PlayerItems::getBundleOfferSku());
}
