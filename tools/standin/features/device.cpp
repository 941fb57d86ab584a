// The other half of the device's services: push tokens, and what is earned on the offer wall.

#include "standin/Features.h"
#include "standin/Server.h"

namespace standin {
namespace {

std::string wallCurrencyOf(const Json& prize) {
  return prize.contains("item_id") ? "item-" + prize["item_id"].dump() : "lives";
}

bool creditWallReward(Server& server, const Json& userId, const Json& currency) {
  if (!userId.is_string()) return false;
  auto player = Player::find(server, messages::SignIn::RAVE_LOGIN, userId);
  for (const Json& offered : Server::offer("wall")) {
    if (!player || currency != wallCurrencyOf(offered)) continue;
    messages::Prize prize;
    fill(prize, offered);
    player->grant(prize);
    player->save();
    return true;
  }
  return false;
}

// The wall's application id is left to whoever wants to see it.
void addOfferWall(Server& server) {
  for (const Json& prize : Server::offer("wall")) {
    if (prize.contains("item_id")) {
      server.configuration["TapjoyPowerupCurrencyIDs"].push_back(
          {{"id", prize["item_id"]}, {"currency", wallCurrencyOf(prize)}});
    } else {
      server.configuration["LivesCurrencyID"] = wallCurrencyOf(prize);
    }
  }
  server.route("/wall/earn", [&server](const Request& request) {
    auto question = parseJson(request.body);
    if (!question || !question->is_object()) return Response{.status = 400};
    const bool isCredited = creditWallReward(server, (*question)["user"], (*question)["currency"]);
    return Response{.body = jsonText({{"credited", isCredited}}), .contentType = "application/json"};
  });
}

}  // namespace

void addDevice(Server& server) {
  addOfferWall(server);
  // Nothing is ever pushed from here, so the token is not kept.
  server.on<messages::RegisterPushToken, messages::RegisterPushTokenReply>([](Call&, auto&, auto&) {});
}

}  // namespace standin
