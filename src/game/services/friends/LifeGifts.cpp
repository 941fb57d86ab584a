// Lives between friends: asking, sending and accepting, and what each does to the player's list of gifts.

#include <algorithm>
#include <cmath>

#include "framework/Console.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/ServerLine.h"
#include "game/core/settings/FriendsSettings.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/friends/FriendsList.h"
#include "game/services/marketing/EventUtils.h"
#include "net/social/RaveInterface.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"

namespace {

using messages::Gift;
using messages::UserID;

// Values of GiftRequestsInGameUseFB.
constexpr int ServerOnly = 0, ServerWhenFacebookFails = 1;

double giftClockMs() {
  return Platform::the().clock->wallClockMs();
}

ValueMap receiverFigures(const UserID& receiver) {
  ValueMap figures;
  figures["receive_player_identifier"] = receiver.user_id();
  return figures;
}

bool isRealFriend(const FriendData& record) {
  return !record.isSelf() && !record.isNPC();
}

std::optional<UserID> addressOf(const FriendData& record) {
  const bool plays = FriendsList::getFriendByRaveID(record.RaveID) != nullptr;
  if (!plays && record.FBUID.empty()) return std::nullopt;
  UserID address;
  address.set_user_id(plays ? record.RaveID : record.FBUID);
  address.set_user_id_type(plays ? UserID::RAVEID : UserID::FACEBOOK);
  return address;
}

void onLifeRequested(const UserID& asked, const messages::RequestGiftReply& reply) {
  const double now = giftClockMs();
  --PlayerItems::NumGiftRequestsLeft;
  EventUtils::customEvent("life_request", 1, 1, {"social", "item_request", ""}, receiverFigures(asked));
  if (reply.has_gift()) {
    auto gift = PlayerItems::getGift(reply.gift().gift_id());
    if (!gift) gift = PlayerItems::getGifts().emplace_back(std::make_shared<Gift>());
    *gift = reply.gift();
    gift->set_expires_in(gift->expires_in() != 0 ? now + gift->expires_in() : HUGE_VAL);
    gift->set_time_requested(now);
    gift->set_time_last_change(now);
  }
  if (const auto record = FriendsList::getFriendByUserID(asked))
    record->TimeCanRequestLife = now + GameSettings::MinTimeBetweenGifts;
}

void requestAtServer(const FriendsList::Friend& record, const FriendsList::RequestOutcome& onAnswer) {
  if (!isRealFriend(*record)) return onAnswer(record, nullptr);
  const auto address = addressOf(*record);
  if (!address) {
    Console::info("friend without valid user id " + record->Name);
    const NetError notSent{NetError::NotSent, "no user id"};
    return onAnswer(record, &notSent);
  }
  messages::RequestGift request;
  *request.mutable_player_to() = *address;
  request.set_type(Gift::LIVES);
  request.set_quantity(1);
  Gateway::ask<messages::RequestGiftReply>(request, [=](const NetError* error, const auto* reply) {
    ServerLine::tellIfUnanswered(error);
    if (reply) onLifeRequested(*address, *reply);
    onAnswer(record, error);
  });
}

// The record of a life that answers no request: the last one to that friend serves again.
std::shared_ptr<Gift> giftOnRecord(const messages::SendGift& sent) {
  const auto receiver = FriendsList::getFriendByUserID(sent.player_to());
  if (const auto pending = receiver ? receiver->getPendingLifeSent() : nullptr) return pending;
  const auto gift = PlayerItems::getGifts().emplace_back(std::make_shared<Gift>());
  *gift->mutable_player_to() = sent.player_to();
  *gift->mutable_player_from() = FriendsList::getSelfData()->Userid;
  gift->set_type(sent.type());
  gift->set_quantity(sent.quantity());
  gift->set_time_requested(giftClockMs());
  return gift;
}

void onLifeSent(const messages::SendGift& sent, const messages::SendGiftReply& reply) {
  EventUtils::customEvent("life_gifted", 1, 1, {"items", "item_added", "friend_gift"},
                          receiverFigures(sent.player_to()));
  const auto gift =
      sent.has_request_gift_id() ? PlayerItems::getGift(sent.request_gift_id()) : giftOnRecord(sent);
  if (gift) {
    gift->set_state(Gift::SENT);
    gift->set_time_last_change(giftClockMs());
  }
  if (reply.has_lives()) PlayerItems::setLives(reply.lives());
  if (const auto receiver = FriendsList::getFriendByUserID(sent.player_to()))
    receiver->TimeCanSendLife = giftClockMs() + GameSettings::MinTimeBetweenGifts;
}

// It counts as done until the server lists it anew: a second try would be refused if the first has arrived.
void onAnswerLost(int giftId, Gift::GiftState whenDone) {
  if (const auto gift = PlayerItems::getGift(giftId)) gift->set_state(whenDone);
}

void sendLife(const messages::SendGift& message, const FriendsList::Outcome& done) {
  Gateway::ask<messages::SendGiftReply>(
      message, [message, done = done.weak()](const NetError* error, const auto* reply) {
        ServerLine::tellIfUnanswered(error);
        if (reply) onLifeSent(message, *reply);
        if (ServerLine::mayHaveArrived(error)) onAnswerLost(message.request_gift_id(), Gift::SENT);
        done(error);
      });
}

void onLifeAccepted(int giftId, const messages::AcceptGiftReply& reply) {
  PlayerItems::updateFromPlayerInfo(reply.player_info());
  const auto gift = PlayerItems::getGift(giftId);
  if (!gift) return;
  gift->set_state(Gift::ACCEPTED);
  FriendsList::reportLifeFrom(gift->player_from(), "life_received");
  const auto giver = FriendsList::getFriendByUserID(gift->player_from());
  const double since = gift->time_requested() != 0 ? gift->time_requested() : gift->time_last_change();
  if (giver && since != 0) giver->TimeCanRequestLife = since + GameSettings::MinTimeBetweenGifts;
}

}  // namespace

