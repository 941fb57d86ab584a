// Lives between friends. One a day may go to each friend, and one be asked of him; a gift or request that
// nobody takes up expires. Made-up friends do their part when the player looks.

#include <algorithm>

#include "standin/Server.h"
#include "standin/features/friends.h"
#include "standin/features/social.h"

namespace standin {
namespace {

using messages::ErrorReply;
using messages::Gift;
using messages::UserID;

constexpr double GiftPeriodMs = 24 * 3600000.0;
constexpr int RequestsInAPeriod = 20;

// Parties are kept by social id. "asked" is 0 for a life that answers no request, "sent" while a request
// waits.
constexpr const char* GiftColumns =
    "SELECT id, giver, receiver, state, asked, sent, expires FROM gifts WHERE ";

std::string partyOf(Server& server, const UserID& user) {
  const std::string id =
      user.user_id_type() == UserID::FACEBOOK ? socialIdOfFacebookId(user.user_id()) : user.user_id();
  if (!server.db.first("SELECT 1 FROM social_users WHERE id = ?", {id}))
    throw Refusal{ErrorReply::ERROR_CODE_3, "There is no such player"};
  return id;
}

// Who has never played is known to the game by his Facebook id alone.
UserID userIdOf(Server& server, const std::string& party) {
  const auto contact = server.db.first("SELECT name FROM social_users WHERE id = ? AND NOT plays", {party});
  UserID user;
  user.set_user_id(contact ? facebookIdOf(contact->front().text()) : party);
  user.set_user_id_type(contact ? UserID::FACEBOOK : UserID::RAVEID);
  return user;
}

Gift giftOf(Server& server, const Row& row) {
  const double now = server.nowMs(), asked = row[4].number(), sent = row[5].number();
  Gift gift;
  gift.set_gift_id(row[0].integer());
  *gift.mutable_player_from() = userIdOf(server, row[1].text());
  *gift.mutable_player_to() = userIdOf(server, row[2].text());
  gift.set_type(Gift::LIVES);
  gift.set_quantity(1);
  gift.set_state(static_cast<Gift::GiftState>(row[3].integer()));
  if (asked > 0) gift.set_time_requested(asked - now);
  gift.set_time_last_change(std::max(asked, sent) - now);
  gift.set_expires_in(row[6].number() - now);
  return gift;
}

// time: the column, "asked" or "sent".
double waitMs(Server& server, const std::string& time, const std::string& giver,
              const std::string& receiver) {
  const auto last = server.db.first("SELECT max(" + time + ") FROM gifts WHERE giver = ? AND receiver = ?",
                                    {giver, receiver});
  return std::max(0.0, last->front().number() + GiftPeriodMs - server.nowMs());
}

int requestsLeft(Server& server, const Player& player) {
  const auto made = server.db.first("SELECT count(*) FROM gifts WHERE receiver = ? AND asked > ?",
                                    {player.userId, server.nowMs() - GiftPeriodMs});
  return std::max(0, RequestsInAPeriod - made->front().integer());
}

void letMadeUpFriendsAnswer(Server& server) {
  server.db.run(
      "UPDATE gifts SET state = ?1, sent = asked + answers_after, expires = asked + answers_after + ?2"
      " FROM made_up_friends AS friend"
      " WHERE friend.id = giver AND state = ?3 AND answers_after >= 0 AND asked + answers_after <= ?4",
      {Gift::SENT, GiftLifetimeMs, Gift::REQUESTED, server.nowMs()});
}

// A guest has no friends.
void letMadeUpFriendsBegin(Server& server, const Player& player) {
  if (player.isGuest || player.method != messages::SignIn::RAVE_LOGIN) return;
  for (const Row& row :
       server.db.run("SELECT id, asks, sends FROM made_up_friends WHERE id <> ?", {player.userId})) {
    const std::string id = row[0].text();
    if (row[1].integer() && waitMs(server, "asked", player.userId, id) == 0)
      askForLife(server, id, player.userId);
    if (row[2].integer() && waitMs(server, "sent", id, player.userId) == 0)
      giveLife(server, id, player.userId);
  }
}

template <class Question, class Reply>
void listGifts(Call& call, const Question&, Reply& reply) {
  Server& server = call.server;
  letMadeUpFriendsAnswer(server);
  letMadeUpFriendsBegin(server, *call.player);
  for (const Row& row :
       server.db.run(std::string(GiftColumns) + "?1 IN (giver, receiver) AND state <> ?2 AND expires > ?3",
                     {call.player->userId, Gift::ACCEPTED, server.nowMs()})) {
    *reply.add_gifts() = giftOf(server, row);
  }
}

void requestGift(Call& call, const messages::RequestGift& request, messages::RequestGiftReply& reply) {
  Server& server = call.server;
  const std::string giver = partyOf(server, request.player_to());
  if (waitMs(server, "asked", giver, call.player->userId) > 0 || requestsLeft(server, *call.player) == 0)
    throw Refusal{ErrorReply::TOO_SOON, "Ask again tomorrow"};
  askForLife(server, call.player->userId, giver);
  const int id = server.db.lastRowId();
  letMadeUpFriendsAnswer(server);
  *reply.mutable_gift() = giftOf(server, *server.db.first(std::string(GiftColumns) + "id = ?", {id}));
  reply.set_num_gift_requests(requestsLeft(server, *call.player));
}

void sendGift(Call& call, const messages::SendGift& gift, messages::SendGiftReply&) {
  Server& server = call.server;
  const std::string& giver = call.player->userId;
  const std::string receiver = partyOf(server, gift.player_to());
  if (!gift.has_request_gift_id()) {
    if (receiver == giver || waitMs(server, "sent", giver, receiver) > 0)
      throw Refusal{ErrorReply::TOO_SOON, "Send again tomorrow"};
    return giveLife(server, giver, receiver);
  }
  server.db.run(
      "UPDATE gifts SET state = ?1, sent = ?2, expires = ?2 + ?3"
      " WHERE id = ?4 AND giver = ?5 AND receiver = ?6 AND state = ?7 AND expires > ?2",
      {Gift::SENT, server.nowMs(), GiftLifetimeMs, gift.request_gift_id(), giver, receiver, Gift::REQUESTED});
  if (server.db.changedRows() == 0) throw Refusal{ErrorReply::GIFT_EXPIRED, "That request is not open"};
}

void acceptGift(Call& call, const messages::AcceptGift& gift, messages::AcceptGiftReply& reply) {
  Server& server = call.server;
  server.db.run("UPDATE gifts SET state = ? WHERE id = ? AND receiver = ? AND state = ? AND expires > ?",
                {Gift::ACCEPTED, gift.gift_id(), call.player->userId, Gift::SENT, server.nowMs()});
  if (server.db.changedRows() == 0) throw Refusal{ErrorReply::GIFT_EXPIRED, "That life is gone"};
  if (call.player->lives() >= call.player->mostLives()) throw Refusal{ErrorReply::FULL, "Lives are full"};
  call.player->addLives(1);
  *reply.mutable_player_info() = call.player->info();
}

void addGiftWaits(Call& call, const messages::GetFriendProgress&, messages::GetFriendProgressReply& reply) {
  for (messages::PlayerProgress& progress : *reply.mutable_friend_progress()) {
    const std::string& other = progress.user_id().user_id();
    progress.set_time_to_next_gift(waitMs(call.server, "sent", call.player->userId, other));
    progress.set_time_to_next_request(waitMs(call.server, "asked", other, call.player->userId));
  }
}

}  // namespace

void giveLife(Server& server, const std::string& giver, const std::string& receiver, double lifetimeMs) {
  server.db.run("INSERT INTO gifts VALUES (NULL, ?, ?, ?, 0, ?, ?)",
                {giver, receiver, Gift::SENT, server.nowMs(), server.nowMs() + lifetimeMs});
}

void askForLife(Server& server, const std::string& receiver, const std::string& giver) {
  server.db.run("INSERT INTO gifts VALUES (NULL, ?, ?, ?, ?, 0, ?)",
                {giver, receiver, Gift::REQUESTED, server.nowMs(), server.nowMs() + GiftLifetimeMs});
}

void addGifts(Server& server) {
  using namespace messages;
  server.db.run(
      "CREATE TABLE IF NOT EXISTS gifts (id INTEGER PRIMARY KEY, giver, receiver, state, asked, sent, "
      "expires)");
  server.onPlayerInfo.push_back([&server](Player& player, PlayerInfo& info) {
    info.set_num_gift_requests(requestsLeft(server, player));
  });
  server.on<GetGameData, GetGameDataReply>(&listGifts<GetGameData, GetGameDataReply>);
  server.on<GetGiftRequests, GetGiftRequestsReply>(&listGifts<GetGiftRequests, GetGiftRequestsReply>);
  server.on<RequestGift, RequestGiftReply>(&requestGift);
  server.on<SendGift, SendGiftReply>(&sendGift);
  server.on<AcceptGift, AcceptGiftReply>(&acceptGift);
  server.on<GetFriendProgress, GetFriendProgressReply>(&addGiftWaits);
}

}  // namespace standin
