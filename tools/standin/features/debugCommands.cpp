// What the game's developer console asks of the server, as far as it is about the account itself. Other
// features add their own words; an unknown one changes nothing.

#include "standin/features/debugCommands.h"

#include <algorithm>
#include <charconv>

#include "standin/Features.h"
#include "standin/Server.h"

namespace standin {
namespace {

int argumentUpTo(int most, const std::string& argument) {
  int value = 0;
  std::from_chars(argument.data(), argument.data() + argument.size(), value);
  return std::clamp(value, 0, most);
}

void setLives(Call& call, const std::string& argument) {
  constexpr int Most = 99;
  call.player->addLives(argumentUpTo(Most, argument) - call.player->lives());
}

void unlockCourse(Call& call, const std::string& argument) {
  call.player->unlockCourse(argumentUpTo(Player::HighestCourse, argument));
}

void resetProgress(Call& call, const std::string&) {
  call.server.db.run("DELETE FROM results WHERE player = ?", {call.player->id});
}

// He stays signed in, and what he has paid for is not credited a second time.
void resetAccount(Call& call, const std::string&) {
  Database& db = call.server.db;
  Player& player = *call.player;
  for (const Row& table :
       db.run("SELECT t.name FROM sqlite_master t, pragma_table_info(t.name) c WHERE t.type = 'table' AND "
              "c.name = 'player' AND t.name NOT IN ('sessions', 'orders', 'results')"))
    db.run("DELETE FROM " + table.front().text() + " WHERE player = ?", {player.id});
  player.prefs.clear();
  player.owns.Clear();
  player.owns.set_lives(player.mostLives());
}

// The products that the console names by itself; the shop knows its own.
void grantTestProduct(Call& call, const std::string& id) {
  const Json products = Server::offer("testProducts");
  if (!products.contains(id)) return;
  messages::Prize prize;
  fill(prize, products[id]);
  call.player->grant(prize);
}

}  // namespace

void onDebugCommand(Server& server, const std::string& word,
                    std::function<void(Call&, const std::string&)> act) {
  server.on<messages::DebugCommand, messages::GetPlayerInfoReply>(
      [word, act](Call& call, auto& command, auto& reply) {
        if (command.command() == word) act(call, command.arg1());
        if (command.command() == word || !reply.has_player_info())
          *reply.mutable_player_info() = call.player->info();
      });
}

void addDebugCommands(Server& server) {
  onDebugCommand(server, "setlives", &setLives);
  onDebugCommand(server, "unlockCourse", &unlockCourse);
  onDebugCommand(server, "resetUnlockables", [](Call& call, auto&) { call.player->owns.set_unlock_bits(0); });
  onDebugCommand(server, "resetProgress", &resetProgress);
  onDebugCommand(server, "resetAccount", &resetAccount);
  onDebugCommand(server, "iTunesItem", &grantTestProduct);
}

}  // namespace standin
