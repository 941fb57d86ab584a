/*
 * Asks the social service for friends and the game server for gifts, and passes the answers on to
 * FriendsList and PlayerItems. Both ways of getting friends go through fetchFriends, where a null
 * list means that the service gave no answer and an empty one that there are no friends. A
 * time-out keeps a slow service from holding up whoever waits for refreshFriends.
 */
#include "game/services/friends/FriendsFetch.h"

#include <algorithm>

#include "framework/Console.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/friends/FriendsList.h"
#include "net/social/RaveInterface.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"

namespace {

// An answer for a player who has left in the meantime is dropped.
void fetchFriends(const RaveInterface::Friends& onFriends) {
  static const RaveUsers nobody;
  if (!LoginHelper::isLoggedInWithRave()) return onFriends(&nobody);
  RaveInterface::getGameFriends([onFriends, player = RaveInterface::getRaveID()](const RaveUsers* friends) {
    // After a change of player the handler is not called at all, and refreshFriends ends by its
    // time-out.
    if (player == RaveInterface::getRaveID()) onFriends(friends);
  });
}

}  // namespace

void FriendsFetch::refreshFriends(const Callback<>& done, const Callback<bool>& onAnswer) {
  // The timer starts before the request, because a player who is signed out gets his answer within
  // the call to fetchFriends.
  const auto limit = Timer::once(TimeoutMs, [done] {
    Console::info("timed out waiting for friends");
    if (!FriendsList::isInitted()) FriendsList::initFriends({});
    done();
  });
  fetchFriends([limit, done, onAnswer](const RaveUsers* friends) {
    // Without an answer the list is set up only if it never was, so that isInitted holds before
    // `done` is called.
    if (friends || !FriendsList::isInitted()) FriendsList::initFriends(friends ? *friends : RaveUsers());
    onAnswer(friends != nullptr);
    // After the time-out `done` has been called already.
    if (!limit->running()) return;
    limit->stop();
    done();
  });
}

void FriendsFetch::updateFriends() {
  fetchFriends([](const RaveUsers* friends) {
    const auto isNew = [](const RaveUser& user) { return !FriendsList::getFriendByRaveID(user.raveId); };
    if (!friends || std::ranges::none_of(*friends, isNew)) return;
    FriendsList::initFriends(*friends);
    FriendsList::refreshFriendProgress();
  });
}

// The time is noted even when the checks below prevent a request.
void FriendsFetch::refreshGifts() {
  *TimeLastGiftUpdate = Platform::the().clock->wallClockMs();
  const std::string socialId = RaveInterface::getRaveID();
  if (socialId.empty() || !Gateway::hasServerSession() || FriendsList::getNumFriends() == 0) return;

  messages::GetGiftRequests request;
  const auto addId = [&](const std::string& id, messages::UserID::UserIDType type) {
    messages::UserID& user = *request.add_user_id();
    user.set_user_id(id);
    user.set_user_id_type(type);
  };
  addId(socialId, messages::UserID::RAVEID);
  const auto player = FriendsList::getSelfData();
  // A friend's record may know the player by his Facebook id alone, so gifts are asked for under
  // both ids.
  if (player && !player->FBUID.empty()) addId(player->FBUID, messages::UserID::FACEBOOK);
  Gateway::ask<messages::GetGiftRequestsReply>(request, [](const NetError*, const auto* reply) {
    if (reply) PlayerItems::setGifts({reply->gifts().begin(), reply->gifts().end()});
  });
}
