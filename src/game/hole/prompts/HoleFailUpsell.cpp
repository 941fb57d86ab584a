/*
 * Asks the player what to do once the cards have run out, with one of two layouts: a plain board
 * to end or retry the hole, or, close to a win, an offer of an item that may finish it.
 * suggestItem decides once, in the constructor, and _suggestedItem then steers the building, the
 * label and onKeepGoing. Extra cards go through PlusCards::buy, onCardsBought and handOverCards
 * while the dialog stands; for another item it closes first and the store takes over. Buying takes
 * time, so the board and _closing are checked again on the way.
 */
#include "game/hole/prompts/HoleFailUpsell.h"

#include <limits>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PlayerItemsEvent.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/StoreSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/prompts/FailureBoard.h"
#include "game/hole/prompts/PlusCards.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/effects/Sparks.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/display/Clip.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortRect.h"

namespace {

constexpr double UpsellHiddenY = -230;  // the board's lower edge is out of sight

bool isCloseToWinning(const PlayBoard& board) {
  const auto& challenge = board.Holechallenge;
  // A hole without a challenge passes, and CLEARTAB passes without isMet being asked.
  const bool isMet = !challenge || challenge->type == HoleChallenge::CLEARTAB || challenge->isMet();
  return isMet && board.isLastTableau();
}

// Of the table's rows that apply, the one for the fewest cards.
int suggestItem(const PlayBoard& board) {
  if (!StoreInHoleBase::storeUnlocked() || !isCloseToWinning(board) ||
      PlayerItems::getCurrentHoleID() < GameSettings::MinHoleForUpsellPurchases) {
    return HoleFailUpsell::NoSuggestion;
  }
  const int cardsLeft = board.getNumberRemainingCardsInHole();
  int item = HoleFailUpsell::NoSuggestion, fewestCards = std::numeric_limits<int>::max();
  for (const Value& entry : GameSettings::HoleFailedSuggestedPurchases) {
    const ValueMap& row = entry.map();
    const int cards = row["numCards"].integer(), id = row["itemID"].integer();
    // A row applies up to its number of cards and from its number of fails on, if its item is open
    // at this hole. With rows for 3 and 5 cards and enough fails, 2 cards left fit both and the
    // row for 3 wins, while 4 left fit only the row for 5. Of two rows for the same number, the
    // earlier one stays.
    const bool applies = cardsLeft <= cards && LocalStorage::ConsecutiveFails() >= row["fails"].integer() &&
                         !PremiumItems::isLockedFromHole(id, board.Hole->id);
    if (applies && cards < fewestCards) {
      item = id;
      fewestCards = cards;
    }
  }
  // An id that PremiumItems doesn't know falls back to the plain board. labelKeepGoing relies on
  // this when it reads the item's sku without a check.
  return PremiumItems::getItem(item) ? item : HoleFailUpsell::NoSuggestion;
}

std::string inCapitals(const char* key) {
  return LocalizedStrings::toUpperCase(L[key]);
}

}  // namespace

void HoleFailUpsell::open(const std::shared_ptr<PlayBoard>& board) {
  make<HoleFailUpsell>(board)->show();
}

// Building.

void HoleFailUpsell::closeOpenDialog() {
  if (const auto dialog = findOpen<HoleFailUpsell>()) dialog->close();
}

// The board must exist here, since it is read at once. The choice is not made again later, so the
// layout and what its buttons do stay in step even when the inventory changes.
HoleFailUpsell::HoleFailUpsell(const std::shared_ptr<PlayBoard>& board)
    : DialogBase(true), _board(board), _suggestedItem(suggestItem(*board)) {}

void HoleFailUpsell::initDialog() {
  constexpr Point Corner{336, -178};
  constexpr double CloseScale = 0.8, CloseTurn = 15;
  if (_suggestedItem == NoSuggestion) {
    buildPlain(FailureBoard::art(FailureBoard::OutOfCards, "OH_NO"));
  } else {
    buildOffer(FailureBoard::art(FailureBoard::Offer, "SO_CLOSE"));
  }
  initCloseButton(ButtonStyle::RedX, "", Corner.x, Corner.y);
  _closeButton->name = "close";
  StoreLook::scale(*_closeButton, CloseScale);
  _closeButton->setRotation(CloseTurn);
  showCloseButton();
  // The dialog starts above the screen, at the height from which moveIn slides it down.
  StoreLook::place(*this, {AppBase::ScreenWidth / 2.0, UpsellHiddenY});
}

