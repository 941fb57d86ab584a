// The player's friends: the made-up ones, everybody's progress, and messages from one to another. A message
// waits among the receiver's notifications, for this machine pushes nothing.

#include "standin/features/friends.h"

#include <algorithm>

#include "standin/Server.h"
#include "standin/features/social.h"

namespace standin {
namespace {

using messages::SignIn;

// Round a good player's score, which rises along the map; no two friends have the same ups and downs.
void makeUpResults(Player& player, int holes, double skill) {
  constexpr double FirstScore = 24000, RisePerHole = 100, TwoStarsFrom = 0.55, ThreeStarsFrom = 1.05;
  for (int hole = 1; hole <= holes; ++hole) {
    // The form runs from 0.8 to 1.2 times the skill, and any eleven holes in a row go through all
    // eleven levels. Nothing is random: player 3 on hole 2 has (14 + 15) % 11 = 7, which makes
    // 1.08 at skill 1.
    const double form = skill * (0.8 + (hole * 7 + player.id * 5) % 11 * 0.04);
    // Cutting down to whole tens makes each score end in 0: 1.08 * 24200 / 10 gives 2613, a score
    // of 26130. With a form of at least 1.05 that earns three stars.
    const int tens = static_cast<int>(form * (FirstScore + RisePerHole * hole) / 10);
    player.recordResult(hole, 10 * tens, 1 + (form >= TwoStarsFrom) + (form >= ThreeStarsFrom));
  }
}

// A made-up friend has been away for the same fixed time whenever one asks. For a real player it
// is counted from the last hole played, and there is no value before the first.
std::optional<double> timeSincePlayedMs(Server& server, const Player& player) {
  if (const auto madeUp = server.db.first("SELECT away FROM made_up_friends WHERE id = ?", {player.userId}))
    return madeUp->front().number();
  const auto played = server.db.first("SELECT at FROM last_played WHERE player = ?", {player.id});
  return played ? std::optional(server.nowMs() - played->front().number()) : std::nullopt;
}

void giveFriendProgress(Call& call, const messages::GetFriendProgress& question,
                        messages::GetFriendProgressReply& reply) {
  for (const messages::UserID& id : question.friend_user_id()) {
    const auto player = Player::find(call.server, SignIn::RAVE_LOGIN, id.user_id());
    // Unknown ids are left out, so the reply can be shorter than the question.
    if (!player) continue;
    messages::PlayerProgress& progress = *reply.add_friend_progress() = player->progress();
    if (const auto since = timeSincePlayedMs(call.server, *player)) progress.set_time_since_played(*since);
  }
}

// Each recipient gets a row of his own, under the social id by which giveMessages looks for it.
void keepMessage(Call& call, const messages::SendPushMessage& message, messages::SendPushMessageReply&) {
  for (const messages::UserID& recipient : message.recipients()) {
    // The time to live is turned from seconds into milliseconds: 60 keeps a message for 60000 ms
    // from now.
    call.server.db.run(
        "INSERT INTO friend_messages (receiver, text, until) VALUES (?, ?, ?)",
        {recipient.user_id(), message.message_content(), call.server.nowMs() + 1000.0 * message.ttl()});
  }
}

// Giving a message does not remove it. It comes again with the same id at each request until its
// time is up, and after that its row is merely passed over.
void giveMessages(Call& call, const messages::GetGameData&, messages::GetGameDataReply& reply) {
  constexpr int SystemNotification = 100;
  for (const Row& row :
       call.server.db.run("SELECT id, text FROM friend_messages WHERE receiver = ? AND until > ?",
                          {call.player->userId, call.server.nowMs()})) {
    messages::Notification& notification = *reply.add_notifications();
    notification.set_id(row[0].integer());
    notification.set_type(SystemNotification);
    notification.set_message_data(jsonText({{"body", row[1].text()}}));
  }
}

}  // namespace

void addMadeUpFriend(Server& server, const Json& description) {
  constexpr double HourMs = 3600000, Never = -1;
  const std::string name = description.at("name"), id = socialIdOf(name);
  const bool plays = description.value("plays", true);
  // The social user is added on every call, but the player and his results only once. Someone who
  // doesn't play has no Player at all.
  addSocialUser(server, name, description.value("provider", "Facebook"), description.value("portrait", ""),
                plays);
  if (!plays || Player::find(server, SignIn::RAVE_LOGIN, id)) return;

  Player player = Player::create(server, SignIn::RAVE_LOGIN, id, false);
  makeUpResults(player, description.value("holes", 0), description.value("skill", 1.0));
  // Hours and seconds are both stored as milliseconds, so 2 hours away become 7200000. Without
  // "answers_after" the value is -1000, and being negative it means never.
  server.db.run(
      "INSERT INTO made_up_friends VALUES (?, ?, ?, ?, ?)",
      {id, description.value("hours_away", 0.0) * HourMs, description.value("answers_after", Never) * 1000,
       description.value("asks", false), description.value("sends", false)});
}

void addFriends(Server& server) {
  using namespace messages;
  server.db.run(
      "CREATE TABLE IF NOT EXISTS made_up_friends (id PRIMARY KEY, away, answers_after, asks, sends)");
  server.db.run("CREATE TABLE IF NOT EXISTS last_played (player INTEGER PRIMARY KEY, at REAL)");
  server.db.run("CREATE TABLE IF NOT EXISTS friend_messages (id INTEGER PRIMARY KEY, receiver, text, until)");
  // One transaction around all friends spares SQLite a commit for each statement.
  server.db.run("BEGIN");
  for (const Json& description : Server::offer("friends")) addMadeUpFriend(server, description);
  server.db.run("COMMIT");

  // The player is the primary key, so a new result replaces the time of the one before.
  server.onHolePlayed.push_back([](Call& call, const GameEnd&, double playedAtMs) {
    call.server.db.run("INSERT OR REPLACE INTO last_played VALUES (?, ?)", {call.player->id, playedAtMs});
  });
  server.on<GetFriendProgress, GetFriendProgressReply>(&giveFriendProgress);
  server.on<SendPushMessage, SendPushMessageReply>(&keepMessage);
  // The handler in gameData.cpp answers the same request; this one adds only the notifications to
  // the shared reply.
  server.on<GetGameData, GetGameDataReply>(&giveMessages);
}

}  // namespace standin
