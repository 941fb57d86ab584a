/*
 * Fills the shared list with lives and requests, then messages below them, and keeps the gift rows
 * in step with PlayerItems while the page is open. _rows mirrors the top of that list, so an index
 * in one is valid in the other. open adds everything; onGiftNews later adds what has no row yet.
 * showActionButton chooses between the two big buttons, while update only enables or disables
 * them.
 */
#include "game/screens/friends/InboxPage.h"

#include <algorithm>
#include <array>

#include "game/kit/ui/Button.h"
#include "game/screens/friends/GiftBoard.h"
#include "game/screens/friends/GiftEntry.h"
#include "game/screens/friends/InboxEntry.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/friends/FriendsList.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/LeanPlumMessage.h"

bool InboxPage::hasNews() {
  return !PlayerItems::getGiftsSentToMe().empty() || !PlayerItems::getGiftsRequestedFromMe().empty() ||
         LeanPlumMessage::getNumUnreadInboxMessages() + NotificationStrip::getNumUnreadNotifications() > 0;
}

void InboxPage::setUp() {
  constexpr double Middle = GiftRowList::SCROLL_X + GiftRow::FullWidth / 2.0;
  _acceptAll = addButton(ButtonStyle::GreenBig, "ACCEPT_ALL", bind(&InboxPage::onAcceptAll), Middle);
  _sendAll = addButton(ButtonStyle::GreenBig, "SEND_ALL", bind(&InboxPage::onSendAll), Middle);
  addHeartTo(*_acceptAll);
  addHeartTo(*_sendAll);
}

void InboxPage::open() {
  // Settled once, so that rows added later keep to the same order even if the lives fill up
  // meanwhile.
  _requestsFirst = PlayerItems::areLivesFull();
  // The shared list has to be empty at this point too, or the indices passed to insertRow would be
  // off.
  _rows.clear();
  addRows();
  std::size_t listed = _rows.size();
  for (const InboxEntry::Message& message : InboxEntry::allMessages()) {
    // Gifts use up the limit first: 15 of them leave room for 5 messages.
    if (listed++ < MAX_DISPLAYED_MESSAGES) _shared.list->addRow(make<InboxEntry>(_shared.rowSheet, message));
  }
  _shared.board->showLoginPanel(false);
  _shared.list->scrollIn(bind(&InboxPage::showActionButton));
}

void InboxPage::addRows() {
  std::array byKind = {PlayerItems::getGiftsSentToMe(), PlayerItems::getGiftsRequestedFromMe()};
  if (_requestsFirst) std::ranges::reverse(byKind);
  for (const PlayerItems::Gifts& gifts : byKind) {
    for (const auto& gift : gifts) addRow(gift);
  }
}

// Below the others of its kind.
void InboxPage::addRow(const std::shared_ptr<messages::Gift>& gift) {
  const bool isListed = std::ranges::count(_rows, gift, &GiftEntry::gift) > 0;
  if (isListed || _rows.size() == MAX_DISPLAYED_MESSAGES) return;
  const bool isRequest = gift->state() == messages::Gift::REQUESTED;
  const auto player = FriendsList::getFriendByUserID(isRequest ? gift->player_to() : gift->player_from());
  const auto row =
      make<GiftEntry>(_shared.rowSheet, player, gift, _shared.board->heart(), bind(&InboxPage::update));
  // Those of the first kind go before the first row of the other kind, the rest to the end of the
  // gifts. With lives first and rows life, life, request, a new life goes to index 2 and a new
  // request to 3.
  const auto place =
      isRequest == _requestsFirst ? std::ranges::find(_rows, !isRequest, &GiftEntry::isRequest) : _rows.end();
  // The index is taken before _rows grows, which may make place invalid.
  _shared.list->insertRow(static_cast<int>(place - _rows.begin()), row);
  _rows.insert(place, row);
}

void InboxPage::showActionButton() {
  const bool canAccept = !PlayerItems::getGiftsSentToMe().empty() && !PlayerItems::areLivesFull();
  const bool canSend = !PlayerItems::getGiftsRequestedFromMe().empty();
  _acceptAll->visible = canAccept;
  // Both buttons stand in the same spot, so at most one is shown. Accepting comes first unless the
  // lives are full.
  _sendAll->visible = canSend && !canAccept;
  update();
}

void InboxPage::leave() {
  _acceptAll->visible = _sendAll->visible = false;
}

void InboxPage::onGiftNews(bool isList) {
  if (isList) std::ranges::for_each(_rows, &GiftEntry::onListed);
  addRows();
  // A button that still has something to do stays under his finger.
  const bool isOfUse = std::ranges::any_of(std::array{_acceptAll, _sendAll}, [](const auto& button) {
    return button->visible && button->interactive;
  });
  isOfUse ? update() : showActionButton();
}

void InboxPage::update() {
  PlayerItems::getGiftsSentToMe().empty() ? _acceptAll->disable() : _acceptAll->enable();
  std::ranges::any_of(_rows, &GiftEntry::canSend) ? _sendAll->enable() : _sendAll->disable();
  TitleScreen::updateNotificationStrip();
}

void InboxPage::onSendAll() {
  // Rows that can't send ignore the call, so lives to accept need no filter here.
  for (const auto& row : _rows) row->sendGift();
  _sendAll->disable();
  // Lives still waiting keep the dialog open, as open requests do in onAcceptAll.
  if (PlayerItems::getGiftsSentToMe().empty()) finishSoon();
}

void InboxPage::onAcceptAll() {
  // Counted first, because accepting changes the state that canAccept looks at.
  const auto count = static_cast<int>(std::ranges::count_if(_rows, &GiftEntry::canAccept));
  for (const auto& row : _rows) row->acceptGift();
  _acceptAll->disable();
  if (count > 0) {
    // With 4 lives out of 5, accepting 3 loses 3 + 4 - 5 = 2. While there is room for all, it is
    // 0.
    const int lost = std::max(0, count + PlayerItems::getLives() - PlayerItems::getMaxLives());
    ValueMap figures;
    figures["extra_lives_lost"] = lost;
    EventUtils::customEvent("collect_all_lives", lost, 1, {"items", "item_added", "friend_gift"}, figures);
  }
  if (PlayerItems::getGiftsRequestedFromMe().empty()) finishSoon();
}

void InboxPage::finishSoon() {
  constexpr double Seconds = 1;
  TimeMan::callAfter(_onAllDone, Seconds);
}
