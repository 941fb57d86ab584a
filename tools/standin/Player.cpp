/*
 * Keeps a player as a copy of a database row: find() loads it, most methods change only the copy,
 * and save() writes it back. Hole results are the exception, as recordResult() stores them at
 * once. Lives grow with time, but no timer runs: methods that need the number first work out what
 * has been earned since the last look. Handlers registered with the server can add to new players
 * and to the info that is sent.
 */
#include "standin/Player.h"

#include <algorithm>

#include "standin/Server.h"

namespace standin {
namespace {

double lifePeriodMs(Server& server) {
  return server.settings.at("TimeToRegenerateLife");
}

}  // namespace

void Player::createTables(Server& server) {
  server.db.run(
      "CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY, method INTEGER, user_id TEXT,"
      " guest INTEGER, prefs TEXT, owns BLOB, next_life REAL, UNIQUE (method, user_id))");
  server.db.run(
      "CREATE TABLE IF NOT EXISTS results (player INTEGER, hole INTEGER, score INTEGER, stars INTEGER,"
      " PRIMARY KEY (player, hole))");
}

Player Player::create(Server& server, Method method, const std::string& userId, bool isGuest) {
  // Only the key is inserted; the other columns stay NULL, which find() reads as 0 or empty. A
  // second player with the same method and user id breaks the UNIQUE rule and throws.
  server.db.run("INSERT INTO players (method, user_id) VALUES (?, ?)", {method, userId});
  Player player = *find(server, server.db.lastRowId());
  player.isGuest = isGuest;
  player.owns.set_lives(player.mostLives());
  // The handlers run before save(), so what they give is stored with the rest.
  for (const auto& welcome : server.onNewPlayer) welcome(player);
  player.save();
  return player;
}

std::optional<Player> Player::find(Server& server, int id) {
  const auto row = server.db.first(
      "SELECT method, user_id, guest, prefs, owns, next_life FROM players WHERE id = ?", {id});
  if (!row) return std::nullopt;
  Player player(server);
  player.id = id;
  player.method = static_cast<Method>((*row)[0].integer());
  player.userId = (*row)[1].text();
  player.isGuest = (*row)[2].integer() != 0;
  player.prefs = (*row)[3].text();
  // The partial forms of reading and writing accept messages whose required fields aren't set;
  // save() uses the matching one.
  player.owns.ParsePartialFromString((*row)[4].text());
  player._nextLifeMs = (*row)[5].number();
  return player;
}

std::optional<Player> Player::find(Server& server, Method method, const std::string& userId) {
  const auto row =
      server.db.first("SELECT id FROM players WHERE method = ? AND user_id = ?", {method, userId});
  return row ? find(server, row->front().integer()) : std::nullopt;
}

void Player::save() const {
  _server->db.run(
      "UPDATE players SET method = ?, user_id = ?, guest = ?, prefs = ?, owns = ?, next_life = ? WHERE id = "
      "?",
      {method, userId, isGuest, prefs, owns.SerializePartialAsString(), _nextLifeMs, id});
}

messages::PlayerInfo Player::info() {
  regenerateLives(_server->nowMs());
  // The time left and whatever the handlers write into info go into this copy and aren't saved
  // with the player.
  messages::PlayerInfo info = owns;
  if (_nextLifeMs > 0) info.set_timedelta_to_next_life(_nextLifeMs - _server->nowMs());
  for (const auto& describe : _server->onPlayerInfo) describe(*this, info);
  return info;
}

messages::PlayerProgress Player::progress() const {
  messages::PlayerProgress progress;
  progress.mutable_user_id()->set_user_id(userId);
  progress.mutable_user_id()->set_user_id_type(
      method == messages::SignIn::RAVE_LOGIN ? messages::UserID::RAVEID : messages::UserID::TAVID);
  for (const Row& row : _server->db.run("SELECT hole, score, stars FROM results WHERE player = ?", {id})) {
    messages::HoleStats& result = *progress.add_holes_played();
    result.set_hole_id(row[0].integer());
    result.set_score(row[1].integer());
    result.set_stars(row[2].integer());
  }
  return progress;
}

int Player::lives() {
  regenerateLives(_server->nowMs());
  return owns.lives();
}

int Player::mostLives() const {
  // The masked bit is added as a number, so the value of ExtraLife is itself the number of lives
  // gained.
  return _server->settings.at("MaxLivesGenerated").get<int>() + (owns.unlock_bits() & ExtraLife);
}

// Adds a life for each period that has passed, up to the maximum; a next time of 0 means that
// nothing is awaited. With a period of 10, 3 of 5 lives and the next due at 100, a call for 115
// adds lives at 100 and 110, is then full and sets 0. With a maximum of 6 it would stop at 5
// lives, with the next due at 120.
void Player::regenerateLives(double untilMs) {
  if (_nextLifeMs == 0) _nextLifeMs = untilMs + lifePeriodMs(*_server);
  while (owns.lives() < mostLives() && _nextLifeMs <= untilMs) {
    owns.set_lives(owns.lives() + 1);
    _nextLifeMs += lifePeriodMs(*_server);
  }
  if (owns.lives() >= mostLives()) _nextLifeMs = 0;
}

void Player::addLives(int count) {
  // lives() first credits what time has earned. A gift may go past the maximum, and a negative
  // count stops at 0. The call after it ends the wait or begins one to suit the new number.
  owns.set_lives(std::max(0, lives() + count));
  regenerateLives(_server->nowMs());
}

// Works at the time of the game, not of its arrival. With a period of 10, a game at 120 makes the
// next life due at 130; if one from 100 arrives afterwards, min(130, 110) brings that to 110. For
// a player who was full the time is 0, and the last call starts the wait.
void Player::takeLives(int count, double atMs) {
  regenerateLives(atMs);
  owns.set_lives(std::max(0, owns.lives() - count));
  // An earlier game may arrive after a later one: its wait began with it.
  if (_nextLifeMs > 0) _nextLifeMs = std::min(_nextLifeMs, atMs + lifePeriodMs(*_server));
  regenerateLives(atMs);
}

void Player::addItem(int itemId, int quantity) {
  // Item 0 stands for lives, which have a count of their own outside the inventory.
  if (itemId == 0) return addLives(quantity);
  auto& items = *owns.mutable_inventory();
  const auto held =
      std::find_if(items.begin(), items.end(), [&](auto& item) { return item.item_id() == itemId; });
  messages::InventoryItem& item = held == items.end() ? *items.Add() : *held;
  item.set_item_id(itemId);
  // A new entry starts from quantity 0. One that is used up stays in the list with 0.
  item.set_quantity(std::max(0, item.quantity() + quantity));
}

void Player::grant(const messages::Prize& prize) {
  if (prize.type() == messages::Prize::COINS) owns.set_coins(owns.coins() + prize.quantity());
  if (prize.type() == messages::Prize::TEES) owns.set_tees(owns.tees() + prize.quantity());
  if (prize.type() == messages::Prize::SPINS) owns.set_spins(owns.spins() + prize.quantity());
  if (prize.type() == messages::Prize::LIVES) addLives(prize.quantity());
  if (prize.type() == messages::Prize::ITEM) addItem(prize.item_id(), prize.quantity());
}

void Player::unlockCourse(int course) {
  constexpr int Mask = HighestCourse << CourseShift;
  const int bits = owns.unlock_bits();
  // The highest course wins and the other bits are kept. If the shift were 4 and the highest
  // course 15, bits 0x31 and course 2 would give 1 | max(0x30, 0x20) = 0x31. HighestCourse serves
  // as a mask, so it must be all ones, and a greater course would spill into other bits.
  owns.set_unlock_bits((bits & ~Mask) | std::max(bits & Mask, course << CourseShift));
}

int Player::stars(int holeId) const {
  const auto row = _server->db.first("SELECT stars FROM results WHERE player = ? AND hole = ?", {id, holeId});
  return row ? row->front().integer() : 0;
}

// A first win counts whatever was scored in lost tries; after it only wins count.
bool Player::recordResult(int holeId, int score, int stars) {
  // The score of -1 lets a first try with 0 points and no stars still count as the best.
  const Row best =
      _server->db.first("SELECT score, stars FROM results WHERE player = ? AND hole = ?", {id, holeId})
          .value_or(Row{-1, 0});
  // Pairs compare the win first, then the score. After a loss with 500, a win with 300 is best,
  // and a later loss with 900 doesn't replace it. Stars are kept apart: a better score with 1 star
  // leaves an earlier 3 in place.
  const bool isBest = std::pair(stars > 0, score) > std::pair(best[1].integer() > 0, best[0].integer());
  _server->db.run("INSERT OR REPLACE INTO results VALUES (?, ?, ?, ?)",
                  {id, holeId, isBest ? score : best[0].integer(), std::max(stars, best[1].integer())});
  return isBest;
}

}  // namespace standin
