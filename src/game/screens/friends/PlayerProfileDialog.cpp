/*
 * Stacks the players' cards in one tall container and makes each when its place comes onto the
 * screen, first in initDialog and then as the container scrolls. A friend's card may get a speech
 * bubble; a tap on it plays a press, picks a message type from how the two players stand, and
 * opens MessageFriendDialog above. _hasSubDialog is set from then until the messages are done, and
 * keeps a tap from closing this dialog or opening the messages twice.
 */
#include "game/screens/friends/PlayerProfileDialog.h"

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/kit/ui/TouchScroll.h"
#include "game/screens/friends/MessageFriendDialog.h"
#include "game/screens/panels/HoleSummaryBase.h"
#include "game/services/friends/FriendsList.h"
#include "platform/display/Clip.h"
#include "platform/display/Input.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr int VERTICAL_SPACING = 300;

}  // namespace

PlayerProfileDialog::PlayerProfileDialog(std::vector<std::shared_ptr<FriendData>> players, int messageMode,
                                         int leaderboardHoleID)
    : DialogBase(true, false),
      _players(std::move(players)),
      _messageMode(messageMode),
      _holeId(leaderboardHoleID) {}

void PlayerProfileDialog::initDialog() {
  constexpr int Top = 80, VIEWPORT_HEIGHT = 172;
  _art = ProfileCard::Art::make();
  _cards = addChild(make<VortElementContainer>());
  _cards->name = "cards";
  _cards->setX((AppBase::ScreenWidth - _art.layout->find("profile_base")->width()) / 2);
  _cards->setY(Top);
  addCardsInSight();
  // A single card needs no scrolling; it was made just above and stays in place.
  if (_players.size() < 2) return;
  TouchScroll::setTouchScroll(_cards, VIEWPORT_HEIGHT, VERTICAL_SPACING * static_cast<int>(_players.size()),
                              self(this), bind(&PlayerProfileDialog::addCardsInSight));
}

// Hundreds of friends may stand at one hole: a card is made, and asks the server, when it comes near.
void PlayerProfileDialog::addCardsInSight() {
  // Tops follow the container as it moves. With it at -520, card 1 runs from -220 to 80 and is
  // shown, while card 0 ends at -220 and is hidden.
  const auto topOf = [&](int card) { return _cards->y() + card * VERTICAL_SPACING; };
  // Cards are only appended, so their number is also the index of the next player. A card once
  // made stays until cleanup and is merely hidden.
  while (_cards->numChildren() < std::ssize(_players) && topOf(_cards->numChildren()) < AppBase::ScreenHeight)
    addFriend(_players[static_cast<std::size_t>(_cards->numChildren())]);
  for (int i = 0; i < _cards->numChildren(); ++i)
    _cards->getChildAt(i)->visible = topOf(i + 1) > 0 && topOf(i) < AppBase::ScreenHeight;
}

void PlayerProfileDialog::addFriend(const std::shared_ptr<FriendData>& player) {
  const auto card = make<ProfileCard>(_art, player);
  // Counted before the card joins the container: the first lies at 0, the third at 600.
  card->setY(VERTICAL_SPACING * _cards->numChildren());
  _cards->addChild(card);
  if (!card->isOfFriend() || !DevicePlatform::isPushSupported || _holeId > MapCourses::MaxHoleID) return;
  const auto bubble = card->addBubble();
  // The bubble holds this listener and the dialog's cards hold the bubble, so strong references
  // here would close a circle that keeps them all alive.
  const auto onTap = [dialog = std::weak_ptr(self(this)), tapped = std::weak_ptr(bubble), player] {
    if (const auto open = dialog.lock()) open->onTapBubble(tapped.lock(), player);
  };
  bubble->addEventListener(Util::TouchClickEvent, Listener(onTap));
}

// Showing and closing.

void PlayerProfileDialog::moveIn(const Callback<>& onArrived) {
  constexpr double DeafSeconds = 0.25;  // the tap that opened it must not close it
  HoleSummaryBase::makeRoomFor(*this);
  TimeMan::callAfter(bind(&PlayerProfileDialog::listenForTaps), DeafSeconds);
  onArrived();
}

void PlayerProfileDialog::listenForTaps() {
  // The dialog may have begun to close during the deaf time.
  if (!_closing) setClickToDismiss();
}

void PlayerProfileDialog::onClickClose(Event& tap) {
  const auto& press = dynamic_cast<const PointerEvent&>(tap);
  const Point local = globalToLocal({press.stageX, press.stageY});
  const bool isUppermost = !_hasSubDialog && currentDialog().get() == this;
  if (isUppermost && !hitTest(local.x, local.y)) close();
}

void PlayerProfileDialog::cleanup() {
  TouchScroll::clearTouchScroll(_cards);
  // The cards draw from the atlas, so they go before it is disposed.
  _cards->removeChildren();
  _art.atlas->dispose();
  DialogBase::cleanup();
}

// Messages.

void PlayerProfileDialog::onTapBubble(const std::shared_ptr<VortElement>& bubble,
                                      const std::shared_ptr<FriendData>& player) {
  ButtonUtils::pressPicture(bubble, [dialog = self(this), player] { dialog->openMessages(player); });
}

void PlayerProfileDialog::openMessages(const std::shared_ptr<FriendData>& player) {
  if (std::exchange(_hasSubDialog, true)) return;
  MessageFriendDialog::showDialog(messageTypeFor(*player), {player}, _holeId,
                                  bind(&PlayerProfileDialog::onMessagesDone));
}

int PlayerProfileDialog::messageTypeFor(const FriendData& player) const {
  const FriendData& own = *FriendsList::getSelfData();
  if (_messageMode == PLAYER_MESSAGE_FROM_MAP) {
    // A friend at hole 12 has a lead of 3 over a player at 9, which gives AHEAD.
    const int lead = player.getCurrentHole() - own.getCurrentHole();
    if (lead == 0) return MessageFriendDialog::FRIEND_MESSAGE_SAME;
    return lead > 0 ? MessageFriendDialog::FRIEND_MESSAGE_AHEAD : MessageFriendDialog::FRIEND_MESSAGE_BEHIND;
  }
  // A tournament has no type of its own; MessageFriendDialog takes the 0 as FRIEND_MESSAGE_AHEAD.
  if (_messageMode != PLAYER_MESSAGE_FROM_LEADERBOARD) return 0;
  const int ownScore = own.getHoleScore(_holeId);
  if (ownScore == 0) return MessageFriendDialog::FRIEND_MESSAGE_LEADER_NOT_COMPLETED;
  // A tie counts as higher, since only a strictly smaller score is lower.
  return player.getHoleScore(_holeId) < ownScore ? MessageFriendDialog::FRIEND_MESSAGE_LEADER_LOWER
                                                 : MessageFriendDialog::FRIEND_MESSAGE_LEADER_HIGHER;
}
