// What a game asks at its start: the settings, and the player with his preferences. And its last words.

#include <iostream>

#include "standin/Features.h"
#include "standin/Server.h"

namespace standin {
namespace {

// It rises whenever the settings are others than before, which makes running games fetch them again.
int configId(Server& server) {
  // The settings are compared as text with the last ones stored, so the id outlasts a restart.
  // Only the last are kept: going from A to B and back to A gives 1, 2 and 3.
  const std::string text = jsonText(server.settings);
  const auto last = server.db.first("SELECT id, settings FROM configs");
  if (last && (*last)[1].text() == text) return last->front().integer();
  const int id = last ? last->front().integer() + 1 : 1;
  // The table holds a single row, so the old one has to go first.
  server.db.run("DELETE FROM configs");
  server.db.run("INSERT INTO configs VALUES (?, ?)", {id, text});
  return id;
}

void giveSettings(Call& call, const messages::GetGameSettings&, messages::GetGameSettingsReply& reply) {
  reply.set_game_settings(jsonText(call.server.settings));
  reply.set_server_version("stand-in");
  reply.set_config_id(configId(call.server));
}

// Only these three parts are set here, because friends.cpp adds notifications to the same reply.
void giveGameData(Call& call, const messages::GetGameData&, messages::GetGameDataReply& reply) {
  *reply.mutable_player_info() = call.player->info();
  *reply.mutable_player_progress() = call.player->progress();
  reply.set_prefs(call.player->prefs);
}

void noteCrash(Call&, const wire::Message& report, std::shared_ptr<wire::Message>&) {
  // The cast holds because this handler is registered for ErrorReport alone. The reply is left as
  // it is.
  std::cerr << "standin: the game reports: " << static_cast<const messages::ErrorReport&>(report).error()
            << '\n';
}

}  // namespace

void addGameData(Server& server) {
  using namespace messages;
  server.db.run("CREATE TABLE IF NOT EXISTS configs (id INTEGER, settings TEXT)");
  server.on<GetGameSettings, GetGameSettingsReply>(&giveSettings, Server::Access::Anybody);
  // Each finished hole also brings the current id, so a running game hears of changed settings
  // without asking.
  server.on<GameEnd, GameEndReply>(
      [](Call& call, auto&, auto& reply) { reply.set_config_id(configId(call.server)); });
  server.on<GetGameData, GetGameDataReply>(&giveGameData);
  server.on<GetPlayerInfo, GetPlayerInfoReply>(
      [](Call& call, auto&, auto& reply) { *reply.mutable_player_info() = call.player->info(); });
  // The new preferences replace the old ones as a whole; nothing is merged.
  server.on<SetPrefs, SetPrefsReply>([](Call& call, auto& set, auto&) { call.player->prefs = set.prefs(); });
  server.on(ErrorReport::descriptor(), &noteCrash, Server::Access::Anybody);
}

}  // namespace standin
