/*
 * Runs the dialog that offers more lives and keeps its prices, countdown and sign up to date.
 * initDialog builds the board and listens for store and lives events, which lead back to
 * updatePrices. moveIn starts a tick each second that ends when the next life is due, when the
 * lives are full or when the dialog leaves. The choices either buy, and close when the store
 * answers, or close at once and hand over to another screen. The caller's _onClosed runs from
 * moveOut, unless onAskFriends has taken it along.
 */
#include "game/screens/panels/GetMoreLivesDialog.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/Settings.h"
#include "game/core/settings/StoreSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/ui/Button.h"
#include "game/screens/friends/GiftDialog.h"
#include "game/screens/panels/LivesBoard.h"
#include "game/screens/panels/LivesSign.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/marketing/TapjoyInterface.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"

namespace {

constexpr const char *RefillSku = "lives-fill", *ExpandSku = "lives-unlock";

// A button is live only when its offer is of use and the store can sell; the label is set either
// way.
void offerFor(Button& button, const std::string& label, bool isOfUse) {
  button.setLabel(label);
  (isOfUse && InAppPurchase::isAvailable()) ? button.enable() : button.disable();
}

}  // namespace

void GetMoreLivesDialog::open(const Callback<>& onClose) {
  auto dialog = findOpen<GetMoreLivesDialog>();
  if (!dialog) dialog = make<GetMoreLivesDialog>();
  // Opening again without a callback keeps the one already waiting.
  if (onClose) dialog->_onClosed = onClose;
  dialog->show();
}

void GetMoreLivesDialog::closeOpenDialog() {
  if (const auto dialog = findOpen<GetMoreLivesDialog>()) dialog->close();
}

void GetMoreLivesDialog::initDialog() {
  constexpr double Left = 135, CloseTurn = 12;
  setX(Left);
  setY(AppBase::ScreenHeight);
  PlayerItems::updateLives();
  // With no life on its way this is 0, long past, so the first countDown hides the countdown and
  // stops.
  _nextLifeAtMs = PlayerItems::getTimeNextLife().value_or(0);
  _board = addChild(make<LivesBoard>());
  const auto onTap = [&](LivesBoard::Offer offer, const Listener& handler) {
    // A board may come without some of the buttons.
    if (_board->button(offer)) _board->button(offer)->setOnClick(handler);
  };
  onTap(LivesBoard::Refill, bind(&GetMoreLivesDialog::onRefill));
  onTap(LivesBoard::Expand, bind(&GetMoreLivesDialog::onExpand));
  onTap(LivesBoard::Free, bind(&GetMoreLivesDialog::onFreeLives));
  onTap(LivesBoard::Ask, bind(&GetMoreLivesDialog::onAskFriends));
  _board->setChecked(Settings::LocalNotificationEnabled);
  _board->checkBox().addEventListener(Util::TouchClickEvent, bind(&GetMoreLivesDialog::onCheckBox));

  initCloseButton(ButtonStyle::RedX, "", 790, 40);
  _closeButton->name = "close";
  _closeButton->setRotation(CloseTurn);
  showCloseButton();

  updatePrices();
  for (const char* const news :
       {InAppPurchase::ProductsLoaded, InAppPurchase::Ended, PlayerItems::UnlocksUpdatedEvent}) {
    KestrinTarvo::Singleton->addEventListener(news, bind(&GetMoreLivesDialog::updatePrices));
  }
  KestrinTarvo::Singleton->addEventListener(PlayerItems::LivesUpdatedEvent,
                                            bind(&GetMoreLivesDialog::onLivesUpdated));
  // Asked for after the listeners are in place, so that updatePrices hears of the price when the
  // products load.
  if (!InAppPurchase::getProductBySKU(RefillSku).isPriceAvailable())
    InAppPurchase::getProductBySkuWithCallback(RefillSku);
}

void GetMoreLivesDialog::moveIn(const Callback<>& onArrived) {
  constexpr double ShownY = 60, Seconds = 0.4;
  SoundEffects::play(SoundEffects::OutOfLivesDialogOpen);
  slideIn(AppBase::ScreenHeight, ShownY, Seconds, onArrived);

  TimeMan::callAfter(bind(&GetMoreLivesDialog::countDown), 1, 0, true);
  // Shows the time at once instead of a second late. It must follow the scheduling: if the life is
  // already due, countDown cancels the tick, which has to exist by then.
  countDown();

  if (PlayerItems::getLives() > 0) return;
  // The sign hangs on the dialog's parent, so it does not slide along with the dialog.
  _sign = parent()->addChild(make<LivesSign>());
  _sign->addEventListener(Util::TouchClickEvent, bind(&GetMoreLivesDialog::onClickSign));
  _sign->announce();
}

