#include "drive/Sight.h"
#include "drive/StandIn.h"
#include "drive/TextFaults.h"
#include "game/OnlineTest.h"
#include "game/core/player/PassingResults.h"
#include "game/core/server/OfflineGames.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/CoursePack.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/loading/RefreshingData.h"
#include "game/screens/map/MapHole.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/tournament/HoleTournamentScreen.h"
#include "game/screens/tournament/LeaderboardList.h"
#include "game/screens/tournament/TopScorePlayer.h"
#include "game/screens/tournament/TournamentLeaderboard.h"
#include "game/screens/tournament/TournamentMap.h"
#include "game/screens/tournament/TournamentRewardScreen.h"
#include "game/screens/tournament/TournamentRewards.h"
#include "game/services/friends/FriendsList.h"
#include "platform/data/ValueCodec.h"
#include "platform/display/Bitmap.h"
#include "renderer/GpuResident.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTexture.h"

// The real game with the first tournament course, which has a map here, but no pictures.
class Tournaments : public OnlineTest {
 protected:
  // The course and its first hole have the same number but are different things. The tests play
  // three holes, from FirstHole to FirstHole + 2.
  static constexpr int Course = 1000001, FirstHole = 1000001;

  // The course borrows its background and map from another one and drops its foreground. The map
  // sign is built last, when the course is already known.
  Tournaments() {
    start();
    LoadingScreen::clear();
    Json course = standin::Server::offer("courses/iceberg_bay");
    course["background"]["texture"] = "textures/sandy_dunes/background.png";
    course.erase("foreground");
    course["map"] = {
        {"texture", "textures/sandy_dunes/map.png"}, {"texture_width", 1920}, {"texture_height", 1688}};
    CoursePack::buildCourseFromJSON(valueFromJson(course).map());
    MapSign::build();
  }

  // The server gets the same events as the game, so that settings fetched later do not contradict
  // what was announced here.
  static void announce(const std::string& events) {
    standIn().server.settings["events"] = *parseJson(events);
    TournamentEvent::init(valueFromJson(*parseJson(events)));
  }
  // Two tournaments with a rest between them.
  static void announceUsual() {
    announce(R"([{"id": 1, "course_id": 1000001, "tournaments": [{"id": 1, "start": 1000, "end": 2000},
                                                                  {"id": 2, "start": 3000, "end": 4000}]}])");
  }
  // Only sets the time and runs no frame. An open screen notices the change when seconds() lets
  // the game go on.
  static void at(double seconds) {
    static_cast<SteppedClock&>(*Platform::the().clock).setWallClock(seconds * 1000);
  }
  static void winAllHoles() {
    for (int hole = FirstHole; hole < FirstHole + 3; ++hole) PlayerItems::updateHole(hole, 9000, 2);
  }
  // Its result waits to be reported.
  static void winUnheard(int hole, int score) {
    // The result is dated with the present clock, so where at() stands beforehand decides whether
    // it counts as older or newer than a hand-in.
    OfflineGames::Game game;
    game.set_timestamp(Platform::the().clock->wallClockMs());
    game.mutable_end()->set_hole_id(hole);
    game.mutable_end()->set_score(score);
    game.mutable_end()->set_stars(2);
    game.mutable_end()->set_record_score(true);
    OfflineGames::store(game);
    PlayerItems::updateHole(hole, score, 2);
  }
  static bool shows(const std::string& text) { return !Sight().withText(text).empty(); }
  static bool has(const std::string& name) { return !Sight().named(name).empty(); }
  // Some tests pass a short time to act while the effect of the tap is still under way.
  void tap(const std::string& name, double thenSeconds = 1.5) {
    const Sight sight;
    session->tap(sight.aimAt(sight.named(name)));
    seconds(thenSeconds);
  }
  void openScorecard() {
    HoleTournamentScreen::showAfterHole(TournamentEvent::getEventForCourse(Course)->course());
    seconds(1.3);
  }
};