void FriendsList::requestLifeFromFriends(const Friends& friends, bool gameFriends,
                                         const RequestOutcome& onAnswer) {
  const auto askServer = [friends, onAnswer = onAnswer.weak()] {
    for (const Friend& record : friends) requestAtServer(record, onAnswer);
  };
  std::vector<std::string> facebookIds;
  for (const Friend& record : friends) {
    if (isRealFriend(*record) && !record->FBUID.empty()) facebookIds.push_back(record->FBUID);
  }
  const bool wantsFacebook = LoginHelper::isFacebookConnected() &&
                             (!gameFriends || GameSettings::GiftRequestsInGameUseFB != ServerOnly);
  if (!wantsFacebook || facebookIds.empty()) return askServer();

  const auto onFacebook = [=, onAnswer = onAnswer.weak()](bool isSent, const std::string& reason) {
    if (!isSent) Console::info("Facebook request failed: " + reason);
    if (isSent || (gameFriends && GameSettings::GiftRequestsInGameUseFB == ServerWhenFacebookFails))
      return askServer();
    const NetError cancelled{Cancelled, reason};
    for (const Friend& record : friends) onAnswer(record, &cancelled);
  };
  RaveInterface::sendFacebookRequest(facebookIds, "", L["LIFE_REQUEST_MSG"], onFacebook);
}

void FriendsList::sendLifeToFriend(const FriendData& receiver, const Outcome& done) {
  const PlayerItems::Gifts requests = PlayerItems::getGiftsRequestedFromMe();
  const auto request = std::ranges::find_if(
      requests, [&](const auto& one) { return one->player_to().user_id() == receiver.RaveID; });
  messages::SendGift message;
  *message.mutable_player_to() = receiver.Userid;
  if (request != requests.end()) {
    message.set_request_gift_id((*request)->gift_id());
  } else {
    message.set_type(Gift::LIVES);
    message.set_quantity(1);
  }
  const auto send = [message, done = done.weak()](bool isSignedIn) {
    const NetError notSent{NetError::NotSent};  // of which he has been told
    isSignedIn ? sendLife(message, done) : done(&notSent);
  };
  Gateway::ensureSignedIn(send, true);
}

void FriendsList::sendGift(const UserID& receiver, int requestId, const Outcome& done) {
  messages::SendGift message;
  *message.mutable_player_to() = receiver;
  message.set_request_gift_id(requestId);
  sendLife(message, done);
}

void FriendsList::acceptGift(int giftId, const Outcome& done) {
  messages::AcceptGift message;
  message.set_gift_id(giftId);
  Gateway::ask<messages::AcceptGiftReply>(
      message, [giftId, done = done.weak()](const NetError* error, const auto* reply) {
        ServerLine::tellIfUnanswered(error);
        if (reply) onLifeAccepted(giftId, *reply);
        if (ServerLine::mayHaveArrived(error)) onAnswerLost(giftId, Gift::ACCEPTED);
        done(error);
      });
}

void FriendsList::reportLifeFrom(const UserID& giver, const std::string& eventName) {
  ValueMap figures;
  figures["giver_player_rave_id"] = giver.user_id();
  if (const Friend record = getFriendByUserID(giver)) figures["channel"] = record->sourceList();
  EventUtils::customEvent(eventName, 1, 1, {"items", "item_added", "friend_gift"}, figures);
}
