// Holes: the lives that they cost, and their results, sent at once or uploaded later. A game whose reply was
// lost arrives again; the table `games` sees to it that it counts once.

#include "standin/features/holes.h"

#include <algorithm>

#include "messages/ScoreChecksum.h"
#include "platform/data/ByteArray.h"
#include "platform/data/Md5.h"
#include "standin/Features.h"
#include "standin/Server.h"

namespace standin {
namespace {

using messages::ErrorReply;
using messages::GameEnd;

constexpr int MostStars = 3;

int priceOf(Call& call, int holeId) {
  int lives = holeId <= LastMapHole ? 1 : 0;
  for (const auto& price : call.server.onHolePrice) price(*call.player, holeId, lives);
  return lives;
}

bool isSound(const GameEnd& end) {
  const std::array sent = {end.checksum1(), end.checksum2(), end.checksum3(), end.checksum4()};
  return sent == scoreChecksum(end.score()) && end.score() >= 0 && end.stars() >= 0 &&
         end.stars() <= MostStars;
}

std::string digestOf(const GameEnd& end) {
  return md5Hex(toBytes(end.SerializeAsString()));
}

// A cleared hole gives its life back, also when its challenge was missed: the result then names no stars.
bool winsLifeBack(const GameEnd& end) {
  return end.met_objective() && (end.stars() > 0 || !end.met_challenge());
}

// Not to a player whose lives have filled up by themselves during the hole.
void giveLifeBack(Player& player, int livesAtStart) {
  const int lives = player.lives();
  if (lives <= livesAtStart || lives < player.mostLives()) player.addLives(1);
}

// The lesson of the hole that unlocks mulligans comes only to a player who has some.
void giveFirstMulligans(Call& call, const GameEnd& end, double) {
  constexpr int HoleBefore = 7, Mulligan = 1002, Count = 3;
  if (end.hole_id() == HoleBefore && end.record_score() && end.stars() > 0 &&
      call.player->stars(HoleBefore) == 0)
    call.player->addItem(Mulligan, Count);
}

// Gives whether it is the player's best score there.
bool count(Call& call, const GameEnd& end, double playedAtMs) {
  Player& player = *call.player;
  Database& db = call.server.db;
  const int price = priceOf(call, end.hole_id());
  const bool isFree = price > 0 && winsLifeBack(end);
  const auto paid = db.first("DELETE FROM begun_holes WHERE player = ? AND hole = ? RETURNING lives_left",
                             {player.id, end.hole_id()});
  if (!paid) player.takeLives(price - isFree, playedAtMs);
  if (paid && isFree) giveLifeBack(player, paid->front().integer());

  for (const int item : end.items_purchased()) player.addItem(item, -1);
  for (const auto& played : call.server.onHolePlayed) played(call, end, playedAtMs);
  const auto isPast = [&](const auto& test) { return test(end.hole_id(), playedAtMs); };
  if (std::ranges::any_of(call.server.isResultPast, isPast)) return false;
  return end.record_score() && player.recordResult(end.hole_id(), end.score(), end.stars());
}

void startHole(Call& call, const messages::GameStart& start, messages::GameStartReply&) {
  const int price = priceOf(call, start.hole_id());
  if (call.player->lives() < price) throw Refusal{ErrorReply::NO_LIVES, "No lives left"};
  call.player->takeLives(price, call.server.nowMs());
  call.server.db.run("INSERT OR REPLACE INTO begun_holes VALUES (?, ?, ?)",
                     {call.player->id, start.hole_id(), call.player->lives()});
}

void endHole(Call& call, const GameEnd& end, messages::GameEndReply& reply) {
  Database& db = call.server.db;
  if (!isSound(end)) throw Refusal{ErrorReply::CHEAT, "The result does not add up"};
  const bool isOpen =
      db.first("SELECT 1 FROM begun_holes WHERE player = ? AND hole = ?", {call.player->id, end.hole_id()})
          .has_value();
  if (!isOpen && call.player->lives() < priceOf(call, end.hole_id())) {
    throw Refusal{ErrorReply::NO_LIVES, "No lives left"};
  }
  db.run("INSERT INTO games VALUES (?, ?, ?, NULL)", {call.player->id, end.hole_id(), digestOf(end)});
  reply.set_new_high_score(count(call, end, call.server.nowMs()));
  *reply.mutable_playerinfo() = call.player->info();
}

// An upload names the time of its game, a GameEnd doesn't: the first upload that equals one is taken for it.
bool isNew(Call& call, const messages::SyncOfflinePlay::GameSession& game) {
  Database& db = call.server.db;
  const std::vector<Cell> values = {call.player->id, digestOf(game.end()), game.timestamp()};
  if (db.first("SELECT 1 FROM games WHERE player = ? AND digest = ? AND played_at = ?", values)) return false;
  db.run(
      "UPDATE games SET played_at = ?3 WHERE rowid ="
      " (SELECT max(rowid) FROM games WHERE player = ?1 AND digest = ?2 AND played_at IS NULL)",
      values);
  if (db.changedRows() > 0) return false;
  db.run("INSERT INTO games VALUES (?, ?, ?, ?)", {values[0], game.end().hole_id(), values[1], values[2]});
  return true;
}

void takeUpload(Call& call, const messages::SyncOfflinePlay& upload, messages::SyncOfflinePlayReply& reply) {
  const double now = call.server.nowMs();
  for (const auto& game : upload.offline_games()) {
    const double playedAtMs = game.timestamp() > 0 && game.timestamp() < now ? game.timestamp() : now;
    if (isSound(game.end()) && isNew(call, game)) count(call, game.end(), playedAtMs);
  }
  *reply.mutable_player_info() = call.player->info();
  *reply.mutable_player_progress() = call.player->progress();
}

}  // namespace

void addHoles(Server& server) {
  server.db.run(
      "CREATE TABLE IF NOT EXISTS begun_holes (player INTEGER, hole INTEGER, lives_left INTEGER,"
      " UNIQUE (player, hole))");
  server.db.run(
      "CREATE TABLE IF NOT EXISTS games (player INTEGER, hole INTEGER, digest TEXT, played_at REAL)");
  server.db.run("CREATE INDEX IF NOT EXISTS games_by_digest ON games (player, digest)");
  server.onHolePlayed.push_back(&giveFirstMulligans);
  server.on<messages::GameStart, messages::GameStartReply>(&startHole);
  server.on<GameEnd, messages::GameEndReply>(&endHole);
  server.on<messages::SyncOfflinePlay, messages::SyncOfflinePlayReply>(&takeUpload);
}

}  // namespace standin