TEST_F(Tournaments, AnEventTakesItsTimesFromItsTournamentsAndOpensToItsCode) {
  announce(R"([{"id": 5, "course_id": 1000001, "min_holeid": 20, "code": "GREEN", "tournaments": [
      {"id": 52, "start": 2000, "end": 5000}, {"id": 51, "start": 1000, "end": 9000}, {"id": 53, "start": "soon"}]}])");
  at(3000);
  const auto event = TournamentEvent::getCurrentEvent();
  // Tournament 51 starts first although it stands second in the list, and its name comes from that
  // place in the list.
  EXPECT_EQ(event->getFirstTournament()->name, "TOURNAMENT 2");
  EXPECT_EQ(event->startTime, 1000e3);
  // This is the end of 52, which has the latest readable start. Tournament 51 would go on until
  // 9000.
  EXPECT_EQ(event->endTime, 5000e3);
  EXPECT_EQ(TournamentEvent::getCurrentTournamentID(), 51);
  // Tournaments 51 and 52 both run at 3000, and 51 is the current one, with 9000 - 3000 = 6000 s
  // to go.
  EXPECT_EQ(TournamentEvent::getTournamentSecondsRemaining(), 6000);
  EXPECT_FALSE(event->getTournament(53)->isOver());

  PlayerItems::updateHole(18, 1, 1);
  EXPECT_FALSE(event->shouldEnterCode()) << "at hole 19";
  // Finishing hole 19 brings the player to hole 20, the event's minimum, and only then is the code
  // asked for. It is compared without regard to upper and lower case.
  PlayerItems::updateHole(19, 1, 1);
  EXPECT_TRUE(event->shouldEnterCode());
  EXPECT_FALSE(event->canPlay());
  LocalStorage::Data()["entryCode"] = "green";
  EXPECT_TRUE(event->canPlay());
  // The end itself no longer belongs to the event. From then on 0 and -1 stand for no tournament,
  // even though 51 has a later end of its own.
  at(5000);
  EXPECT_EQ(TournamentEvent::getCurrentTournamentID(), 0);
  EXPECT_EQ(TournamentEvent::getTournamentSecondsRemaining(), -1);
}

TEST_F(Tournaments, NoOtherEventHidesTheOneThatThePlayerCanPlay) {
  // The 7 is no event and is passed over. Events 1 and 2 are past at 500, while 3 and 4 run, but 3
  // is closed until its code is entered.
  announce(R"([7, {"id": 1, "course_id": 1000001, "start": 1, "end": 100}, {"id": 2, "start": 1, "end": 200},
               {"id": 3, "course_id": 2, "code": "X", "start": 300, "end": 900},
               {"id": 4, "course_id": 1000001, "end": 900,
                "tournaments": [{"start": 300, "end": 600}, {"start": 700, "end": 800}]}])");
  at(500);
  // Of the two past events this one ended later, at 200 against 100.
  EXPECT_EQ(TournamentEvent::getLastEvent()->id, 2);
  EXPECT_EQ(TournamentEvent::getEventForCourse(Course)->id, 4);
  EXPECT_EQ(TournamentEvent::getCurrentEvent()->id, 4);
  EXPECT_EQ(TournamentEvent::getEventAskingForCode()->id, 3);
  LocalStorage::Data()["entryCode"] = "x";
  EXPECT_EQ(TournamentEvent::getCurrentEvent()->id, 3);

  // Event 3 is the current one here, but the hole belongs to the course of event 4, and that
  // decides the price. It rises from 1 life to 3 once the hole has been won with two stars.
  EXPECT_EQ(HoleStart::livesToPlay(FirstHole + 2), 1) << "by the event of its course";
  TournamentEvent::dropPastResults();
  winAllHoles();
  EXPECT_EQ(HoleStart::livesToPlay(FirstHole + 2), 3);
  EXPECT_EQ(TournamentEvent::getCurrentEvent()->id, 4) << "where he has holes to hand in";
  // At 600 the first tournament of event 4 is over and its second has not begun. At 750 the second
  // is running, but the holes were won in the first. In neither case is there anything to hand in
  // that would put event 4 before event 3.
  for (const int later : {600, 750}) {
    at(later);
    EXPECT_EQ(TournamentEvent::getCurrentEvent()->id, 3) << later;
  }
}

