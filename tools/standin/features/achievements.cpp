// Achievements: what every player has done, counted by objective from the messages that arrive. A ladder of
// offers/achievements.json has several levels, each an achievement with its tiers; the next level appears
// when one is completed. A record is pushed when one of its tiers is reached.

#include "standin/features/achievements.h"

#include <algorithm>
#include <cstdint>
#include <limits>

#include "standin/Features.h"
#include "standin/Server.h"
#include "standin/features/daily.h"
#include "standin/features/holes.h"

namespace standin {
namespace {

using Objective = AchievementObjective;
using Ladder = std::vector<messages::Achievement>;  // as they are before anything was counted

// An offer with first_id 100 and three lists of targets gives the ids 100, 101 and 102 at levels
// 1, 2 and 3. An objective name that isn't known throws, as value() finds nothing.
std::map<Objective, Ladder> readLadders() {
  std::map<Objective, Ladder> ladders;
  for (const Json& offered : Server::offer("achievements")) {
    const Objective objective = objectiveFromName(offered.at("counts").get<std::string>()).value();
    Ladder& ladder = ladders[objective];
    for (const Json& targets : offered.at("targets")) {
      const int index = static_cast<int>(ladder.size());
      fill(ladder.emplace_back(), {{"id", offered.at("first_id").get<int>() + index},
                                   {"objective", static_cast<int>(objective)},
                                   {"level", index + 1},
                                   {"tier_targets", targets},
                                   {"reward_item_id", offered.at("reward")},
                                   {"progress", 0},
                                   {"time_completed", 0}});
    }
  }
  return ladders;
}

// Read at the first use and kept for the life of the process, so a changed offer shows only after
// a restart.
const std::map<Objective, Ladder>& ladders() {
  static const auto offered = readLadders();
  return offered;
}

int tally(Database& db, int player, Objective objective) {
  const auto row = db.first("SELECT count FROM tallies WHERE player = ? AND objective = ?",
                            {player, static_cast<int>(objective)});
  return row ? row->front().integer() : 0;
}

// With targets 10, 50 and 100, a count of 60 has reached two tiers.
int tiersReached(const messages::Achievement& level, int count) {
  return static_cast<int>(
      std::ranges::count_if(level.tier_targets(), [&](int target) { return count >= target; }));
}

// The levels that a player has completed, and the one that he is at.
Ladder recordsOf(Database& db, int player, Objective objective) {
  Ladder records;
  const int count = tally(db, player, objective);
  // Levels come in rising order, and the first one without a row in achievements is where the
  // player stands, so the loop ends there. If all are completed, there is no open level at the
  // end.
  for (const messages::Achievement& level : ladders().at(objective)) {
    messages::Achievement& record = records.emplace_back(level);
    // The last target has to be the highest, and there must be one. With last targets of 100 and
    // 500, a count of 150 shows 100 on the completed first level and 150 on the second.
    record.set_progress(std::min(count, *level.tier_targets().rbegin()));
    const auto done = db.first("SELECT completed_at, claimed FROM achievements WHERE player = ? AND id = ?",
                               {player, level.id()});
    if (!done) break;
    record.set_time_completed((*done)[0].number());
    record.set_has_claimed_reward((*done)[1].integer() != 0);
  }
  return records;
}

// Gives the records that have reached a tier, or have just appeared.
Ladder raiseTally(Server& server, int player, Objective objective, double value) {
  // The value is a new total, not an addition, and a tally never falls through here. It is capped
  // before the cast, since a double beyond the range of int has no defined result.
  const int before = tally(server.db, player, objective);
  const int count = static_cast<int>(std::min<double>(value, std::numeric_limits<std::int32_t>::max()));
  // An objective without a ladder is not even stored; this check also keeps the at() calls below
  // from throwing.
  if (count <= before || !ladders().contains(objective)) return {};
  // Has to be read before the writes below, or a level that they open would pass for one already
  // known.
  const std::size_t known = recordsOf(server.db, player, objective).size();
  server.db.run("INSERT OR REPLACE INTO tallies VALUES (?, ?, ?)",
                {player, static_cast<int>(objective), count});
  // One large step can complete several levels. OR IGNORE matters for those completed earlier:
  // their rows keep the first time of completion and the claimed mark.
  for (const messages::Achievement& level : ladders().at(objective)) {
    if (tiersReached(level, count) < level.tier_targets_size()) break;
    server.db.run("INSERT OR IGNORE INTO achievements VALUES (?, ?, ?, 0)",
                  {player, level.id(), server.nowMs()});
  }
  Ladder news = recordsOf(server.db, player, objective);
  // Take level 1 with targets 10 and 50, level 2 with target 100, and a count going from 40 to 60.
  // Level 1 stays in the news because its tiers go from one to two, and level 2 because its number
  // is above the one level known before.
  std::erase_if(news, [&](const messages::Achievement& record) {
    return record.level() <= static_cast<int>(known) &&
           tiersReached(record, count) == tiersReached(record, before);
  });
  return news;
}

void pushNews(Call& call, const Ladder& news) {
  for (const auto& record : news) call.pushed.push_back(std::make_shared<messages::Achievement>(record));
}

// For values that are totals or records already; tallyUp is for amounts to be added. Both need a
// player in the call.
void reach(Call& call, Objective objective, double value) {
  pushNews(call, raiseTally(call.server, call.player->id, objective, value));
}

// Zero or negative amounts change nothing. The sum is formed as a double, so it can't overflow
// before raiseTally caps it.
void tallyUp(Call& call, Objective objective, double more = 1) {
  if (more > 0) reach(call, objective, tally(call.server.db, call.player->id, objective) + more);
}

// The best results on the map are an account's stars, and the least of its points. For made-up friends, who
// never send a hole, they are all that there is to count.
Ladder countBestResults(Server& server, int player) {
  // total() gives 0 where sum() would give NULL, so an account without results needs no special
  // case. For somebody who plays, the points tally is usually ahead: scores of 5000 and 7000 on
  // one hole have added 12000, and the best result of 7000 leaves that alone.
  const Row sums = *server.db.first(
      "SELECT total(stars), total(score) FROM results WHERE player = ? AND hole <= ?", {player, LastMapHole});
  Ladder news = raiseTally(server, player, Objective::STAR, sums[0].number());
  for (const auto& record : raiseTally(server, player, Objective::POINT, sums[1].number()))
    news.push_back(record);
  return news;
}

void countPowerups(Call& call, const messages::GameStats& stats) {
  static const std::map<int, Objective> ByItem = {
      {1002, Objective::MULLIGAN},   {1004, Objective::DEFUSER},  {1005, Objective::SHUFFLE},
      {1006, Objective::ANTIHAZARD}, {1007, Objective::FLIPSIDE}, {1008, Objective::ZINDERALIZER},
      {1009, Objective::JOKER},      {1010, Objective::BULLSEYE}};
  // An item that is not in the table still counts as a powerup, but towards no objective of its
  // own.
  for (const messages::InventoryItem& used : stats.powerups_used()) {
    tallyUp(call, Objective::POWERUP, used.quantity());
    if (ByItem.contains(used.item_id())) tallyUp(call, ByItem.at(used.item_id()), used.quantity());
  }
}

void countHole(Call& call, const messages::GameEnd& end, double) {
  const messages::GameStats& stats = end.stats();
  const std::pair<Objective, int> hazards[] = {{Objective::ROUGH, stats.roughs_cleared()},
                                               {Objective::SAND, stats.sand_hazards_cleared()},
                                               {Objective::WATER, stats.water_hazards_cleared()},
                                               {Objective::CRABGRASS, stats.crabgrass_cleared()}};
  const std::pair<Objective, int> others[] = {{Objective::POINT, end.score()},
                                              {Objective::CARD, stats.cards_cleared()},
                                              {Objective::SPADE, stats.spades_cleared()},
                                              {Objective::CLUB, stats.clubs_cleared()},
                                              {Objective::HEART, stats.hearts_cleared()},
                                              {Objective::DIAMOND, stats.diamonds_cleared()},
                                              {Objective::FIRE, stats.fire_entered()},
                                              {Objective::FLAWLESS, stats.flawless_entered()},
                                              {Objective::TARVO, stats.tarvo_entered()}};
  for (const auto& [objective, count] : others) tallyUp(call, objective, count);
  // Each kind counts for itself and for all hazards together: 3 roughs and 2 sand hazards raise
  // ROUGH by 3, SAND by 2 and HAZARD by 5. As HAZARD is raised kind by kind, one hole can push its
  // record more than once.
  for (const auto& [objective, count] : hazards) {
    tallyUp(call, objective, count);
    tallyUp(call, Objective::HAZARD, count);
  }
  // A record, not a sum: a streak of 5 after one of 7 leaves the tally at 7.
  reach(call, Objective::STREAK, stats.highest_streak());
  countPowerups(call, stats);
  if (isFirstDailyWin(call, end)) tallyUp(call, Objective::DAILY);
}

// Without a user id the caller means himself. Any id type other than TAVID is looked up as
// RAVE_LOGIN, and an id without an account gives no player.
std::optional<Player> playerAskedFor(Call& call, const messages::GetAchievements& request) {
  if (!request.has_user_id()) return call.player;
  const bool isMaker = request.user_id().user_id_type() == messages::UserID::TAVID;
  return Player::find(call.server, isMaker ? messages::SignIn::TAVID_LOGIN : messages::SignIn::RAVE_LOGIN,
                      request.user_id().user_id());
}

void listAchievements(Call& call, const messages::GetAchievements& request,
                      messages::GetAchievementsReply& reply) {
  const auto player = playerAskedFor(call, request);
  if (!player) return;
  // Brings the tallies up to the stored results before they are read. The news is dropped, since
  // the records go into the reply anyway.
  countBestResults(call.server, player->id);
  Ladder records;
  for (const auto& [objective, levels] : ladders()) {
    for (const messages::Achievement& record : recordsOf(call.server.db, player->id, objective)) {
      // Without the flag everything is listed; with it, either the completed records or the open
      // ones. A completion time of 0 marks an open record.
      if (!request.has_completed() || request.completed() == (record.time_completed() > 0))
        records.push_back(record);
    }
  }
  // The cut keeps the highest levels, and the stable sort leaves equal levels in the order of
  // their objectives. A max of 0 means no limit, and the list then stays grouped by objective.
  if (request.max() > 0 && std::ssize(records) > request.max()) {
    std::ranges::stable_sort(records, std::greater<>(), &messages::Achievement::level);
    records.resize(static_cast<std::size_t>(request.max()));
  }
  reply.mutable_achievements()->Add(records.begin(), records.end());
}

// As many of the item as the level is high. What is not completed, or claimed already, brings nothing.
void grantAchievementReward(Call& call, const messages::ClaimPrize& claim, messages::ClaimPrizeReply& reply) {
  if (claim.reason() != messages::ClaimPrize::ACHIEVEMENT) return;
  // Check and mark in one statement: a row exists only for a completed level, and claimed = 0 lets
  // it match once. The number of changed rows therefore tells whether a reward is due, and must be
  // read before any other write.
  call.server.db.run("UPDATE achievements SET claimed = 1 WHERE player = ? AND id = ? AND claimed = 0",
                     {call.player->id, claim.id()});
  if (call.server.db.changedRows() == 0) return;
  // The search goes on through all ladders, so their ids must not overlap, or one claim would pay
  // several times. A level 3 achievement brings 3 of its item; the player is saved later by
  // Server::answer.
  for (const auto& [objective, levels] : ladders()) {
    const auto level = std::ranges::find(levels, claim.id(), &messages::Achievement::id);
    if (level == levels.end()) continue;
    messages::Prize& prize = *reply.add_prize();
    fill(prize, {{"type", "ITEM"}, {"item_id", level->reward_item_id()}, {"quantity", level->level()}});
    call.player->grant(prize);
  }
}

// After the handlers of the message's own feature, which have refused what should not count.
template <class Message>
void countAfter(Server& server, std::function<void(Call&)> count) {
  // Steps run in the order of adding, so this feature must be added after those whose messages it
  // counts. A Refusal thrown by an earlier step ends the loop in Server::answer before the count.
  server.on(Message::descriptor(), [count](Call& call, auto&, auto&) { count(call); });
}

}  // namespace

// The count is the new total. Nothing is pushed, so the player sees the change when he next lists
// his achievements.
void raiseAchievementCount(Server& server, const Player& player, AchievementObjective objective, int count) {
  raiseTally(server, player.id, objective, count);
}

void addAchievements(Server& server) {
  using namespace messages;
  // The primary key is what lets INSERT OR REPLACE keep one row for each player and objective.
  // Objectives are stored as numbers, so renumbering the enum would mix up the tallies in existing
  // state files.
  server.db.run(
      "CREATE TABLE IF NOT EXISTS tallies (player INTEGER, objective INTEGER, count INTEGER, PRIMARY KEY "
      "(player, objective))");
  server.db.run(
      "CREATE TABLE IF NOT EXISTS achievements (player INTEGER, id INTEGER, completed_at REAL, claimed "
      "INTEGER, PRIMARY KEY (player, id))");
  server.on<GetAchievements, GetAchievementsReply>(&listAchievements);
  server.on<ClaimPrize, ClaimPrizeReply>(&grantAchievementReward);

  server.onHolePlayed.push_back(&countHole);
  // Best results can be counted only once the message's own handlers have stored them, whereas
  // countHole runs from onHolePlayed, before the result is recorded.
  const auto countResults = [](Call& call) {
    pushNews(call, countBestResults(call.server, call.player->id));
  };
  countAfter<GameEnd>(server, countResults);
  countAfter<SyncOfflinePlay>(server, countResults);
  countAfter<SubmitTournamentScore>(server, [](Call& call) { tallyUp(call, Objective::TOURNAMENT); });
  countAfter<SendGift>(server, [](Call& call) { tallyUp(call, Objective::SENDLIFE); });
  countAfter<AcceptGift>(server, [](Call& call) { tallyUp(call, Objective::GETLIFE); });
  // Reads the size of the list that earlier steps have put into the reply. The tally keeps the
  // largest number of friends seen, so a shorter list later takes nothing away.
  server.on<GetFriendProgress, GetFriendProgressReply>([](Call& call, auto&, auto& reply) {
    raiseTally(call.server, call.player->id, Objective::FRIEND, reply.friend_progress_size());
  });
}

}  // namespace standin
