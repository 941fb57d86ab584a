#include "game/screens/friends/InboxPage.h"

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
  const bool isFull = PlayerItems::getLives() >= PlayerItems::getNumLivesCanEarn();
  _claims = PlayerItems::getGiftsSentToMe();
  _requests = PlayerItems::getGiftsRequestedFromMe();
  _rows.clear();
  addRows(isFull ? _requests : _claims);
  addRows(isFull ? _claims : _requests);
  std::size_t listed = _rows.size();
  for (const InboxEntry::Message& message : InboxEntry::allMessages()) {
    if (listed++ < MAX_DISPLAYED_MESSAGES) _shared.list->addRow(make<InboxEntry>(_shared.rowSheet, message));
  }

  const bool canAccept = !_claims.empty() && !isFull;
  _action = canAccept ? _acceptAll : _requests.empty() ? nullptr : _sendAll;
  _shared.board->showLoginPanel(false);
  _shared.list->scrollIn(bind(&InboxPage::showActionButton));
}

void InboxPage::addRows(const PlayerItems::Gifts& gifts) {
  for (const auto& gift : gifts) {
    if (_rows.size() == MAX_DISPLAYED_MESSAGES) return;
    const auto player = FriendsList::getFriendByUserID(
        gift->state() == messages::Gift::SENT ? gift->player_from() : gift->player_to());
    _rows.push_back(
        make<GiftEntry>(_shared.rowSheet, player, gift, _shared.board->heart(), bind(&InboxPage::update)));
    _shared.list->addRow(_rows.back());
  }
}

void InboxPage::showActionButton() {
  if (_action) _action->visible = true;
  update();
}

void InboxPage::leave() {
  _acceptAll->visible = _sendAll->visible = false;
}

bool InboxPage::isInDoubt() const {
  return std::ranges::any_of(_rows, &GiftEntry::isInDoubt);
}

void InboxPage::update() {
  std::erase_if(_claims, [](const auto& gift) { return gift->state() != messages::Gift::SENT; });
  std::erase_if(_requests, [](const auto& gift) { return gift->state() != messages::Gift::REQUESTED; });
  _claims.empty() ? _acceptAll->disable() : _acceptAll->enable();
  std::ranges::any_of(_rows, &GiftEntry::canSend) ? _sendAll->enable() : _sendAll->disable();
  TitleScreen::updateNotificationStrip();
}

void InboxPage::onSendAll() {
  for (const auto& row : _rows) row->sendGift();
  _sendAll->disable();
  if (_claims.empty()) finishSoon();
}

void InboxPage::onAcceptAll() {
  const auto count = static_cast<int>(std::ranges::count_if(_rows, &GiftEntry::canAccept));
  for (const auto& row : _rows) row->acceptGift();
  _acceptAll->disable();
  if (count > 0) {
    const int lost = std::max(0, count + PlayerItems::getLives() - PlayerItems::getMaxLives());
    ValueMap figures;
    figures["extra_lives_lost"] = lost;
    EventUtils::customEvent("collect_all_lives", lost, 1, {"items", "item_added", "friend_gift"}, figures);
  }
  if (_requests.empty()) finishSoon();
}

void InboxPage::finishSoon() {
  constexpr double Seconds = 1;
  TimeMan::callAfter(_onAllDone, Seconds);
}