TEST_F(Tournaments, OneThatEndsUnderTheOpenScorecardTakesNoScore) {
  announceUsual();
  at(1500);
  goOnline();
  winAllHoles();
  openScorecard();
  EXPECT_TRUE(has("SUBMIT"));
  // The tournament ends at exactly 2000, while the scorecard is open, and the card has to change
  // without being opened again.
  at(2000);
  seconds(1.5);
  EXPECT_TRUE(shows("ENDED"));
  EXPECT_TRUE(has("LEADERS"));
  EXPECT_FALSE(has("SUBMIT"));

  at(3500);
  TournamentEvent::dropPastResults();
  EXPECT_EQ(PlayerItems::getHoleStars(FirstHole), 0) << "the next one has begun";
  winAllHoles();
  openScorecard();
  tap("continue", 0);
  // The tap passed no time, so the press is made inside the tournament and its effect comes after
  // the end. The score is then not sent, the leaderboard opens instead, and the holes keep their
  // stars.
  at(4000);  // between the press and what it does
  seconds(2);
  EXPECT_TRUE(DialogBase::isActive<TournamentLeaderboard>());
  EXPECT_FALSE(has("continue")) << "nothing is left to play";
  EXPECT_EQ(received("SubmitTournamentScore"), 0);
  EXPECT_EQ(PlayerItems::getHoleStars(FirstHole), 2);
}

// One of the three has not been reported yet, and the first is played again before the server answers.
TEST_F(Tournaments, HolesHandedInComeBackOnlyWhenTheServerHasNotTakenThem) {
  constexpr int SecondHole = FirstHole + 1;
  struct Case {
    bool isTaken, hasNextBegun;
    int firstScore, secondScore;
  };
  // The replay of 5000 on the first hole stays when the server takes the earlier scores. When it
  // refuses them, the better 9000 returns, and the second hole gets back its unreported 9500. When
  // the next tournament has begun by the time of the refusal, nothing returns, since those scores
  // belong to the one before.
  for (const Case& test : {Case{true, false, 5000, 0}, {false, false, 9000, 9500}, {false, true, 0, 0}}) {
    SCOPED_TRACE(testing::Message() << test.isTaken << test.hasNextBegun);
    // Results that still wait from the round before would otherwise be restored into this one.
    LocalStorage::Data().erase("Games");
    announceUsual();
    at(1500);
    TournamentEvent::dropPastResults();
    winAllHoles();
    winUnheard(SecondHole, 9500);
    // A copy of the results before the hand-in, which later plays the part of an answer the server
    // gave too early.
    const auto known = PlayerItems::HolesPlayed;
    // A second later, so that the waiting result of the second hole is dated before the hand-in
    // and the replay of the first hole is not.
    at(1501);
    for (int hole = FirstHole; hole < FirstHole + 3; ++hole) PassingResults::handIn(hole);
    winUnheard(FirstHole, 5000);
    PlayerItems::setHolesPlayed({known.at(FirstHole), known.at(SecondHole)});
    // The old answer has just overwritten the results. Restoring brings back the replay, but not
    // the second hole, whose waiting result was handed in already.
    OfflineGames::restoreWaitingResults();
    EXPECT_EQ(PlayerItems::getHoleScore(FirstHole), 5000);
    EXPECT_EQ(PlayerItems::getHoleScore(SecondHole), 0) << "an older answer";

    if (test.hasNextBegun) at(3500);
    // Clears what belongs to an earlier tournament before the server's answer arrives, so the
    // answer itself must not bring it back.
    TournamentEvent::dropPastResults();
    for (int hole = FirstHole; hole < FirstHole + 3; ++hole) PassingResults::endHandIn(hole, test.isTaken);
    EXPECT_EQ(PlayerItems::getHoleScore(FirstHole), test.firstScore);
    EXPECT_EQ(PlayerItems::getHoleScore(SecondHole), test.secondScore);
  }
}

TEST_F(Tournaments, AnOpenScorecardOffersAgainWhatTheServerHasNotTaken) {
  announceUsual();
  at(1500);
  winAllHoles();
  // Handed-in holes count as open again, which is why the card offers to play until the refusal
  // returns them.
  for (int hole = FirstHole; hole < FirstHole + 3; ++hole) PassingResults::handIn(hole);
  openScorecard();
  EXPECT_TRUE(has("play"));
  for (int hole = FirstHole; hole < FirstHole + 3; ++hole) PassingResults::endHandIn(hole, false);
  // The card stays open throughout and has to renew itself.
  seconds(3);
  EXPECT_FALSE(has("play"));
  EXPECT_TRUE(has("SUBMIT"));
  EXPECT_FALSE(MapSign::mapShowing());
}

TEST_F(Tournaments, TheBackKeyDuringTheHeartsFlightStartsNoHole) {
  announceUsual();
  at(1500);
  goOnline();
  openScorecard();
  // Half a second into the flight of the heart, before the hole would start.
  tap("play", 0.5);
  session->pressKey("back");
  // Long enough for the hole to start if the back key had not called it off.
  seconds(3);
  EXPECT_FALSE(Session::board());
  EXPECT_TRUE(MapSign::mapShowing());
}