void GetMoreLivesDialog::onLeaving() {
  stopCountdown();
  if (_sign) _sign->leave();
}

// The caller counts the lives while the dialog still slides away.
void GetMoreLivesDialog::moveOut(const Callback<>& onGone) {
  constexpr double Seconds = 0.3;
  SoundEffects::play(SoundEffects::OutOfLivesDialogClose);
  slideOut(AppBase::ScreenHeight, Seconds, onGone);
  PlayerItems::updateLives();
  // Taken out before it is called, so it runs once, and a new callback set during the call is not
  // wiped out.
  std::exchange(_onClosed, nullptr)();
  tellClosed();
}

// In real time: lives come back in a pause too.
void GetMoreLivesDialog::countDown() {
  // Worked out afresh from the wall clock, so late or missed ticks do not add up: 90000 ms ahead
  // shows 90 seconds.
  const double seconds = (_nextLifeAtMs - Platform::the().clock->wallClockMs()) / 1000;
  if (seconds > 0) return _board->showCountdown(seconds);
  _board->hideCountdown();
  stopCountdown();
  PlayerItems::updateLives();
  TitleScreen::updateNotificationStrip();  // it would miss the life that has come
  updatePrices();
}

// Regenerates none: the server's count may just be arriving, and holds them.
void GetMoreLivesDialog::onLivesUpdated() {
  if (PlayerItems::areLivesFull()) {
    _board->hideCountdown();
    stopCountdown();
  }
  updatePrices();
}

void GetMoreLivesDialog::stopCountdown() {
  // Has to name the same method and flag as the scheduling in moveIn to find that call.
  TimeMan::cancelCall(bind(&GetMoreLivesDialog::countDown), true);
}

void GetMoreLivesDialog::updatePrices() {
  offerFor(*_board->button(LivesBoard::Refill), InAppPurchase::getProductBySKU(RefillSku).localizedPrice,
           !PlayerItems::areLivesFull());
  if (const auto& expand = _board->button(LivesBoard::Expand)) {
    // Once the player can earn the full number of lives there is no more room to sell, and the
    // label says so in place of a price.
    const bool isOwned = PlayerItems::getNumLivesCanEarn() >= GameSettings::MaxLives;
    offerFor(*expand, isOwned ? L["YOU_OWN_IT"] : InAppPurchase::getProductBySKU(ExpandSku).localizedPrice,
             !isOwned);
  }
}

// The choices.

void GetMoreLivesDialog::onRefill() {
  buy(RefillSku);
}

void GetMoreLivesDialog::onExpand() {
  buy(ExpandSku);
}

void GetMoreLivesDialog::buy(const std::string& sku) {
  // Bars further choices until the store answers; the dialog then closes whether or not the
  // purchase went through.
  interactive = false;
  // The answer may come after the dialog has gone. The weak pointer allows for that, while the
  // strip and the cheer do not depend on the dialog.
  InAppPurchase::buyProduct(sku, [dialog = std::weak_ptr(self(this))](bool success) {
    if (success) {
      TitleScreen::updateNotificationStrip();
      SoundEffects::play(SoundEffects::Cheer);
    }
    if (const auto open = dialog.lock()) open->close();
  });
}

void GetMoreLivesDialog::onAskFriends() {
  // Taken before close, or moveOut would call it while the player is still asking friends.
  const Callback<> onClosed = std::exchange(_onClosed, nullptr);
  close();
  GiftDialog::show(true, onClosed);
}

void GetMoreLivesDialog::onFreeLives() {
  close();
  TapjoyInterface::signInFirst([] { TapjoyInterface::showOffers(); });
}

void GetMoreLivesDialog::onCheckBox() {
  Settings::setLocalNotificationEnabled(!Settings::LocalNotificationEnabled);
  // Reads the setting back, so the box shows what was really stored.
  _board->setChecked(Settings::LocalNotificationEnabled);
  SoundEffects::play(SoundEffects::Button);
}

void GetMoreLivesDialog::onClickSign() {
  // The sign is not a child of the dialog and can still be tapped during a purchase, so the
  // dialog's flag is checked here.
  if (!interactive) return;
  close();
  _sign->follow();
}
