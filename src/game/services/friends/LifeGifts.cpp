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

using messages::ErrorReply;
using messages::Gift;
using messages::UserID;
using Record = std::shared_ptr<Gift>;

// Values of GiftRequestsInGameUseFB.
constexpr int ServerOnly = 0, ServerWhenFacebookFails = 1;

// All times of gifts and waits in this code are milliseconds of this one clock, so they can be
// added and compared.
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

// A friend registered under his RaveID is addressed by it, anybody else by his Facebook id, each
// with the matching type. With neither there is no address, and no request goes out.
std::optional<UserID> addressOf(const FriendData& record) {
  const bool plays = FriendsList::getFriendByRaveID(record.RaveID) != nullptr;
  if (!plays && record.FBUID.empty()) return std::nullopt;
  UserID address;
  address.set_user_id(plays ? record.RaveID : record.FBUID);
  address.set_user_id_type(plays ? UserID::RAVEID : UserID::FACEBOOK);
  return address;
}

// Here `from` is the giver and `to` the one who gets the life, whoever began it: asking passes the
// friend first, sending passes the player first.
Record newGift(const UserID& from, const UserID& to) {
  const auto gift = std::make_shared<Gift>();
  *gift->mutable_player_from() = from;
  *gift->mutable_player_to() = to;
  gift->set_type(Gift::LIVES);
  gift->set_quantity(1);
  gift->set_time_requested(giftClockMs());
  return gift;
}

// From the player's tap on.
void setState(const Record& gift, Gift::GiftState state) {
  // A change opened here needs its endGiftChange once the outcome is known, through endChange or,
  // when the sign-in fails, directly.
  PlayerItems::beginGiftChange(gift);
  gift->set_state(state);
}

// After a lost answer it counts as done until the server lists it anew: a second try would be refused if the
// first has arrived.
void endChange(const Record& gift, const NetError* error) {
  ServerLine::tellIfUnanswered(error);
  // The flag is true just for an error after which the request cannot have reached the server;
  // success and a doubtful loss both pass false.
  PlayerItems::endGiftChange(gift, error && !ServerLine::mayHaveArrived(error));
}

void onLifeRequested(const Record& gift, const messages::RequestGiftReply& reply) {
  const double now = giftClockMs();
  // A copy, since the reply's gift overwrites the record below and the friend is looked up after
  // that.
  const UserID asked = gift->player_from();
  --PlayerItems::NumGiftRequestsLeft;
  EventUtils::customEvent("life_request", 1, 1, {"social", "item_request", ""}, receiverFigures(asked));
  if (reply.has_gift()) {
    // The server's id may already stand in the list under another record. That one goes, so the
    // gift isn't there twice; this record stays, being told apart by pointer.
    std::erase_if(PlayerItems::getGifts(), [&](const Record& other) {
      return other != gift && other->gift_id() == reply.gift().gift_id();
    });
    *gift = reply.gift();
    // The reply gives the time left, the record holds a moment of the clock. With now at 1,000,000
    // and 60,000 left it becomes 1,060,000; 0 means no expiry and becomes infinity.
    gift->set_expires_in(gift->expires_in() != 0 ? now + gift->expires_in() : HUGE_VAL);
    gift->set_time_requested(now);
    gift->set_time_last_change(now);
  }
  if (const auto record = FriendsList::getFriendByUserID(asked))
    record->TimeCanRequestLife = now + GameSettings::MinTimeBetweenGifts;
}

// Answers on each path: at once and without error for the player himself or an NPC, at once with
// NotSent when there is no address, else when the server's outcome is known.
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
  // A request still pending with this friend lends its record, so that asking again doesn't put a
  // second one beside it; its time is renewed below.
  const Record former = record->getPendingLifeRequest();
  const Record gift = former ? former : newGift(*address, FriendsList::getSelfData()->Userid);
  setState(gift, Gift::REQUESTED);
  gift->set_time_requested(giftClockMs());
  Gateway::ask<messages::RequestGiftReply>(request, [=](const NetError* error, const auto* reply) {
    // The change is closed before the reply's gift replaces the record's contents; the caller
    // hears last, when the friend's times are up to date.
    endChange(gift, error);
    if (reply) onLifeRequested(gift, *reply);
    onAnswer(record, error);
  });
}

void onLifeSent(const UserID& receiver, const messages::SendGiftReply& reply) {
  EventUtils::customEvent("life_gifted", 1, 1, {"items", "item_added", "friend_gift"},
                          receiverFigures(receiver));
  if (reply.has_lives()) PlayerItems::setLivesAtServer(reply.lives());
  if (const auto record = FriendsList::getFriendByUserID(receiver))
    record->TimeCanSendLife = giftClockMs() + GameSettings::MinTimeBetweenGifts;
}

