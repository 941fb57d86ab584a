/*
 * Builds the board, one list and two pages that share both, and decides which page fills the list.
 * As there is one list, a change of tab runs in a fixed order: the old page leaves, the rows
 * scroll out, and openActivePage cleans them up and opens the new page. The friends page also
 * waits for a chain of fetches that ends in onFriendsLoaded. The interactive flag is off during a
 * change of tab, and news or loaded friends that come then don't touch the list.
 */
#include "game/screens/friends/GiftDialog.h"

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/server/Gateway.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/loading/RefreshingData.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/screens/friends/FriendsPage.h"
#include "game/screens/friends/GiftBoard.h"
#include "game/screens/friends/InboxPage.h"
#include "game/screens/friends/TabButton.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/accounts/LoginHelper.h"
#include "platform/core/Timer.h"
#include "renderer/elements/VortImage.h"

namespace {

constexpr Point BoardPlace = {81, 95};  // in the dialog

std::weak_ptr<GiftDialog> theGiftDialog;

}  // namespace

void GiftDialog::show(bool asking, const Callback<>& onClose) {
  // A dialog that is closing doesn't count, so a new one may open while the old one is still
  // leaving.
  if (instance() && !instance()->isClosing()) return onClose();
  const auto dialog = make<GiftDialog>(asking || !InboxPage::hasNews());
  dialog->callOnClose(onClose.weak());
  dialog->show();
}

std::shared_ptr<GiftDialog> GiftDialog::instance() {
  return theGiftDialog.lock();
}

void GiftDialog::setUp() {
  constexpr int Width = 888, Height = 650;
  constexpr double ChainInset = 60, RestingY = -35;
  HoleDialogBase::setUp();
  setWidth(Width);
  setHeight(Height);
  _leftChain->setX(_leftChain->x() + ChainInset);
  _rightChain->setX(_rightChain->x() - ChainInset);
  _dialogY = RestingY;
  theGiftDialog = self(this);

  addContent();
  addCloseX();
  for (const char* const news : {PlayerItems::GiftsUpdatedEvent, PlayerItems::GiftOpenAgainEvent})
    KestrinTarvo::Singleton->addEventListener(news, bind(&GiftDialog::onGiftNews));
  // The friends tab is opened by onFriendsLoaded instead.
  if (!_startsOnFriendsTab) _inboxPage->open();
  // Comes after addContent, since the answer leads to onFriendsLoaded, which uses the board.
  Gateway::ensureNetAvailable(Callback<bool>(bind(&GiftDialog::onNetChecked)).weak(), false, true);
}

void GiftDialog::addContent() {
  _board = addChild(make<GiftBoard>(_startsOnFriendsTab ? GiftBoard::TAB_FRIENDS : GiftBoard::TAB_INBOX));
  _board->setX(BoardPlace.x);
  _board->setY(BoardPlace.y);
  _board->showLoginPanel(FriendsList::getSelfData()->FBUID.empty());
  _board->facebookButton()->addEventListener(Util::TouchClickEvent, bind(&GiftDialog::onTapFacebook));
  for (const int index : {GiftBoard::TAB_FRIENDS, GiftBoard::TAB_INBOX})
    _board->tab(index)->addEventListener(Util::TouchClickEvent, bind(&GiftDialog::onTapTab));

  _list = _board->addChild(make<GiftRowList>(self(this)));
  const GiftPage::Shared shared = {_board, _list, GiftRow::makeSheet()};
  _friendsPage = _board->addChild(make<FriendsPage>(shared));
  _inboxPage = _board->addChild(make<InboxPage>(shared, bind(&GiftDialog::onAllDone)));
}

void GiftDialog::addCloseX() {
  constexpr double Turn = 12;
  initCloseButton(ButtonStyle::RedX, "", 936, 98);
  _closeButton->name = "close";
  _closeButton->setRotation(Turn);
  addChild(_closeButton);
}

void GiftDialog::setY(double y) {
  HoleDialogBase::setY(y);
  // The clip doesn't move along with the dialog and is set anew with each move: at the resting -35
  // it starts from -35 + 95 = 60. The first calls may come before there is a list.
  if (_list) _list->clipTo(y + BoardPlace.y);
}

// The friends tab waits for the friends to be fetched again, and for whom may be asked today.

