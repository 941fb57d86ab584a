// Tournaments: their schedule, the packs of their courses, scores against made-up rivals, and prizes by
// place. What runs when stands in the settings' "events", for the stand-in as for the game.

#include "standin/features/tournaments.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <map>
#include <random>

#include "messages/ScoreChecksum.h"
#include "standin/Features.h"
#include "standin/Server.h"
#include "standin/features/assets.h"
#include "standin/features/social.h"

namespace standin {
namespace {

using messages::TournamentScore;

// One of the offer's events, which comes again and again on its course.
struct Series {
  // offer is one entry of "events" in the tournaments offer; course is the whole course file that
  // the entry's "course" names.
  Json offer, course;
};

// Keeps only the offers, read once. All that changes lives in the database and in the settings'
// "events", which announce writes and rounds reads back. So the methods can be const, and copies
// of the object work on the same state.
class Tournaments {
 public:
  explicit Tournaments(Server& server);

  void listPacks() const;
  void announce() const;
  void forgetEndedRounds() const;
  void invite(messages::GetGameDataReply& reply) const;
  void price(Player& player, int holeId, int& lives) const;
  bool isPast(int holeId, double playedAtMs) const;
  void takeScore(Call& call, const messages::SubmitTournamentScore& submission) const;
  void giveScores(Call& call, int tournamentId, messages::GetTournamentScoresReply& reply) const;
  void listPrizes(Call& call, messages::GetGameDataReply& reply) const;
  void grantPrizes(Call& call, int tournamentId, messages::ClaimPrizeReply& reply) const;

 private:
  // A tournament as the settings have it.
  struct Round {
    Json event, tournament;
    // Points into _series of the object that made the round, so a Round must not outlive it.
    const Series* series = nullptr;
    int id() const { return tournament.value("id", 0); }
  };

  // The settings count time in seconds, the server's clock in milliseconds.
  double nowSeconds() const { return _server.nowMs() / 1000; }
  Json eventOf(std::size_t series, int number) const;
  std::vector<Round> rounds() const;
  bool isRunning(const Round& round) const;
  std::optional<Round> roundPlayedBy(const Player& player,
                                     const messages::SubmitTournamentScore& submission) const;
  void enterRivals(const Round& round) const;
  std::vector<TournamentScore> standings(int tournamentId) const;
  Json prizesOf(const Player& player, int tournamentId) const;

