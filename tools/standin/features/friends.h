#pragma once

#include <string>

#include "platform/data/JsonFwd.h"

namespace standin {

class Server;

// The features that build on the social service, which adds them in this order.
void addFriends(Server& server);
void addGifts(Server& server);

// One more made-up friend, described as in offers/friends.json. One who is there already stays as he is.
void addMadeUpFriend(Server& server, const Json& description);

// Lives and requests, as if the player with the first social id had sent one to, or asked one of, the second.
constexpr double GiftLifetimeMs = 24 * 3600000.0;
void giveLife(Server& server, const std::string& giver, const std::string& receiver,
              double lifetimeMs = GiftLifetimeMs);
void askForLife(Server& server, const std::string& receiver, const std::string& giver);

}  // namespace standin