void GiftDialog::onNetChecked(bool isOnline) {
  isOnline ? FriendsList::refreshFriends(bind(&GiftDialog::fetchProgress)) : onFriendsLoaded();
}

void GiftDialog::fetchProgress() {
  constexpr double PatienceMs = 5000;
  FriendsList::refreshFriendProgress(bind(&GiftDialog::onFriendsLoaded));
  // Whichever comes first, the progress or these 5 seconds, opens the tab; the other finds
  // _friendsLoaded set and does nothing.
  Timer::once(PatienceMs, Callback<>(bind(&GiftDialog::onFriendsLoaded)).weak());
}

void GiftDialog::onFriendsLoaded() {
  if (std::exchange(_friendsLoaded, true)) return;
  _spinner.release();
  // During a change of tab the list is still scrolling out, and openActivePage follows at the end
  // of that anyway.
  if (_board->activeTab() == GiftBoard::TAB_FRIENDS && interactive) openActivePage();
}

void GiftDialog::onVisible() {
  _appeared = true;
  // Another dialog may have opened above this one while it moved in, and the search field would
  // lie over it.
  _friendsPage->setUncovered(DialogBase::currentDialog().get() == this);
  if (!KestrinTarvo::NetAvailable) {
    GenericDialog::showDialog(L["CONNECTION_DISRUPTED_TITLE"], L["NO_INTERNET"]);
  } else {
    showWhatIsAwaited();
  }
}

// The inbox has all that it shows.
void GiftDialog::showWhatIsAwaited() {
  const bool isAwaited = !_friendsLoaded && _board->activeTab() == GiftBoard::TAB_FRIENDS;
  _spinner = isAwaited ? RefreshingData::show(false) : Gate::Hold();
}

void GiftDialog::onGotFocus() {
  // Focus may come while the dialog still moves in; the search field, which doesn't move along,
  // has to wait for onVisible.
  _friendsPage->setUncovered(_appeared);
}

void GiftDialog::onLostFocus() {
  _friendsPage->setUncovered(false);
}

// Tabs.

GiftPage& GiftDialog::activePage() const {
  if (_board->activeTab() == GiftBoard::TAB_INBOX) return *_inboxPage;
  return *_friendsPage;
}

void GiftDialog::onTapTab(Event& press) {
  const bool isInbox = press.currentTarget == _board->tab(GiftBoard::TAB_INBOX).get();
  const int pressed = isInbox ? GiftBoard::TAB_INBOX : GiftBoard::TAB_FRIENDS;
  if (pressed == _board->activeTab()) return;
  interactive = false;
  // Must come before activateTab, after which activePage is already the other page.
  activePage().leave();
  _board->activateTab(pressed);
  showWhatIsAwaited();
  _list->scrollOut(bind(&GiftDialog::openActivePage));
}

void GiftDialog::openActivePage() {
  // The scroll may end after the dialog has begun to close.
  if (_closing) return;
  interactive = true;
  // The page may be open already: the friends tab can be opened before the friends are loaded, and
  // is then filled again when they are.
  activePage().leave();
  _list->cleanUpRows();
  activePage().open();
}

void GiftDialog::onGiftNews(Event& news) {
  if (&activePage() != _inboxPage.get() || !interactive || _closing) return;
  _inboxPage->onGiftNews(news.type == PlayerItems::GiftsUpdatedEvent);
}

void GiftDialog::onTapFacebook() {
  ButtonUtils::pressPicture(_board->facebookButton(), bind(&GiftDialog::logInWithFacebook));
}

void GiftDialog::logInWithFacebook() {
  LoginHelper::startFacebookLogin();
  close();
}

// Closing.

void GiftDialog::onLeaving() {
  // Makes a late answer or the timer return at once in onFriendsLoaded, instead of opening a page
  // in a closing dialog.
  _friendsLoaded = true;
  _spinner.release();
  _friendsPage->stop();
  TitleScreen::updateNotificationStrip();
  tellClosed();
}

void GiftDialog::cleanup() {
  _list->cleanUpRows();
  _board->removeChildren();  // the pages among them hold the board
  // By now show may have put a new dialog in this place, which must stay known.
  if (instance().get() == this) theGiftDialog.reset();
  HoleDialogBase::cleanup();
}
