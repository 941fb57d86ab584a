// The prize wheel: what is on its two wheels, a free spin every day, and the outcome of each spin.

#include "standin/features/wheel.h"

#include <cmath>
#include <random>

#include "standin/Features.h"
#include "standin/Server.h"

namespace standin {
namespace {

// Days are counted in whole 24 hours of the server's clock: 90000000 ms is day 1. A new free spin
// thus comes at the same moment for everybody, not 24 hours after one's last.
int dayOfSpin(Server& server) {
  constexpr double DayMs = 24 * 3600 * 1000.0;
  return static_cast<int>(std::floor(server.nowMs() / DayMs));
}

bool hasFreeSpin(Server& server, const Player& player) {
  return !server.db.first("SELECT 1 FROM spins WHERE player = ? AND day = ?", {player.id, dayOfSpin(server)});
}

messages::SpinWheel offeredWheel(bool isFree) {
  messages::SpinWheel wheel;
  fill(wheel, Server::offer("wheel").at(isFree ? "free" : "paid"));
  return wheel;
}

// Every slot is as likely as any other. A multiplier turns the wheel again, twice at most.
messages::SpinDescription drawSpin(const messages::SpinWheel& wheel, unsigned seed) {
  // Draws until a slot that isn't a multiplier sets the total. A third multiplier is drawn again
  // and leaves no trace. The wheel must have at least one other slot, or the loop has no end.
  constexpr int MostMultipliers = 2;
  std::mt19937 random(seed);
  messages::SpinDescription spin;
  for (int multiplier = 1; !spin.has_spin_total();) {
    const auto& prize = wheel.spin_values(static_cast<int>(random() % wheel.spin_values().size()));
    if (prize.type() != messages::Prize::MULTIPLIER) {
      *spin.mutable_spin_total() = *spin.add_spin_sequence() = prize;
      // The sequence keeps the prize as it is on the wheel, the total has it multiplied: 2, then
      // 3, then 50 gives 300.
      spin.mutable_spin_total()->set_quantity(prize.quantity() * multiplier);
    } else if (spin.spin_sequence_size() < MostMultipliers) {
      *spin.add_spin_sequence() = prize;
      multiplier *= prize.quantity();
    }
  }
  return spin;
}

void claimSpin(Call& call, const messages::ClaimSpin&, messages::ClaimSpinReply& reply) {
  Database& db = call.server.db;
  Player& player = *call.player;
  // Must be asked before the insert below, which uses up the day's free spin.
  const bool isFree = hasFreeSpin(call.server, player);
  if (!isFree && player.owns.spins() <= 0) throw Refusal{messages::ErrorReply::TOO_SOON, "No spin left"};
  if (!isFree) player.owns.set_spins(player.owns.spins() - 1);
  db.run("INSERT INTO spins VALUES (?, ?)", {player.id, dayOfSpin(call.server)});

  // Takes the id of the row just inserted, so no other insert may come in between. Two spins on
  // one day get different seeds by it.
  const auto seed = static_cast<unsigned>(db.lastRowId() + dayOfSpin(call.server));
  // Reading the rigged spin also deletes it, so the spin after it is drawn again.
  if (const auto rigged = db.first("DELETE FROM rigged_spin RETURNING spin")) {
    fill(*reply.mutable_spin(), Json::parse(rigged->front().text()));
  } else {
    *reply.mutable_spin() = drawSpin(offeredWheel(isFree), seed);
  }
  player.grant(reply.spin().spin_total());
}

}  // namespace

void rigNextSpin(Server& server, const Json& spin) {
  server.db.run("INSERT INTO rigged_spin VALUES (?)", {jsonText(spin)});
}

void addWheel(Server& server) {
  server.db.run("CREATE TABLE IF NOT EXISTS spins (player INTEGER, day INTEGER)");
  // A temporary table belongs to the connection, so a rigged spin doesn't outlast it.
  server.db.run("CREATE TEMP TABLE rigged_spin (spin TEXT)");
  server.onNewPlayer.push_back(
      [](Player& player) { player.owns.set_spins(Server::offer("wheel").at("welcomeSpins")); });
  // The game wants the free spin counted among the others.
  server.onPlayerInfo.push_back([&server](Player& player, messages::PlayerInfo& info) {
    // Adds the free spin in the reply only: with 2 owned, the game sees 3. player.owns must not
    // include it, because claimSpin takes a spin from there only when none is free.
    info.set_has_daily_spin(hasFreeSpin(server, player));
    if (info.has_daily_spin()) info.set_spins(info.spins() + 1);
  });
  server.on<messages::GetGameData, messages::GetGameDataReply>([](Call&, auto&, auto& reply) {
    *reply.mutable_spin_wheel() = offeredWheel(false);
    *reply.mutable_free_spin_wheel() = offeredWheel(true);
  });
  server.on<messages::ClaimSpin, messages::ClaimSpinReply>(&claimSpin);
}

}  // namespace standin