void HoleFailUpsell::buildPlain(const std::shared_ptr<Clip>& art) {
  writeArtText(*art, "inst_youveRunOutOfCardsTxt", L["OUT_OF_CARDS"]);
  writeArtText(*art, "inst_endHoleText", inCapitals("END_HOLE"));
  writeArtText(*art, "inst_tryAgainText", inCapitals("TRY_AGAIN"));
  const auto board =
      addChild(VortUtils::spriteToVortElement(art, {"inst_BG", "inst_endHoleBtn", "inst_tryAgainBtn"}));
  // Both are kept as members because GiveUp needs the picture that was tapped.
  _endHoleBtn = board->getChildByName("inst_endHoleBtn");
  _tryAgainBtn = board->getChildByName("inst_tryAgainBtn");
  _endHoleBtn->addEventListener(Util::TouchClickEvent, bind(&HoleFailUpsell::onEndHole));
  _tryAgainBtn->addEventListener(Util::TouchClickEvent, bind(&HoleFailUpsell::onTryAgain));
}

void HoleFailUpsell::buildOffer(const std::shared_ptr<Clip>& art) {
  const auto game = _board.lock();
  const int cardsLeft = game->getNumberRemainingCardsInHole();
  const std::string count = L[cardsLeft == 1 ? "SINGLE_CARD_LEFT_TO_CLEAR" : "CARDS_LEFT_TO_CLEAR"];
  const bool sellsCards = _suggestedItem == PremiumItems::ITEMID_PLUS5;
  writeArtText(*art, "inst_onlyXCardsToClearTxt",
               LocalizedStrings::fill(count, {{"%x%", std::to_string(cardsLeft)}}));
  writeArtText(*art, "inst_getSomeHelpTxt", inCapitals("GET_HELP"));
  writeArtText(*art, "inst_quantity", PlusCards::label());
  art->find("inst_upsellIcon")->visible = sellsCards;
  art->find("inst_endHoleHeart")->visible = !Daily::isDaily(game->Hole->id);  // which costs no life

  const auto endHole = ButtonUtils::swapMCForButton(art->find("inst_upsellEndHole"), ButtonStyle::OrangeMed,
                                                    inCapitals("END_HOLE"), bind(&HoleFailUpsell::onEndHole));
  _keepGoingBtn =
      ButtonUtils::swapMCForButton(art->find("inst_upsellKeepGoing"), ButtonStyle::GreenBig,
                                   inCapitals("KEEP_GOING_BASIC"), bind(&HoleFailUpsell::onKeepGoing));
  const auto iconPlace = art->find("inst_offer");
  const auto board =
      addChild(VortUtils::spriteToVortElement(art, {"inst_BG", "inst_upsellIcon", "inst_endHoleHeart"}));
  _icons = make<VortElementContainer>();
  StoreLook::place(*_icons, {iconPlace->x(), iconPlace->y()});
  endHole->name = "endHole";
  _keepGoingBtn->name = "keepGoing";
  for (const auto& piece : {_icons, std::shared_ptr<VortElementContainer>(_keepGoingBtn),
                            std::shared_ptr<VortElementContainer>(endHole)}) {
    // Each piece goes in right above the background and pushes the earlier ones forward. From back
    // to front this gives background, end button, keep-going button, icons, and then the tag and
    // heart.
    board->addChildAt(piece, 1);  // under tag and heart
  }

  // Another item needs neither a price nor a watch on its count: the button keeps its plain label,
  // and the store deals with the purchase.
  if (!sellsCards) return addItemPicture();
  PlusCards::addBacks(*_icons);
  KestrinTarvo::Singleton->addEventListener(PlayerItemsEvent::ItemUpdateEvent,
                                            bind(&HoleFailUpsell::onCountUpdate));
  labelKeepGoing();
}

void HoleFailUpsell::addItemPicture() {
  constexpr double Scale = 0.75, Turn = 10, SparkScale = 1.5;
  _icons->setRotation(Turn);
  // Added before the picture, the sparks lie behind it. If none can be made, the picture stands
  // alone.
  if (const auto sparks = Sparks::make(Particles::JokerWildConfig)) {
    StoreLook::scale(*_icons->addChild(sparks), SparkScale);
    sparks->start();
  }
  StoreLook::addCentered(*_icons, StoreLook::itemPicture(_suggestedItem), {}, Scale);
}

bool HoleFailUpsell::ownsSuggestion() const {
  return PlayerItems::getInventoryItemCount(_suggestedItem) > 0;
}

// Cards that the player owns cost nothing.
void HoleFailUpsell::labelKeepGoing() {
  if (ownsSuggestion()) return _keepGoingBtn->setLabel(inCapitals("KEEP_GOING_BASIC"));
  // The price comes through a callback, and until then the button keeps the label it has.
  InAppPurchase::getProductBySkuWithCallback(PremiumItems::getItem(_suggestedItem)->sku(),
                                             bind(&HoleFailUpsell::onPrice));
}

