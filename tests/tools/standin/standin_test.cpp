#include <gtest/gtest.h>
#include <httplib.h>

#include "messages/AchievementObjective.h"
#include "messages/ScoreChecksum.h"
#include "platform/data/ByteArray.h"
#include "standin/HttpFront.h"
#include "standin/Server.h"
#include "standin/features/holes.h"
#include "standin/features/tournaments.h"

namespace {

constexpr double HourMs = 3600000;

// The stand-in at midnight of a day, and Ann, who is signed in.
class StandInTest : public testing::Test {
 protected:
  // Signs in with a session that is still empty, then keeps the id and key from the reply, which
  // later requests carry. The token check is replaced before the first request, because the token
  // is made up.
  StandInTest() {
    messages::SignIn who;
    standin::fill(who, {{"fbuid", "ann"}, {"auth_key", "x"}, {"method", "RAVE_LOGIN"}, {"version", 1}});
    server.acceptsToken = [](auto&) { return true; };
    const auto reply = ask<messages::SignInReply>(who);
    session = {static_cast<std::uint32_t>(reply.session_id()),
               static_cast<std::uint32_t>(reply.session_key())};
  }

  template <class Reply>
  Reply ask(const wire::Message& message) {
    // The cast to a reference throws when the reply is of another type, so asking for a type is
    // itself a check. The reply is returned as a copy, because the decoded one ends with this
    // statement.
    const auto body = wire::encode(wire::Request{session, 1, wire::copyOf(message)});
    const auto response = server.handle({true, standin::Server::GamePath, {}, toText(*body)});
    return dynamic_cast<const Reply&>(*wire::decodeReply(toBytes(response.body))->message);
  }

  int start(int hole) {  // gives the lives that are left
    messages::GameStart message;
    message.set_hole_id(hole);
    ask<messages::GameStartReply>(message);
    return lives();
  }
  // A result that the server can accept: the checksums are made from the same score that is sent,
  // and there are stars only for a cleared hole whose challenge was met.
  static messages::GameEnd result(int hole, bool isCleared, bool meetsChallenge = true) {
    constexpr int Score = 900;
    const auto sums = scoreChecksum(Score);
    messages::GameEnd result;
    standin::fill(result, {{"hole_id", hole},
                           {"score", Score},
                           {"drive", 1},
                           {"stars", isCleared && meetsChallenge ? 2 : 0},
                           {"met_objective", isCleared},
                           {"met_challenge", meetsChallenge},
                           {"record_score", true},
                           {"checksum1", sums[0]},
                           {"checksum2", sums[1]},
                           {"checksum3", sums[2]},
                           {"checksum4", sums[3]}});
    return result;
  }
  int end(int hole, bool isCleared, bool meetsChallenge = true) {
    return ask<messages::GameEndReply>(result(hole, isCleared, meetsChallenge)).playerinfo().lives();
  }
  messages::PlayerInfo player() {
    return ask<messages::GetPlayerInfoReply>(messages::GetPlayerInfo()).player_info();
  }
  int lives() { return player().lives(); }

