/*
 * Slides two separate pieces in from opposite edges: a plank with abandon and restart from the
 * top, and a card offer with its seller from the bottom. show and close flip _isOpen and set the
 * slides going. The offer moves straight away, but the plank comes down only when the top bar's
 * message queue calls lowerPlank. A tap on the offer leads through hideOffer, buyCards and
 * onBought, with _isOpen looked at again after the waits.
 */
#include "game/hole/prompts/HoleFailScreen2.h"

#include <algorithm>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/Settings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "game/hole/prompts/PlusCards.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/Button.h"
#include "game/services/marketing/EventUtils.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"

namespace {

constexpr double BarSlideSeconds = 0.3;
constexpr double PlankX = AppBase::ScreenWidth / 2.0, PlankHiddenY = -360, PlankShownY = 0;
// Between the streak meter's post and the discard.
constexpr double OfferX = AppBase::ScreenWidth / 2.0 - 115, OfferScale = 0.8;
constexpr double OfferHiddenY = AppBase::ScreenHeight + 80, OfferShownY = AppBase::ScreenHeight - 26;
constexpr double SellerHiddenY = AppBase::ScreenHeight, SellerShownY = AppBase::ScreenHeight - 176;

// Where bought cards come from those played, there must be some.
bool hasCardsToSell(const GameBoard& board) {
  // The minimum counts only when the 52-card rules and the pull setting are both on; in other
  // cases cards are for sale at once. The std comparison goes by value, so a negative setting
  // would not turn into a huge unsigned number.
  return !board.shouldUse52CardDeckRules() || !GameSettings::Setting52Card_PullPlusCardsFromDraw ||
         std::cmp_greater_equal(board.PlayedPile.size(),
                                GameSettings::Setting52Card_MinPlayedCardsToOfferPlusCards);
}

void reportFirstOffer(const GameBoard* board) {
  // The seen flag is set right after the event, so this is sent once. A missing board or hole is
  // reported as course 0.
  if (Settings::hasSeen(Settings::TUTORIAL_5CARDS)) return;
  ValueMap figures;
  figures["course"] = board && board->Hole ? board->Hole->courseID : 0;
  EventUtils::customEvent("5_card_first_time", 1, 1, {"economy", "messaging", "messaging"}, figures);
  Settings::setSeen(Settings::TUTORIAL_5CARDS);
}

// Always five, whatever a use brings.
void addFanOfBacks(VortElementContainer& offer) {
  constexpr double Left = 80, Scale = 0.75;
  constexpr struct {
    double x, y, turn;
  } Backs[] = {{0, -3, -35}, {6, -7, -25}, {12, -9, -15}, {18, -11, -5}, {24, -14, 6}};
  for (const auto& back : Backs) {
    // The fan sits left of the button's origin: the first back lands at x -80, turned by -35, and
    // the last at x -56, turned by 6.
    StoreLook::addCentered(offer, CardImages::CardBackTexture, {back.x - Left, back.y}, Scale)
        ->setRotation(back.turn);
  }
}

}  // namespace

void HoleFailScreen2::setUp() {
  buildPlank();
  const PremiumItems::Item* const item = PremiumItems::getItem(PremiumItems::ITEMID_PLUS5);
  // With no item to sell, _buyButton and _bramwick stay null. showOffer tests for that, and the
  // offer's other steps run only after it has succeeded.
  if (!item || PremiumItems::isLocked(item->item_id())) return;
  buildOffer();
  reportFirstOffer(_board.lock().get());
}

void HoleFailScreen2::show() {
  // The offer comes only on the change from closed to open, but the plank is asked for on every
  // call, so that one displaced from the queue can return.
  if (!std::exchange(_isOpen, true)) showOffer();
  showQuitButton();
}

void HoleFailScreen2::close(bool shouldCleanup) {
  constexpr double SecondsToCleanUp = 0.5;
  if (!std::exchange(_isOpen, false)) return;
  hideOffer();
  hideQuitButton();
  // Half a second outlasts the slides of 0.3 seconds, so the pieces are out of sight before the
  // bar is removed.
  if (shouldCleanup) HoleTime::callAfter(bind(&HoleFailScreen2::cleanup), SecondsToCleanUp);
}