// For half a second the scene stands beside the stage.
TEST_F(Tournaments, TheHeartFliesAlsoWhileALostGpuContextComesBack) {
  announceUsual();
  at(1500);
  goOnline();
  openScorecard();
  tap("play", 0);
  // The context is lost at the very start of the flight, and the hole must start all the same.
  KestrinTarvo::GameStage->disposeContext();
  seconds(3);
  EXPECT_TRUE(Session::board());
}

TEST_F(Tournaments, TheLeaderboardShowsOnlyWhatAnswersForItsTournament) {
  announceUsual();
  at(3500);
  goOnline();
  TournamentLeaderboard::showLeaderboard(TournamentEvent::getCurrentEvent());
  seconds(3);
  EXPECT_TRUE(has("rows"));

  // From here each answer takes a second, so a wait of 0.3 s leaves a request open, while the
  // usual 1.5 s sees it answered.
  standIn().delayMs = 1000;
  standIn().failNext("GetTournamentScores", {Fault::Garbage});
  tap("earlier");
  EXPECT_TRUE(shows("UNABLE TO CONNECT"));
  tap("later", 0.3);
  // One request was for the tournament shown first and one for the earlier one, which failed.
  // Going back to the later one asks nothing.
  EXPECT_EQ(received("GetTournamentScores"), 2) << "scores are remembered, failures are not";
  standIn().failNext("GetTournamentScores", {Fault::Drop});
  tap("earlier", 0.3);
  // The failure of the earlier request arrives while the later tournament is on screen, and must
  // not replace its rows with an error.
  tap("later", 3);
  EXPECT_EQ(received("GetTournamentScores"), 3);
  EXPECT_TRUE(has("rows"));
  EXPECT_FALSE(shows("UNABLE TO CONNECT"));

  // Closes the leaderboard with a request still open, which must not leave the loading sign
  // behind.
  tap("earlier", 0.3);
  session->pressKey("back");
  seconds(2);
  EXPECT_FALSE(RefreshingData::isShown());
  EXPECT_TRUE(MapSign::mapShowing());
}

TEST_F(Tournaments, OddEventsCutNothingOffAndLeaveTheMapInReach) {
  // A name with markup, a line break and 500 wide letters without a place to wrap. The doubled
  // backslash reaches the JSON as an escape, not as a raw line break.
  const std::string endless = "<b>\\n" + std::string(500, 'W');
  announce(R"([{"course_id": 1000001, "name": ")" + endless +
           R"(", "prizes": [3, [null, {"item": 77}], [], [], [], [], []],
                "tournaments": [{"id": 8, "name": ")" +
           endless + R"(", "start": 1, "end": 1e30}]}])");
  at(1500);
  openScorecard();
  tap("prizes");
  EXPECT_THAT(findTextFaults(Sight()), testing::IsEmpty());
  tap("ok");
  tap("continue");
  EXPECT_THAT(findTextFaults(Sight()), testing::IsEmpty());
  messages::Prize prize;
  // No quantity is set, so the reward screen has to cope with a prize that names only its type.
  prize.set_type(messages::Prize::LIVES);
  DialogBase::closeAll();
  make<TournamentRewardScreen>(8, std::vector{prize})->show();
  seconds(1);
  EXPECT_THAT(findTextFaults(Sight()), testing::IsEmpty());
  DialogBase::closeAll();
  session->startHole(FirstHole);
  seconds(4);
  session->pressKey("back");
  seconds(1);
  EXPECT_THAT(findTextFaults(Sight()), testing::IsEmpty());
  EXPECT_THAT(session->takeDrawingFaults(), testing::IsEmpty());
  tap("BackToMap");

  // This event has times of its own but no tournament. Although it is running, its card says that
  // it has ended, and the way on leads to the map.
  announce(R"([{"course_id": 1000001, "start": 1, "end": 9000}])");
  openScorecard();
  EXPECT_TRUE(shows("ENDED"));
  EXPECT_FALSE(has("play"));
  tap("continue");
  EXPECT_FALSE(DialogBase::isActive());
  EXPECT_TRUE(MapSign::mapShowing());
}