  // A whole number of days, 20454 times 24 hours, so adding hours gives the time of day. It stands
  // before the server, whose clock reads it.
  double nowMs = 1767225600000;
  standin::Server server{{.origin = "https://standin.test", .wallClockMs = [this] { return nowMs; }}};
  wire::Session session;
};

TEST_F(StandInTest, ClearedHolesGiveTheirLivesBackUpToTheMost) {
  EXPECT_EQ(start(2), 4);
  EXPECT_EQ(end(2, true, false), 5) << "also without the challenge";
  EXPECT_EQ(start(2), 4);
  EXPECT_EQ(end(2, false), 4);

  // The player has 3 lives, and ten hours fill them up to 5. Clearing the hole would return one
  // more, but stops at the most.
  EXPECT_EQ(start(2), 3);
  nowMs += 10 * HourMs;
  EXPECT_EQ(lives(), 5);
  EXPECT_EQ(end(2, true), 5);
}

TEST_F(StandInTest, ALifeComesBackInItsTimeAlsoWhenItsGameArrivesAfterALaterOne) {
  messages::SyncOfflinePlay upload;
  auto& earlier = *upload.add_offline_games();
  // Stamped before the clock moves on, so this game is the earlier one although it is uploaded
  // last.
  earlier.set_timestamp(nowMs);
  earlier.mutable_start()->set_hole_id(1);
  *earlier.mutable_end() = result(1, false);
  nowMs += HourMs / 3;
  // Costs a life although no start was sent.
  EXPECT_EQ(end(2, false), 4);
  EXPECT_EQ(ask<messages::SyncOfflinePlayReply>(upload).player_info().lives(), 3);
  // Now 35 minutes after the earlier game and 15 after the later. At 20 minutes no life had come
  // back yet, so the wait has to count from the earlier game and not from its upload.
  nowMs += HourMs / 4;
  EXPECT_EQ(lives(), 4);
}

TEST_F(StandInTest, ABundleIsOfferedToWhoHasWonHisWayToItsItems) {
  const auto tierAfter = [&](int hole, bool isWon) {
    nowMs += HourMs;  // for a new life
    end(hole, isWon);
    return ask<messages::GetGameDataReply>(messages::GetGameData()).segment_data().bundle();
  };
  constexpr int LastHole = 8;
  // Eight losses, as many as there are holes, so counting games instead of wins would show here.
  // The daily hole below is likewise an eighth win that mustn't count.
  for (int i = 0; i < LastHole; ++i) EXPECT_EQ(tierAfter(5, false), -1);
  for (int hole = 1; hole < LastHole; ++hole) EXPECT_EQ(tierAfter(hole, true), -1);
  EXPECT_EQ(tierAfter(standin::FirstDailyHole, true), -1);
  EXPECT_EQ(tierAfter(LastHole, true), 0);
}

TEST_F(StandInTest, OnlyTheFirstWinOfADayCountsAsADailyHole) {
  const int today = standin::FirstDailyHole + static_cast<int>(nowMs / (24 * HourMs));
  for (const bool isWon : {false, true, true}) end(today, isWon);
  const auto list = ask<messages::GetAchievementsReply>(messages::GetAchievements());
  // Searches by the objective of each achievement. The list is a local copy, so the iterator stays
  // valid, and the assertion guards the access after it.
  const auto daily = std::ranges::find(list.achievements(), static_cast<int>(AchievementObjective::DAILY),
                                       &messages::Achievement::objective);
  ASSERT_NE(daily, list.achievements().end());
  EXPECT_EQ(daily->progress(), 1);
}

TEST_F(StandInTest, ADailyHoleCountsForItsOwnDayHoweverLateItIsWon) {
  const int yesterday = standin::FirstDailyHole + static_cast<int>(nowMs / (24 * HourMs));
  const int today = yesterday + 1, tomorrow = today + 1;
  // Ten in the morning of the next day, so the hole that was today's when the names were set is
  // now yesterday's.
  nowMs += 34 * HourMs;
  struct Case {
    int hole, livesWon, daysInARow;
  };
  // The order matters: today's win makes a row of one, and yesterday's, arriving later, extends it
  // backwards to two. Winning yesterday's again or tomorrow's ahead of time changes nothing. The
  // prizes go beyond the usual most of 5 lives, to 6 and 7.
  for (const Case& test : {Case{today, 1, 1}, {yesterday, 1, 2}, {yesterday, 0, 2}, {tomorrow, 0, 2}}) {
    SCOPED_TRACE(testing::Message() << test.hole - today << " days from today");
    const int livesBefore = lives();
    EXPECT_EQ(end(test.hole, true), livesBefore + test.livesWon) << "the first day's prize";
    EXPECT_EQ(player().daily_reward_tally(), test.daysInARow);
    EXPECT_FALSE(player().daily_reward_available());
  }
  // Tomorrow's hole has reached its day, but the early win didn't use up the reward.
  nowMs += 24 * HourMs;
  EXPECT_EQ(player().daily_reward_tally(), 2);
  EXPECT_TRUE(player().daily_reward_available());
}

TEST_F(StandInTest, ATournamentBeginsWithoutTheHolesOfTheLast) {
  constexpr int FirstHole = 1000001;
  const auto holesPlayed = [this] {
    return ask<messages::GetGameDataReply>(messages::GetGameData()).player_progress().holes_played_size();
  };
  standin::scheduleTournaments(server);
  end(FirstHole, true);
  end(3, true);
  // The tournament is still on after 7 hours and over after 9. The ordinary hole 3 stays in the
  // progress, the tournament's hole goes.
  nowMs += 7 * HourMs;
  EXPECT_EQ(holesPlayed(), 2);
  nowMs += 2 * HourMs;
  EXPECT_EQ(holesPlayed(), 1);
}

TEST_F(StandInTest, ATotalCountsOnlyInATournamentThatThePlayerHasPlayed) {
  // The sum of three holes at 900 points, as result() sends them; the 6 stars are likewise 2 for
  // each.
  constexpr int FirstHole = 1000001, Total = 2700;
  const auto sums = scoreChecksum(Total);
  messages::SubmitTournamentScore total;
  standin::fill(
      total,
      {{"score",
        {{"user_id", "ann"}, {"user_id_type", "RAVEID"}, {"rank", -1}, {"score", Total}, {"stars", 6}}},
       {"checksum1", sums[0]},
       {"checksum2", sums[1]},
       {"checksum3", sums[2]},
       {"checksum4", sums[3]}});
  const auto playHoles = [this] {
    for (int hole = FirstHole; hole < FirstHole + 3; ++hole) end(hole, true);
  };
  standin::scheduleTournaments(server);
  playHoles();
  ask<messages::SubmitTournamentScoreReply>(total);
  ask<messages::ErrorReply>(total);  // once more

  // These holes belong to the tournament that ends before the total arrives, so they don't count
  // for the next.
  playHoles();
  nowMs += 9 * HourMs;
  ask<messages::ErrorReply>(total);  // after its end
  total.set_offline(true);
  ask<messages::SubmitTournamentScoreReply>(total);  // whose holes may come later
}

TEST(HttpFront, AnswersTheGameAndNoWebPage) {
  standin::HttpFront front;
  // The front knows its origin before it serves, and the server needs it to be built.
  front.serve(std::make_shared<standin::Server>(
      standin::Server::Options{.origin = front.origin(), .wallClockMs = [] { return 1e12; }}));
  const auto statusWith = [&](const httplib::Headers& headers) {
    return httplib::Client(front.origin()).Get("/assets/netcheck", headers)->status;
  };
  EXPECT_EQ(statusWith({}), 200);
  EXPECT_EQ(statusWith({{"Origin", "https://evil.test"}}), 403);
  // The port is the right one, so the foreign host name alone has to be enough for a refusal.
  EXPECT_EQ(statusWith({{"Host", "evil.test:" + std::to_string(front.port())}}), 403);
}

}  // namespace