// The sheets of plank and Bramwick go with the bar.
void HoleFailScreen2::cleanup() {
  removeFromParent();
}

// The plank.

void HoleFailScreen2::buildPlank() {
  constexpr int SheetWidth = 800, SheetHeight = 600;
  const auto art = Platform::the().symbols->create("link_abandon_btn2");
  writeArtText(*art, "inst_AbandonHoleText", LocalizedStrings::toUpperCase(L["ABANDON"]));
  writeArtText(*art, "inst_RestartText", LocalizedStrings::toUpperCase(L["RESTART"]));
  _quitButton = addChild(VortUtils::spriteToVortElement(
      art, {"inst_plank", "inst_abandonBtn", "inst_restartBtn"}, SheetWidth, SheetHeight));
  _quitButton->name = "quitPlank";
  // The plank takes taps only from lowerPlank until raisePlank begins, not while it waits above
  // the screen.
  _quitButton->interactive = false;
  StoreLook::place(*_quitButton, {PlankX, PlankHiddenY});

  _abandonButton = _quitButton->getChildByName("inst_abandonBtn");
  _restartButton = _quitButton->getChildByName("inst_restartBtn");
  _abandonButton->addEventListener(Util::TouchClickEvent, bind(&HoleFailScreen2::onAbandon));
  _restartButton->addEventListener(Util::TouchClickEvent, bind(&HoleFailScreen2::onRestart));
}

// Over a tall tableau the plank is smaller, so that it hides no rank. Covered cards count too: play goes on.
void HoleFailScreen2::fitPlank() {
  constexpr double HalfWidth = 234, Height = 78, SmallestScale = 0.6;
  constexpr Rect Rank{-39, -58, 40, 35};  // on a card
  const auto board = _board.lock();
  if (!board) return;
  double scale = 1;
  for (const auto& card : board->tableauCards()) {
    const Rect rank = card->localTransform().bounds(Rank);
    // The gap from the plank's middle to the nearer edge of the rank, negative when the rank lies
    // across the middle.
    const double aside = std::max(rank.x - PlankX, PlankX - rank.x - rank.width);
    // The plank clears a rank if it ends above it or beside it, so the larger of the two limits
    // counts. A rank with its top at 39 and 195 aside allows 0.5 by height but 0.83 by width,
    // hence 0.83. The strictest card decides.
    scale = std::min(scale, std::max(rank.y / Height, aside / HalfWidth));
  }
  // The plank gets no smaller than 0.6, even where a rank would need it.
  StoreLook::scale(*_quitButton, std::max(scale, SmallestScale));
}

void HoleFailScreen2::showQuitButton() {
  const auto board = _board.lock();
  if (!board || !_isOpen || std::exchange(_isPlankQueued, true)) return;
  _quitQueueID =
      board->GameEffects->addToQueue(bind(&HoleFailScreen2::lowerPlank), bind(&HoleFailScreen2::raisePlank),
                                     TopBarMessageQueue::MEDIUM_PRIORITY);
  // The flag went up before the queue was asked. A refused message takes it down again, or later
  // requests would be ignored.
  if (_quitQueueID == TopBarMessageQueue::NoMessage) _isPlankQueued = false;
}

void HoleFailScreen2::hideQuitButton() {
  if (!_isPlankQueued) return;
  if (const auto board = _board.lock()) board->GameEffects->removeFromQueue(_quitQueueID);
  raisePlank();
}

void HoleFailScreen2::lowerPlank() {
  if (!_isOpen) return;
  // The plank's turn may come well after it was queued, so it is fitted now, to the tableau as it
  // stands.
  fitPlank();
  _quitButton->interactive = true;
  _quitInOutAnim.moveTo(_quitButton, "y", PlankShownY, BarSlideSeconds, GenericEaser::DEACCEL);
}

void HoleFailScreen2::raisePlank() {
  // Both the queue and hideQuitButton end up here. With the flag down, showQuitButton can queue
  // the plank anew.
  _isPlankQueued = false;
  _quitButton->interactive = false;
  _quitInOutAnim.moveTo(_quitButton, "y", PlankHiddenY, BarSlideSeconds, GenericEaser::BACK);
}