void HoleFailUpsell::onPrice(const InAppProduct& product) {
  // By the time the price arrives the dialog may be closing, or the player may own the item, and
  // then a price would be wrong on the button.
  if (!_closing && !ownsSuggestion()) _keepGoingBtn->setLabel(product.localizedPrice);
}

// They may come while the dialog stands: paid for earlier, or as a prize.
void HoleFailUpsell::onCountUpdate(PlayerItemsEvent& event) {
  if (!_closing && event.Data["ID"].integer() == _suggestedItem) labelKeepGoing();
}

// Coming and going.

void HoleFailUpsell::moveIn(const Callback<>& onArrived) {
  constexpr double Seconds = 0.3, ShownY = AppBase::ScreenHeight / 2.0 - 30;
  slideIn(UpsellHiddenY, ShownY, Seconds, onArrived);
}

void HoleFailUpsell::moveOut(const Callback<>& onGone) {
  constexpr double Seconds = 0.2;
  // After the back key, too, the board comes back to its question.
  if (const auto board = _board.lock(); board && board->Running) board->resetIdleness();
  slideOut(UpsellHiddenY, Seconds, onGone);
}

void HoleFailUpsell::cleanup() {
  tellClosed();
  DialogBase::cleanup();
}

// The choices.

void HoleFailUpsell::onClickClose(Event&) {
  // This only puts the question off: the hole isn't ended, and the board goes over to its smaller
  // prompt.
  close();
  if (const auto board = _board.lock()) board->showHoleFailMini();
}

// The end of the hole closes the dialog.
void HoleFailUpsell::onEndHole() {
  // GiveUp acts on the board only after a delay, so the dialog stops taking taps now and no second
  // choice can follow.
  interactive = false;
  GiveUp::begin(_board.lock(), GiveUp::Way::Abandon, _endHoleBtn);
}

void HoleFailUpsell::onTryAgain() {
  interactive = false;
  GiveUp::begin(_board.lock(), GiveUp::Way::Restart, _tryAgainBtn);
}

void HoleFailUpsell::onKeepGoing() {
  interactive = false;
  if (_suggestedItem != PremiumItems::ITEMID_PLUS5) return offerPowerup();
  // What is paid for is given also when the dialog has been closed meanwhile.
  PlusCards::buy([dialog = self(this)](bool isUsed) { dialog->onCardsBought(isUsed); });
}

void HoleFailUpsell::onCardsBought(bool isUsed) {
  constexpr double LightenSeconds = 0.1;
  const auto board = _board.lock();
  if (!isUsed) {
    // Nothing was used, so the player may choose again, unless the dialog is already on its way
    // out.
    interactive = !_closing;
  } else if (!board) {
    close();
  } else if (_closing) {
    // There is no dialog left to stage the hand-over, so the board gets the cards directly.
    PlusCards::give(*board);
  } else {
    // The board takes no taps from here until handOverCards has sent the cards off. The exchange
    // below empties _darken, so the member no longer refers to the shade that is fading.
    _noTaps = board->taps.hold("bought cards");
    GenericEaser::fadeOut(std::exchange(_darken, nullptr), LightenSeconds, nullptr, true);
    HoleTime::callAfter(bind(&HoleFailUpsell::handOverCards), LightenSeconds);
  }
}

// The dialog steps behind the piles, for the cards to fly in front of it.
void HoleFailUpsell::handOverCards() {
  constexpr double SecondsToClose = 0.4;
  const auto board = _board.lock();
  if (!board) return close();
  // A dialog that began to close during the fade is left where it is, but the cards are still
  // handed over below.
  if (!_closing)
    StoreLook::lift(self(this), *board->CardStage, board->CardStage->getChildIndex(board->DrawArea.get()));
  // The flight is given the dialog's icons, so the dialog is dismissed only 0.4 seconds later.
  PlusCards::flyIn(board, *_icons);
  _noTaps.release();
  HoleTime::callAfter(bind(&HoleFailUpsell::dismiss), SecondsToClose);
}

// A player who turns the offer down is asked again.
void HoleFailUpsell::offerPowerup() {
  const int item = _suggestedItem;
  close();
  const auto board = _board.lock();
  if (!board || !board->Store) return;
  // An item already owned needs no purchase, so the store's ordinary item dialog is enough.
  if (ownsSuggestion()) return board->Store->showStoreItemDialog(item);
  // The callback can outlive this dialog, so it carries the item's id and a weak hold on the board
  // instead of the dialog.
  board->Store->showFullscreenItemDialog(item, [weakBoard = _board, item] {
    const auto asking = weakBoard.lock();
    // A count above zero means that the player has the item now, and a hole that no longer runs
    // has nothing to ask. Otherwise the board opens the question afresh, and the suggestion is
    // worked out anew.
    if (asking && asking->Running && PlayerItems::getInventoryItemCount(item) == 0)
      asking->showHoleFailUpsell();
  });
}
