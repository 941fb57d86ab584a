// Accounts and their sessions.

#include "standin/Features.h"
#include "standin/Server.h"

namespace standin {
namespace {

using messages::SignIn;

bool isProven(const Server& server, const SignIn& who) {
  const bool isComplete = !who.fbuid().empty() && who.fbuid() != "0" && !who.auth_key().empty();
  return isComplete && (!server.acceptsToken || server.acceptsToken(who));
}

// What a guest has won and bought goes with him into an account that he already has.
void takeOver(Server& server, Player& player, const std::string& guestId) {
  auto guest = Player::find(server, SignIn::RAVE_LOGIN, guestId);
  if (!guest || !guest->isGuest) return;
  const messages::PlayerProgress progress = guest->progress();
  for (const auto& result : progress.holes_played())
    player.recordResult(result.hole_id(), result.score(), result.stars());
  for (const auto& item : guest->owns.inventory()) player.addItem(item.item_id(), item.quantity());
  player.owns.set_coins(player.owns.coins() + guest->owns.coins());
  player.owns.set_tees(player.owns.tees() + guest->owns.tees());
  const int unlocks = guest->owns.unlock_bits();
  player.owns.set_unlock_bits(player.owns.unlock_bits() | (unlocks & Player::ExtraLife));
  player.unlockCourse(unlocks >> Player::CourseShift & Player::HighestCourse);
  guest->userId = "moved-" + std::to_string(guest->id);  // the next guest of the device begins anew
  guest->save();
}

// A guest who logs in for the first time keeps his account under the new name.
std::optional<Player> accountOf(Server& server, const SignIn& who) {
  auto player = Player::find(server, who.method(), who.fbuid());
  if (player && !who.guest() && who.has_old_rave_id()) takeOver(server, *player, who.old_rave_id());
  if (!player && who.has_old_rave_id()) {
    player = Player::find(server, SignIn::RAVE_LOGIN, who.old_rave_id());
    if (player && !player->isGuest) player.reset();
  }
  if (!player && who.guest() && !who.create_guest_account()) return std::nullopt;
  if (!player) return Player::create(server, who.method(), who.fbuid(), who.guest());
  player->method = who.method();
  player->userId = who.fbuid();
  player->isGuest = who.guest();
  return player;
}

void signIn(Call& call, const SignIn& who, messages::SignInReply& reply) {
  const bool isKnown = isProven(call.server, who);
  if (!isKnown) reply.set_reason("The stand-in does not know this login.");
  call.player = isKnown ? accountOf(call.server, who) : std::nullopt;
  const wire::Session session = call.player ? call.server.openSession(*call.player) : wire::Session();
  reply.set_success(call.player.has_value());
  reply.set_session_id(static_cast<std::int32_t>(session.id));
  reply.set_session_key(static_cast<std::int32_t>(session.key));
}

}  // namespace

void addSignIn(Server& server) {
  server.on<SignIn, messages::SignInReply>(&signIn, Server::Access::Anybody);
}

}  // namespace standin