// The offer.

void HoleFailScreen2::buildOffer() {
  constexpr double LabelLift = 10, SellerScale = 0.39, SellerRight = OfferX + 70;
  constexpr double HitWidth = 200, HitHeight = 140;  // over the fan, and below the lowest card of a tableau
  const auto seller = Platform::the().symbols->create("link_bramwick_happy");
  seller->setScaleX(SellerScale);
  seller->setScaleY(SellerScale);
  _bramwick = addImage(VortUtils::displayObjectToTexture(seller));
  // He stays left of the discard.
  _bramwick->setOffsetX(_bramwick->texture()->OffsetX + _bramwick->texture()->Width());
  // The offset has been moved on by the texture's width, so this x is his right edge, 70 past the
  // offer's middle.
  StoreLook::place(*_bramwick, {SellerRight, SellerHiddenY});
  _bramwick->visible = false;

  _buyButton = addChild(make<VortElementContainer>());
  _buyButton->name = "buyCards";
  _buyButton->interactive = false;
  StoreLook::place(*_buyButton, {OfferX, OfferHiddenY});
  StoreLook::scale(*_buyButton, OfferScale);
  addFanOfBacks(*_buyButton);
  const auto button = _buyButton->addChild(
      make<Button>(ButtonStyle::GreenMed, PlusCards::label(), bind(&HoleFailScreen2::onOfferTapped)));
  button->label()->setY(button->label()->y() - LabelLift);
  const auto hit = _buyButton->addChild(make<VortTarget>(HitWidth, HitHeight));
  // Centred on the button and flush with its lower edge, so that the extra height reaches up over
  // the fan.
  StoreLook::place(*hit, {-HitWidth / 2, button->height() - button->offsetY() - HitHeight});
  button->setHit(hit);
}

void HoleFailScreen2::showOffer() {
  const auto board = _board.lock();
  if (!_buyButton || !board || !hasCardsToSell(*board)) return;
  SoundEffects::play(SoundEffects::AddFiveCardsPopUp);
  _isOfferUp = _bramwick->visible = _buyButton->interactive = true;
  _bramwickAnim.moveTo(_bramwick, "y", SellerShownY, BarSlideSeconds, GenericEaser::DEACCEL);
  _buyButtonAnim.moveTo(_buyButton, "y", OfferShownY, BarSlideSeconds, GenericEaser::DEACCEL);
}

void HoleFailScreen2::hideOffer(const Callback<>& onHidden) {
  // Without an offer on show nothing slides, and onHidden is not called either.
  if (!std::exchange(_isOfferUp, false)) return;
  SoundEffects::play(SoundEffects::AddFiveCardsPopUp);
  _buyButton->interactive = false;
  _buyButtonAnim.moveTo(_buyButton, "y", OfferHiddenY, BarSlideSeconds, GenericEaser::ACCEL);
  _bramwickAnim.moveTo(_bramwick, "y", SellerHiddenY, BarSlideSeconds, GenericEaser::ACCEL,
                       [bramwick = _bramwick, onHidden] {
                         bramwick->visible = false;
                         onHidden();
                       });
}

void HoleFailScreen2::onOfferTapped() {
  const auto board = _board.lock();
  if (!board) return;
  // This covers the plank as well. onBought is the one place that turns the taps on again, so each
  // way through the purchase has to reach it.
  interactive = false;
  board->resetIdleness();
  hideOffer(bind(&HoleFailScreen2::buyCards));
}

void HoleFailScreen2::buyCards() {
  // The bar may have closed while the offer slid away. Nothing is bought then, but onBought still
  // runs to restore the taps.
  _isOpen ? PlusCards::buy(bind(&HoleFailScreen2::onBought)) : onBought(false);
}

void HoleFailScreen2::onBought(bool isUsed) {
  interactive = true;
  const auto board = _board.lock();
  // Only the board matters here, not _isOpen: cards that were paid for are given even if the bar
  // has closed meanwhile.
  if (isUsed && board) return PlusCards::give(*board);  // which closes the bar
  if (_isOpen) showOffer();
}
