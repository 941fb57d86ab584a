// The daily hole, its ladder of prizes and its high scores, from offers/daily.json: its holes take
// turns from a Monday on, a day each, by UTC. Each day won in a row is a step up the ladder, which then
// begins again.

#include <algorithm>
#include <cmath>

#include "platform/data/ByteArray.h"
#include "platform/data/Md5.h"
#include "standin/Features.h"
#include "standin/Server.h"
#include "standin/features/daily.h"
#include "standin/features/debugCommands.h"
#include "standin/features/holes.h"
#include "standin/features/social.h"

namespace standin {
namespace {

constexpr double DayMs = 24 * 60 * 60 * 1000;
constexpr int HoleOfDayZero = FirstDailyHole;  // days count from 1970, which began on a Thursday

int dayOf(double timeMs) {
  return static_cast<int>(std::floor(timeMs / DayMs));
}

// Each change by the developer console moves that day on to the next hole.
void nameDailyHole(const Json& offer, Server& server, messages::GetGameSettingsReply& reply) {
  constexpr std::size_t Thursday = 3;
  const double nowMs = server.nowMs();
  const int day = dayOf(nowMs);
  const int changes =
      server.db.first("SELECT count(*) FROM daily_changes WHERE day = ?", {day})->front().integer();
  Json hole = offer["everyHole"];
  hole.update(offer["holes"][(static_cast<std::size_t>(day + changes) + Thursday) % offer["holes"].size()]);
  hole["id"] = HoleOfDayZero + day;
  reply.set_daily(jsonText(hole));
  reply.set_daily_time_remaining((day + 1) * DayMs - nowMs);
}

// The ladder.

// A player on one day.
struct Streak {
  int daysBefore = 0;  // won in a row, up to the day before
  int wins = 0;        // on the day itself
};

// Counted anew each time: a result that arrives late may close a gap.
Streak streakOn(Server& server, const Player& player, int day) {
  Streak streak;
  for (const Row& won :
       server.db.run("SELECT day, wins FROM daily_wins WHERE player = ? AND day <= ? ORDER BY day DESC",
                     {player.id, day})) {
    if (won[0].integer() == day) {
      streak.wins = won[1].integer();
    } else if (won[0].integer() == day - 1 - streak.daysBefore) {
      ++streak.daysBefore;
    }
  }
  return streak;
}

std::size_t stepOf(const Json& ladder, const Streak& streak) {
  return static_cast<std::size_t>(streak.daysBefore) % ladder.size();
}

void describeStreak(const Json& ladder, const Streak& streak, messages::PlayerInfo& info) {
  if (ladder.empty()) return;
  info.clear_daily_rewards();
  for (const Json& prize : ladder) fill(*info.add_daily_rewards(), prize);
  info.set_daily_reward_index(static_cast<int>(stepOf(ladder, streak)));
  info.set_daily_reward_tally(streak.daysBefore + (streak.wins > 0));
  info.set_daily_reward_available(streak.wins == 0);
}

// The day for which the result counts, or none: the hole's own, however late it is won or reported.
std::optional<int> dayWon(const Call& call, const messages::GameEnd& end) {
  const int todaysHole = HoleOfDayZero + dayOf(call.server.nowMs());
  const bool hasBeenNamed = HoleOfDayZero <= end.hole_id() && end.hole_id() <= todaysHole;
  if (!hasBeenNamed || !end.met_objective() || !end.met_challenge()) return std::nullopt;
  return end.hole_id() - HoleOfDayZero;
}

void countDailyWin(const Json& ladder, Call& call, const messages::GameEnd& end, double) {
  const auto day = dayWon(call, end);
  if (!day) return;
  const Streak streak = streakOn(call.server, *call.player, *day);
  call.server.db.run("INSERT OR REPLACE INTO daily_wins (player, day, wins) VALUES (?, ?, ?)",
                     {call.player->id, *day, streak.wins + 1});
  if (streak.wins > 0 || ladder.empty()) return;
  messages::Prize prize;
  fill(prize, ladder[stepOf(ladder, streak)]);
  call.player->grant(prize);
}

void answerDailyWin(const Json& ladder, Call& call, const messages::GameEnd& end,
                    messages::GameEndReply& reply) {
  const auto day = dayWon(call, end);
  if (!day || ladder.empty()) return;
  const Streak streak = streakOn(call.server, *call.player, *day);
  if (streak.wins != 1) return;
  fill(*reply.mutable_daily_reward(), ladder[stepOf(ladder, streak)]);
}

void forgetTodaysWin(Call& call, const std::string&) {
  call.server.db.run("DELETE FROM daily_wins WHERE player = ? AND day = ?",
                     {call.player->id, dayOf(call.server.nowMs())});
}

// The high scores.

struct HighScore {
  std::string socialId;
  int score;
};

// Two of three play on a day, and always score the same on its hole.
std::vector<HighScore> madeUpHighScores(const std::vector<std::string>& players, const Json& range,
                                        int holeId) {
  constexpr int Step = 50, HexDigits = 7;
  const int lowest = range["lowest"], highest = range["highest"];
  std::vector<HighScore> scores;
  for (const std::string& id : players) {
    const int luck =
        std::stoi(md5Hex(toBytes(id + std::to_string(holeId))).substr(0, HexDigits), nullptr, 16);
    if (luck % 3 != 0) scores.push_back({id, lowest + luck % ((highest - lowest) / Step) * Step});
  }
  return scores;
}

// A guest's score is not kept: he names it, and is told its rank.
void giveHighScores(std::vector<HighScore> scores, Call& call, const messages::GetHighScores& question,
                    messages::GetHighScoresReply& reply) {
  constexpr std::size_t Listed = 10;
  for (const Row& row : call.server.db.run(
           "SELECT user_id, score FROM results JOIN players ON player = id WHERE hole = ? AND stars > 0",
           {question.hole_id()})) {
    std::erase_if(scores, [&](const HighScore& madeUp) { return madeUp.socialId == row[0].text(); });
    scores.push_back({row[0].text(), row[1].integer()});
  }
  std::ranges::stable_sort(scores, std::greater(), &HighScore::score);

  auto own = std::ranges::find(scores, call.player->userId, &HighScore::socialId);
  if (own != scores.end()) {
    reply.set_player_score(own->score);
  } else {
    own =
        std::ranges::find_if(scores, [&](const HighScore& other) { return other.score < question.score(); });
  }
  if (reply.has_player_score() || question.score() > 0)
    reply.set_player_rank(static_cast<int>(own - scores.begin()));

  reply.set_hole_id(question.hole_id());
  scores.resize(std::min(scores.size(), Listed));
  for (const HighScore& listed : scores) {
    reply.add_scores(listed.score);
    messages::UserID& user = *reply.add_users();
    user.set_user_id(listed.socialId);
    user.set_user_id_type(messages::UserID::RAVEID);
  }
}

}  // namespace

bool isFirstDailyWin(Call& call, const messages::GameEnd& end) {
  const auto day = dayWon(call, end);
  return day && streakOn(call.server, *call.player, *day).wins == 1;
}

void addDaily(Server& server) {
  using namespace messages;
  server.db.run(
      "CREATE TABLE IF NOT EXISTS daily_wins (player INTEGER, day INTEGER, wins INTEGER,"
      " PRIMARY KEY (player, day))");
  server.db.run("CREATE TABLE IF NOT EXISTS daily_changes (day INTEGER)");
  const Json offer = Server::offer("daily"), ladder = offer["ladder"];
  std::vector<std::string> madeUp;
  for (const Json& name : offer["rivals"]) {
    addStranger(server, name);
    madeUp.push_back(socialIdOf(name));
  }
  for (const Json& contact : Server::offer("friends")) {
    if (contact.value("plays", true)) madeUp.push_back(socialIdOf(contact["name"]));
  }

  server.on<GetGameSettings, GetGameSettingsReply>(
      [offer](Call& call, auto&, auto& reply) { nameDailyHole(offer, call.server, reply); },
      Server::Access::Anybody);
  server.onPlayerInfo.push_back([ladder, &server](Player& player, PlayerInfo& info) {
    describeStreak(ladder, streakOn(server, player, dayOf(server.nowMs())), info);
  });
  server.onHolePlayed.push_back(std::bind_front(&countDailyWin, ladder));
  server.on<GameEnd, GameEndReply>(std::bind_front(&answerDailyWin, ladder));
  server.on<GetHighScores, GetHighScoresReply>(
      [madeUp, range = offer["scores"]](Call& call, const GetHighScores& question, auto& reply) {
        giveHighScores(madeUpHighScores(madeUp, range, question.hole_id()), call, question, reply);
      });
  onDebugCommand(server, "resetDaily", &forgetTodaysWin);
  onDebugCommand(server, "setDailyHole", [](Call& call, auto&) {
    call.server.db.run("INSERT INTO daily_changes VALUES (?)", {dayOf(call.server.nowMs())});
  });
}

}  // namespace standin
