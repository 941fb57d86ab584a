// The prize for answering the rating prompt: every player has one to claim.

#include "standin/Features.h"
#include "standin/Server.h"

namespace standin {
namespace {

using messages::ClaimPrize;

bool hasRated(Call& call) {
  return call.server.db.first("SELECT 1 FROM ratings WHERE player = ?", {call.player->id}).has_value();
}

void listRatingPrize(Call& call, const messages::GetGameData&, messages::GetGameDataReply& reply) {
  if (hasRated(call)) return;
  ClaimPrize& prize = *reply.add_unclaimed_prizes();
  prize.set_reason(ClaimPrize::RATE_GAME);
  prize.set_id(1);
}

// A claim that comes again, after a lost reply, is answered alike and brings nothing.
void grantRatingPrize(Call& call, const ClaimPrize& claim, messages::ClaimPrizeReply& reply) {
  if (claim.reason() != ClaimPrize::RATE_GAME) return;
  messages::Prize& prize = *reply.add_prize();
  fill(prize, Server::offer("rating"));
  if (hasRated(call)) return;
  call.player->grant(prize);
  call.server.db.run("INSERT INTO ratings VALUES (?)", {call.player->id});
}

}  // namespace

void addRating(Server& server) {
  server.db.run("CREATE TABLE IF NOT EXISTS ratings (player INTEGER PRIMARY KEY)");
  server.on<messages::GetGameData, messages::GetGameDataReply>(&listRatingPrize);
  server.on<ClaimPrize, messages::ClaimPrizeReply>(&grantRatingPrize);
}

}  // namespace standin