TEST_F(Tournaments, NoPortraitHoldsUpOrBloatsTheLeaderboard) {
  announceUsual();
  at(1500);
  goOnline();
  standin::Server& server = standIn().server;
  // The picture is 4000 pixels wide, which the last check compares with the texture of the
  // finished rows.
  server.route("/huge", [](const standin::Request&) {
    return standin::Response{.body = toText(encodePng(Bitmap(4000, 600, false)))};
  });
  standIn().failNext("broken", {Fault::Garbage});
  // This request gets no answer at all, so the leaderboard cannot wait for every portrait.
  standIn().failNext("stalled", {Fault::Stall});
  std::vector<RaveUser> leaders;
  for (const std::string name : {"huge", "broken", "missing", "stalled"}) {
    RaveUser& leader = leaders.emplace_back();
    // The id equals the name used for the score below, so that the row on the leaderboard finds
    // this friend and his picture.
    leader.raveId = leader.displayName = name;
    leader.pictureURL = standin::ScriptedFront::Origin + ("/" + name);
    server.db.run("INSERT INTO tournament_scores VALUES (1, ?, ?, 99999, 9, 0)",
                  {name, messages::UserID::RAVEID});
  }
  FriendsList::initFriends(leaders);

  TournamentLeaderboard::showLeaderboard(TournamentEvent::getCurrentEvent());
  seconds(2.5);
  EXPECT_FALSE(RefreshingData::isShown());
  // One request each. No route serves the missing portrait, and it is left out of the sum.
  EXPECT_EQ(received("huge") + received("broken") + received("stalled"), 3);
  const auto rows =
      DialogBase::currentDialog()->getChildByName<VortElementContainer>("list")->getChildByName<VortImage>(
          "rows");
  ASSERT_TRUE(rows);
  EXPECT_LT(rows->texture()->Width(), 700);
}

TEST_F(Tournaments, TheirScreensLeaveNothingBehindWheneverTheyClose) {
  announceUsual();
  at(1500);
  goOnline();
  winAllHoles();
  const auto visit = [&](double stay) {
    const auto event = TournamentEvent::getCurrentEvent();
    HoleTournamentScreen::showSummary(*event);
    seconds(stay);
    TournamentRewards::show(*event);
    seconds(stay);
    TournamentLeaderboard::showLeaderboard(event);
    seconds(stay);
    DialogBase::closeAll();
    // Closing takes time too, so the counts are taken only after it has settled.
    seconds(3);
    return std::tuple(GpuResident::allResidents().size(), TimeMan::pendingCallCount(),
                      TimeMan::frameListenerCount());
  };
  // The first visit may fill caches that stay. Its counts are therefore the measure, and further
  // visits must not add to them.
  const auto after = visit(1.5);
  // From closing a screen that has barely opened to closing one that is complete.
  for (const double stay : {0.02, 0.9, 1.5}) EXPECT_EQ(visit(stay), after) << stay;
}

TEST_F(Tournaments, NamesShowAsFirstNameAndInitials) {
  const auto player = make<TopScorePlayer>("id", 0, 0);
  // The double space makes no empty initial, and Ö takes more than one byte, so initials have to
  // be cut by character. A name of nothing but spaces shows as question marks.
  for (const auto& [name, shown] : {std::pair{"Ann  van Özil", "ANN V. Ö."}, {"Bo", "BO"}, {" ", "???"}}) {
    player->name = name;
    EXPECT_EQ(player->shownName(), shown);
  }
}

TEST_F(Tournaments, TheirMapOpensPinsInOrderAndRestsBetweenTournaments) {
  announceUsual();
  at(2500);
  PlayerItems::updateHole(FirstHole, 9000, 1);
  const auto map = make<TournamentMap>(TournamentEvent::getCurrentEvent()->course());
  KestrinTarvo::GameStage->getLayerBase()->addChild(map);
  map->setVisible(true);
  // The next tournament starts at 3000, and 500 s are 8 minutes and 20 seconds.
  EXPECT_TRUE(shows("STARTS IN: 08:20"));
  // Even the hole that has been won is closed while no tournament runs.
  EXPECT_EQ(map->getHoles()[0]->look(), MapHole::LOCKED);

  at(3000);
  seconds(1.1);
  // The first hole was won, which opens the second. The third stays closed until the second is won
  // as well.
  EXPECT_NE(map->getHoles()[1]->look(), MapHole::LOCKED);
  EXPECT_EQ(map->getHoles()[2]->look(), MapHole::LOCKED);
  tap("enter");
  EXPECT_TRUE(HoleTournamentScreen::instance());
  // The test put the map on the stage by hand, so it also has to end it by hand.
  map->cleanup();
}