  Server& _server;
  // Stands before _series and is filled before the constructor's body, which reads the events from
  // it.
  const Json _offer = Server::offer("tournaments");
  std::vector<Series> _series;
};

// Ranks begin at 1, so 0 says that the player has no score there.
int placeAmong(const std::vector<TournamentScore>& standings, const Player& player) {
  const auto own = std::ranges::find(standings, player.userId, &TournamentScore::user_id);
  return own != standings.end() ? own->rank() : 0;
}

// The position of an event in the offer becomes its index in _series, and eventOf builds the ids
// from that. Reordering the offer therefore gives the ids in the database to other events.
Tournaments::Tournaments(Server& server) : _server(server) {
  for (const Json& event : _offer["events"])
    _series.push_back({event, Server::offer("courses/" + event["course"].get<std::string>())});
}

// The schedule.

void Tournaments::listPacks() const {
  // The packs lie beside the offers' folder. parent_path climbs a level only if that folder's path
  // has no slash at its end.
  const auto built = std::filesystem::path(Server::offersFolder()).parent_path() / "packs";
  for (const Series& series : _series) {
    const std::string name = "course_" + jsonText(series.course["id"]);
    Entries entries = entriesOfFolder(built / series.offer["course"].get<std::string>());
    // Course 7 gives course_7.zip with courses/course_7.json in it. The JSON comes from the same
    // object as the ids in the events, so that pack and schedule agree.
    entries["courses/" + name + ".json"] = jsonText(series.course);
    listFile(_server, name + ".zip", zipOf(entries));
  }
}

// Events are counted from 1970, which gives each event and each tournament an id of its own.
Json Tournaments::eventOf(std::size_t series, int number) const {
  // With 2 series and 3 tournaments per event, event 5 of series 1 gets the id 5 * 2 + 1 = 11, and
  // its tournaments 33, 34 and 35; the next event, 12, begins at 36. The ids stay unique only as
  // long as both counts stay the same, since the database keeps the old ones.
  const Json& offer = _series[series].offer;
  const int count = _offer["tournamentsPerEvent"];
  // In 64 bits, because the products below are seconds since 1970, which outgrow a 32-bit int.
  const std::int64_t seconds = _offer["tournamentHours"].get<int>() * 3600;
  const int id = number * static_cast<int>(_series.size()) + static_cast<int>(series);
  Json event = {{"id", id},
                {"name", offer["name"]},
                {"course_id", _series[series].course["id"]},
                {"min_holeid", offer["min_holeid"]},
                {"prizes", offer["prizes"]},
                {"start", seconds * count * number},
                {"end", seconds * count * (number + 1)}};
  // The codes take turns: of three codes, event 7 gets the one at 7 % 3 = 1.
  if (offer.contains("codes"))
    event["code"] = offer["codes"][static_cast<std::size_t>(number) % offer["codes"].size()];
  for (int i = 0; i < count; ++i) {
    // With 24 hours and 3 tournaments, event 2 has its tournament 1 at 86400 * (3 * 2 + 1) =
    // 604800. Each one ends in the second in which the next starts, and isRunning counts that
    // second for the next alone.
    const std::int64_t start = seconds * (count * number + i);
    event["tournaments"].push_back({{"id", id * count + i}, {"start", start}, {"end", start + seconds}});
  }
  return event;
}

// The last event names the prizes won in it; with the next one a game that stays open goes on.
void Tournaments::announce() const {
  const double eventSeconds =
      _offer["tournamentHours"].get<double>() * 3600 * _offer["tournamentsPerEvent"].get<int>();
  // At 48 hours and 3 tournaments an event lasts 518400 seconds, so second 1000000 is in event 1,
  // and events 0 to 2 are announced. The max keeps the first event of all from asking for number
  // -1.
  const int running = static_cast<int>(nowSeconds() / eventSeconds);
  Json events = Json::array();
  for (int number = std::max(0, running - 1); number <= running + 1; ++number) {
    for (std::size_t series = 0; series < _series.size(); ++series) events.push_back(eventOf(series, number));
  }
  // Replaces the whole list, also one that was given. rounds reads it from here, so this must come
  // before whatever asks which round is running.
  _server.settings["events"] = events;
}

// The holes of a course begin anew with each tournament, also for who has not handed in his total.
void Tournaments::forgetEndedRounds() const {
  // Finds the running round of each series and compares it with the one noted in running_rounds.
  // Only a change costs anything, so it can be called before every message.
  std::map<const Series*, int> running;
  for (const Round& round : rounds()) {
    if (isRunning(round)) running[round.series] = round.id();
  }
  for (const auto& [series, id] : running) {
    const Json &course = series->course["id"], &holes = series->course["holes"];
    const auto last =
        _server.db.first("SELECT round FROM running_rounds WHERE course = ?", {course.get<int>()});
    if (last && last->front().integer() == id) continue;
    // The new round is noted even if there was none before. In that case no round is known to have
    // ended, and the results stay.
    _server.db.run("INSERT OR REPLACE INTO running_rounds VALUES (?, ?)", {course.get<int>(), id});
    if (last) {
      // Clears the course for all players at once. The range works only if the course lists its
      // holes by ascending id, with no foreign hole's id among them.
      _server.db.run("DELETE FROM results WHERE hole BETWEEN ? AND ?",
                     {holes.front()["id"].get<int>(), holes.back()["id"].get<int>()});
    }
  }
}

// Reads the settings and not the schedule, so that events which a caller has put there count too.
// An event whose course isn't in the offer is left out, as there are no holes or rivals for it.
std::vector<Tournaments::Round> Tournaments::rounds() const {
  std::vector<Round> all;
  for (const Json& event : _server.settings.value("events", Json::array())) {
    if (!event.is_object()) continue;
    const auto series = std::ranges::find(_series, event.value("course_id", Json()),
                                          [](const Series& known) { return known.course["id"]; });
    if (series == _series.end()) continue;
    for (const Json& tournament : event.value("tournaments", Json::array()))
      all.push_back({event, tournament, &*series});
  }
  return all;
}

// The start belongs to the round, the end doesn't. A round without an end has 0 there and never
// runs.
bool Tournaments::isRunning(const Round& round) const {
  return round.tournament.value("start", 0.0) <= nowSeconds() &&
         nowSeconds() < round.tournament.value("end", 0.0);
}

// The code comes as a message in the inbox. To everybody: a new account's holes arrive only after this reply.
void Tournaments::invite(messages::GetGameDataReply& reply) const {
  constexpr int SystemNotification = 100;
  constexpr std::string_view Token = "%code%";
  for (const Round& round : rounds()) {
    if (!isRunning(round) || !round.event.contains("code") || !round.series->offer.contains("invitation"))
      continue;
    Json message = round.series->offer["invitation"];
    // Changes the copy made above, so the offer keeps its placeholder for the next reply. The
    // invitation's body must contain it: otherwise find gives npos, and replace throws
    // std::out_of_range.
    auto& body = message["body"].get_ref<std::string&>();
    body.replace(body.find(Token), Token.size(), round.event["code"].get<std::string>());
    messages::Notification& notification = *reply.add_notifications();
    // The event's id, so each later reply repeats the same notification rather than a new one.
    notification.set_id(round.event.value("id", 0));
    notification.set_type(SystemNotification);
    notification.set_message_data(jsonText(message));
  }
}

// Playing.

void Tournaments::price(Player& player, int holeId, int& lives) const {
  // A hole of a course costs one life until the player has stars on it, and then as many as its
  // number: hole 4 costs 1, later 4. For other holes `lives` stays as the caller set it.
  for (const Series& series : _series) {
    for (const Json& hole : series.course["holes"]) {
      if (hole["id"] == holeId) lives = player.stars(holeId) > 0 ? hole["number"].get<int>() : 1;
    }
  }
}

// A hole that was played in the last tournament, and arrives in the next.
bool Tournaments::isPast(int holeId, double playedAtMs) const {
  // The start is in seconds, playedAtMs in milliseconds. A hole finished a minute before the
  // change and sent a minute after it is past; counted, it would slip into the new round's sum,
  // which forgetEndedRounds has just cleared.
  return std::ranges::any_of(rounds(), [&](const Round& round) {
    const Json& holes = round.series->course["holes"];
    return isRunning(round) && holeId >= holes.front()["id"] && holeId <= holes.back()["id"] &&
           playedAtMs < round.tournament.value("start", 0.0) * 1000;
  });
}

// A submission names no tournament. Of those that run, it is meant for the one whose holes add up to it; else
// for the one that is open to all, if he has played there. A guest's holes may not have arrived.
std::optional<Tournaments::Round> Tournaments::roundPlayedBy(
    const Player& player, const messages::SubmitTournamentScore& submission) const {
  std::optional<Round> open;
  for (const Round& round : rounds()) {
    if (!isRunning(round)) continue;
    const Json& holes = round.series->course["holes"];
    // A sum without GROUP BY gives one row even when no result matches, so it can be read without
    // asking whether it is there.
    const auto sum =
        _server.db.first("SELECT sum(score) FROM results WHERE player = ? AND hole BETWEEN ? AND ?",
                         {player.id, holes.front()["id"].get<int>(), holes.back()["id"].get<int>()});
    // An exact match wins at once, with or without a code. Say the open round's holes add up to
    // 120 and those of one with a code to 300: a total of 300 goes to the latter, one of 310 falls
    // back to the open round.
    if (sum->front().integer() == submission.score().score()) return round;
    const bool mayHavePlayed = submission.offline() || sum->front().integer() > 0;
    // Keeps the first such round, but the loop goes on, since a later one may still match exactly.
    if (!open && mayHavePlayed && !round.event.contains("code")) open = round;
  }
  return open;
}

void Tournaments::takeScore(Call& call, const messages::SubmitTournamentScore& submission) const {
  const TournamentScore& total = submission.score();
  const std::array sent = {submission.checksum1(), submission.checksum2(), submission.checksum3(),
                           submission.checksum4()};
  // Comes before any write, so a refused total leaves no trace.
  if (sent != scoreChecksum(total.score()))
    throw Refusal{messages::ErrorReply::CHEAT, "The total does not add up"};
  const Player& player = *call.player;
  const auto round = roundPlayedBy(player, submission);
  if (!round) throw Refusal{messages::ErrorReply::ERROR_CODE_0, "No tournament is running"};

  // prizesOf reads the standings without entering rivals. If they weren't in by now, a player
  // could win a round that nobody had looked at without any opponent.
  enterRivals(*round);
  // Only a better score replaces the old one: after 300, a 280 changes nothing. An equal one
  // doesn't either, so the earlier time stays, which decides ties in standings.
  _server.db.run(
      "INSERT INTO tournament_scores VALUES (?, ?, ?, ?, ?, ?) ON CONFLICT DO UPDATE"
      " SET score = excluded.score, stars = excluded.stars, entered = excluded.entered WHERE excluded.score "
      "> score",
      {round->id(), player.userId, player.progress().user_id().user_id_type(), total.score(), total.stars(),
       nowSeconds()});
  // Keeps the prizes and the end of the event as they are now, because announce soon drops the
  // event from the settings. IGNORE saves the first entry, and its claimed mark, when a second
  // total arrives.
  _server.db.run("INSERT OR IGNORE INTO tournament_entries VALUES (?, ?, ?, ?, 0)",
                 {round->id(), player.id, round->event.value("end", round->tournament.value("end", 0.0)),
                  jsonText(round->event.value("prizes", Json::array()))});
  // With the total handed in, the holes begin at zero again, so the next attempt's sum holds
  // nothing of this one.
  for (const Json& hole : round->series->course["holes"])
    _server.db.run("DELETE FROM results WHERE player = ? AND hole = ?", {player.id, hole["id"].get<int>()});
}

// The same rivals with the same scores for everybody. Some are there from the start, the others come by and
// by.
void Tournaments::enterRivals(const Round& round) const {
  constexpr int EarlyBirds = 3, FewestStars = 3, MostStars = 9, PointsStep = 10;
  // The round's id as the seed gives the same sequence on each call, so repeated calls find their
  // rows already there and IGNORE skips them. Adding or moving a draw below changes the rivals of
  // rounds that are already running.
  std::mt19937 random(static_cast<std::uint32_t>(round.id()));
  const auto share = [&] { return static_cast<double>(random()) / std::mt19937::max(); };
  const Json &field = round.series->offer["rivals"], &names = _offer["rivals"];
  const int count = field["count"];
  const double start = round.tournament.value("start", 0.0), end = round.tournament.value("end", 0.0);
  // Takes neighbours from a random place on, wrapping at the end: of 10 names, 4 rivals from 8 are
  // 8, 9, 0 and 1. No name comes twice as long as the count isn't above the number of names; a
  // repeated one would be ignored.
  const std::size_t first = random() % names.size();
  for (int i = 0; i < count; ++i) {
    const std::string name = names[(first + static_cast<std::size_t>(i)) % names.size()];
    // The first three rivals enter at the start and draw no time; the rest draw one between start
    // and end.
    const double skill = share(), entered = i < EarlyBirds ? start : std::lerp(start, end, share());
    const double score = std::lerp(field["lowest"].get<double>(), field["highest"].get<double>(), skill);
    addStranger(_server, name);
    // Skill sets both score and stars. Between 200 and 450, a skill of 0.5 gives 325, cut to 320,
    // and 6 stars.
    _server.db.run("INSERT OR IGNORE INTO tournament_scores VALUES (?, ?, ?, ?, ?, ?)",
                   {round.id(), socialIdOf(name), messages::UserID::RAVEID,
                    static_cast<int>(score / PointsStep) * PointsStep,
                    std::round(std::lerp(FewestStars, MostStars, skill)), entered});
  }
}

// All rivals have their rows from the beginning; those whose time is still to come are hidden
// here. On equal scores the earlier one stands higher, and no two share a rank.
std::vector<TournamentScore> Tournaments::standings(int tournamentId) const {
  std::vector<TournamentScore> scores;
  for (const Row& row : _server.db.run("SELECT user, user_type, score, stars FROM tournament_scores"
                                       " WHERE tournament = ? AND entered <= ? ORDER BY score DESC, entered",
                                       {tournamentId, nowSeconds()})) {
    TournamentScore& score = scores.emplace_back();
    score.set_user_id(row[0].text());
    score.set_user_id_type(static_cast<messages::UserID::UserIDType>(row[1].integer()));
    // The size already includes this score, so the first one gets rank 1.
    score.set_rank(static_cast<int>(scores.size()));
    score.set_score(row[2].integer());
    score.set_stars(row[3].integer());
  }
  return scores;
}

void Tournaments::giveScores(Call& call, int tournamentId, messages::GetTournamentScoresReply& reply) const {
  constexpr int Best = 5;
  // Whoever looks first brings in the rivals. A round no longer in the settings is answered from
  // the stored scores alone.
  for (const Round& round : rounds()) {
    if (round.id() == tournamentId) enterRivals(round);
  }
  const auto scores = standings(tournamentId);
  reply.set_tournament_id(tournamentId);
  reply.set_num_scores(static_cast<int>(scores.size()));
  for (const TournamentScore& score : scores) {
    if (score.rank() <= Best) *reply.add_scores() = score;
    // The loop goes past the best five to find the player's own place. Without a player, or
    // without his score, the player's fields stay unset.
    if (!call.player || score.user_id() != call.player->userId) continue;
    reply.set_player_rank(score.rank());
    reply.set_player_score(score.score());
    reply.set_player_stars(score.stars());
  }
}

// Prizes.

// Empty until the event is over, and for a place that wins nothing.
Json Tournaments::prizesOf(const Player& player, int tournamentId) const {
  // Doesn't ask whether the prize was claimed, so that grantPrizes can answer a repeated claim.
  const auto entry = _server.db.first(
      "SELECT prizes FROM tournament_entries WHERE tournament = ? AND player = ? AND awarded <= ?",
      {tournamentId, player.id, nowSeconds()});
  if (!entry) return Json::array();
  // Can be read unchecked, since takeScore wrote it with jsonText.
  const Json places = *parseJson(entry->front().text());
  const auto place = static_cast<std::size_t>(placeAmong(standings(tournamentId), player));
  // The list begins with the first place: of three places, place 2 takes places[1], and place 4
  // wins nothing. Place 0 is a player without a score.
  return place >= 1 && place <= places.size() ? places[place - 1] : Json::array();
}

void Tournaments::listPrizes(Call& call, messages::GetGameDataReply& reply) const {
  for (const Row& row : _server.db.run(
           "SELECT tournament FROM tournament_entries WHERE player = ? AND NOT claimed", {call.player->id})) {
    if (prizesOf(*call.player, row[0].integer()).empty()) continue;
    messages::ClaimPrize& prize = *reply.add_unclaimed_prizes();
    prize.set_reason(messages::ClaimPrize::TOURNAMENT);
    prize.set_id(row[0].integer());
  }
}

// A claim that comes again, after a lost reply, is answered alike and brings nothing.
void Tournaments::grantPrizes(Call& call, int tournamentId, messages::ClaimPrizeReply& reply) const {
  const Json won = prizesOf(*call.player, tournamentId);
  if (won.empty()) return;
  // Matches only while the entry is unclaimed, so the count of changed rows tells the first claim
  // from a repeated one. It must be read before another statement runs.
  _server.db.run(
      "UPDATE tournament_entries SET claimed = 1 WHERE tournament = ? AND player = ? AND NOT claimed",
      {tournamentId, call.player->id});
  const bool isFirstClaim = _server.db.changedRows() > 0;
  for (const Json& entry : won) {
    messages::Prize& prize = *reply.add_prize();
    prize.set_item_id(entry.value("item", 0));
    // An entry without an item means lives: {"quantity": 3} is three lives, {"item": 12} a single
    // item 12.
    prize.set_type(prize.item_id() == 0 ? messages::Prize::LIVES : messages::Prize::ITEM);
    prize.set_quantity(entry.value("quantity", 1));
    if (isFirstClaim) call.player->grant(prize);
  }
}

}  // namespace

void scheduleTournaments(Server& server) {
  const Tournaments tournaments(server);
  tournaments.listPacks();
  // The hook keeps its own copy, as the local object ends with this function. announce goes first,
  // because forgetEndedRounds looks for the running round in what it wrote. The table
  // running_rounds from addTournaments must exist by then.
  server.beforeMessage.push_back([tournaments] {
    tournaments.announce();
    tournaments.forgetEndedRounds();
  });
}

void addTournaments(Server& server) {
  using namespace messages;
  // Scores go by social id, because rivals are no players of the game; the entries below go by the
  // player's number. placeAmong joins the two through userId.
  server.db.run(
      "CREATE TABLE IF NOT EXISTS tournament_scores (tournament INTEGER, user TEXT, user_type INTEGER,"
      " score INTEGER, stars INTEGER, entered REAL, PRIMARY KEY (tournament, user))");
  server.db.run(
      "CREATE TABLE IF NOT EXISTS tournament_entries (tournament INTEGER, player INTEGER, awarded REAL,"
      " prizes TEXT, claimed INTEGER, PRIMARY KEY (tournament, player))");
  server.db.run("CREATE TABLE IF NOT EXISTS running_rounds (course INTEGER PRIMARY KEY, round INTEGER)");
  // One object for all the handlers, which keep it alive together.
  const auto all = std::make_shared<const Tournaments>(server);
  server.onHolePrice.push_back(std::bind_front(&Tournaments::price, all));
  server.isResultPast.push_back(std::bind_front(&Tournaments::isPast, all));
  server.on<SubmitTournamentScore, SubmitTournamentScoreReply>(
      [all](Call& call, auto& submission, auto&) { all->takeScore(call, submission); });
  server.on<GetTournamentScores, GetTournamentScoresReply>(
      [all](Call& call, auto& request, auto& reply) {
        // Open to anybody, so the call may have no player; giveScores checks for that.
        all->giveScores(call, request.tournament_id(), reply);
      },
      Server::Access::Anybody);
  server.on<GetGameData, GetGameDataReply>([all](Call& call, auto&, auto& reply) {
    all->listPrizes(call, reply);
    all->invite(reply);
  });
  server.on<ClaimPrize, ClaimPrizeReply>([all](Call& call, auto& claim, auto& reply) {
    if (claim.reason() == ClaimPrize::TOURNAMENT) all->grantPrizes(call, claim.id(), reply);
  });
}

}  // namespace standin