void sendLife(const messages::SendGift& message, const Record& gift, const FriendsList::Outcome& done) {
  Gateway::ask<messages::SendGiftReply>(
      message, [message, gift, done = done.weak()](const NetError* error, const auto* reply) {
        endChange(gift, error);
        if (reply) onLifeSent(message.player_to(), *reply);
        done(error);
      });
}

void setSent(const Record& gift) {
  setState(gift, Gift::SENT);
  gift->set_time_last_change(giftClockMs());
}

void onLifeAccepted(const Gift& gift, const messages::AcceptGiftReply& reply) {
  PlayerItems::updateFromPlayerInfo(reply.player_info());
  FriendsList::reportLifeFrom(gift.player_from(), "life_received");
  const auto giver = FriendsList::getFriendByUserID(gift.player_from());
  // The wait runs from the request, or from the last change if no request time is known. Requested
  // at 5,000,000 with a minimum of 1,000,000, the giver may be asked again at 6,000,000; with
  // neither time his wait isn't touched.
  const double since = gift.time_requested() != 0 ? gift.time_requested() : gift.time_last_change();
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
    // Who has no Facebook id is left out here but stays in `friends`, so the server step still
    // covers him.
    if (isRealFriend(*record) && !record->FBUID.empty()) facebookIds.push_back(record->FBUID);
  }
  const bool wantsFacebook = LoginHelper::isFacebookConnected() &&
                             (!gameFriends || GameSettings::GiftRequestsInGameUseFB != ServerOnly);
  if (!wantsFacebook || facebookIds.empty()) return askServer();

  // A sent Facebook request goes on to the server. A failed one does so only with gameFriends and
  // the setting at ServerWhenFacebookFails; otherwise each friend is answered with Cancelled and
  // the server isn't asked.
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
  // In a request made to the player, player_to is the friend who asked, so a match means that this
  // life answers it. The message then carries the request's id in place of type and quantity.
  const auto request = std::ranges::find_if(
      requests, [&](const auto& one) { return one->player_to().user_id() == receiver.RaveID; });
  messages::SendGift message;
  *message.mutable_player_to() = receiver.Userid;
  Record gift;
  if (request != requests.end()) {
    gift = *request;
    message.set_request_gift_id(gift->gift_id());
  } else {
    gift = receiver.getPendingLifeSent();  // the last one's record serves again
    if (!gift) gift = newGift(getSelfData()->Userid, receiver.Userid);
    message.set_type(Gift::LIVES);
    message.set_quantity(1);
  }
  // Marked before the sign-in, so that the gift counts as sent from the tap on; a failed sign-in
  // therefore has to close the change itself.
  setSent(gift);
  const auto send = [message, gift, done = done.weak()](bool isSignedIn) {
    if (isSignedIn) return sendLife(message, gift, done);
    const NetError notSent{NetError::NotSent};  // of which he has been told
    PlayerItems::endGiftChange(gift, true);
    done(&notSent);
  };
  Gateway::ensureSignedIn(send, true);
}

void FriendsList::sendGift(const UserID& receiver, const Record& request, const Outcome& done) {
  messages::SendGift message;
  *message.mutable_player_to() = receiver;
  message.set_request_gift_id(request->gift_id());
  setSent(request);
  sendLife(message, request, done);
}

void FriendsList::acceptGift(const Record& gift, const Outcome& done) {
  messages::AcceptGift message;
  message.set_gift_id(gift->gift_id());
  setState(gift, Gift::ACCEPTED);
  Gateway::ask<messages::AcceptGiftReply>(
      message, [gift, done = done.weak()](const NetError* error, const auto* reply) {
        // After these two refusals the change is closed as after a success, while `done` still
        // gets the error.
        const bool isGone =
            error && (error->isRefusal(ErrorReply::FULL) || error->isRefusal(ErrorReply::GIFT_EXPIRED));
        endChange(gift, isGone ? nullptr : error);
        if (reply) onLifeAccepted(*gift, *reply);
        done(error);
      });
}

void FriendsList::reportLifeFrom(const UserID& giver, const std::string& eventName) {
  ValueMap figures;
  figures["giver_player_rave_id"] = giver.user_id();
  if (const Friend record = getFriendByUserID(giver)) figures["channel"] = record->sourceList();
  EventUtils::customEvent(eventName, 1, 1, {"items", "item_added", "friend_gift"}, figures);
}
