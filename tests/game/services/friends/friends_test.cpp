/*
 * Checks the friends list against a scripted server: who is in it, how it is stored, how progress
 * is asked for, when lives may be sent or requested, and how pictures are prepared. Each test
 * starts the game and goes online first, then usually fills the list with initFriends and reads it
 * back through the getters. Answers arrive only as time is passed with seconds(), so checks made
 * before that see the state while a request is still under way.
 */
#include "game/OnlineTest.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/settings/FriendsSettings.h"
#include "game/hole/courses/MapCourses.h"
#include "game/services/friends/FriendsList.h"
#include "platform/display/Picture.h"

namespace {

using messages::Gift;
using testing::ElementsAre;

constexpr double HourMs = 3600000;

// The id "null" stands for a contact without a usable one: it is not kept across a reload and
// cannot be sent a life.
RaveUser user(const std::string& id, const std::string& name = "Somebody", const std::string& picture = "") {
  RaveUser described;
  described.raveId = id;
  described.displayName = name;
  described.pictureURL = picture;
  return described;
}

Gift gift(const std::string& giver, const std::string& receiver, Gift::GiftState state, double hoursAgo) {
  Gift record;
  for (const auto& [party, id] :
       {std::pair(record.mutable_player_from(), giver), {record.mutable_player_to(), receiver}}) {
    party->set_user_id(id);
    party->set_user_id_type(messages::UserID::RAVEID);
  }
  record.set_state(state);
  // Times count back from zero in milliseconds: 23 hours ago is -82800000.
  record.set_time_requested(-hoursAgo * HourMs);
  record.set_time_last_change(-hoursAgo * HourMs);
  return record;
}

// Keeps the order of the list, so comparisons with ElementsAre check the sorting as well.
std::vector<std::string> namesOf(const FriendsList::Friends& friends) {
  std::vector<std::string> names;
  for (const auto& record : friends) names.push_back(record->Name);
  return names;
}

// The device has no social service: the player has no id of it, and there are the three fake friends.
class Friends : public OnlineTest {
 protected:
  void SetUp() override {
    start();
    goOnline();
  }

  // What the framed picture at that address holds, once the handler has been called; 0: the bare frame.
  int pictureSide(const std::string& path, double waitSeconds = 1) {
    const auto record = make<FriendData>(user("x", "X", standin::ScriptedFront::Origin + path));
    // Shared and captured by value, so a callback that comes after this function has returned
    // still has a counter to write to.
    const auto calls = std::make_shared<int>(0);
    // Two requests on one record must both be called back with a frame, even if the picture fails.
    for (int i = 0; i < 2; ++i)
      record->getFramedProfilePic(50, [calls](const auto& frame) { *calls += frame != nullptr; });
    seconds(waitSeconds);
    EXPECT_EQ(*calls, 2) << path;
    picture = record->ProfileBitmap;
    return picture ? picture->width() : 0;
  }
  static void serve(const std::string& path, const Bytes& file) {
    // The handler keeps its own copy of the bytes, since callers pass temporaries.
    standIn().server.route(path, [file](auto&) {
      return standin::Response{.body = {file.begin(), file.end()}};
    });
  }

  // The picture from the latest pictureSide() call, kept for checks of its pixels; null after one
  // that failed.
  std::shared_ptr<Bitmap> picture;
};

TEST_F(Friends, FakeOnesTouchNothingOfThePlayerAndAreNeverStored) {
  FriendsList::initFriends({});
  FriendsList::refreshFacebookFriends();
  EXPECT_EQ(FriendsList::getNumFriends(), 3);
  EXPECT_EQ(FriendsList::getFriends(false).size(), 3u);
  // Having fake friends with results must not create results for the player.
  EXPECT_TRUE(PlayerItems::HolesPlayed.empty());
  EXPECT_EQ(FriendsList::getSelfData()->getCurrentHole(), 1);
  EXPECT_THAT(namesOf(FriendsList::getFriendsByHole(16)), ElementsAre("Gutsy Bramwick"));
  EXPECT_EQ(FriendsList::getFriendByRaveID("!Zephrine")->getCurrentHole(),
            std::min(104, MapCourses::MaxHoleID));

  // A result of 25000 places the player second among the fake friends on that hole.
  PlayerItems::updateHole(5, 25000, 2);
  EXPECT_THAT(namesOf(FriendsList::getFriendsByScore(5)),
              ElementsAre("Zephrine Gale", "You", "Gutsy Bramwick", "Pobbin"));
  FriendsList::save();
  EXPECT_TRUE(LocalStorage::Data()["GameFriends"].list().empty());
}

TEST_F(Friends, TheStoreKeepsResultsAndIsReadInItsFormerLayoutToo) {
  FriendsList::initFriends({user("rave-pobbin", "Pobbin"), user("null")});
  FriendsList::refreshFriendProgress();
  seconds(1);
  // An entry in the former layout whose holes are no list; it must still be read. The bare 7
  // stored beside it is no entry at all and must be skipped.
  ValueMap former;
  former["id"] = "old";
  former["fbuid"] = "fb-old";
  former["holes"] = "no list";
  LocalStorage::Data()["GameFriends"].makeList().insert(LocalStorage::Data()["GameFriends"].list().end(),
                                                        {former, 7});

  // Throws away what is in memory, so that init() has to rebuild the list from the store. Two
  // remain: Pobbin with the progress the server gave, and the former entry.
  PlayersOwn::renewAll();
  FriendsList::init();
  EXPECT_EQ(FriendsList::getNumFriends(), 2);
  EXPECT_EQ(FriendsList::getFriendByRaveID("rave-pobbin")->getCurrentHole(), 7);
  EXPECT_EQ(FriendsList::getFriendByFBUID("fb-old")->RaveID, "old");
}

TEST_F(Friends, ProgressIsAskedForTwoHundredAndInFullOnce) {
  RaveUsers crowd;
  for (int i = 0; i < 250; ++i) crowd.push_back(user("id" + std::to_string(i)));
  FriendsList::initFriends(crowd);
  for (const bool all : {true, false}) {
    // Of 250 friends 200 are asked about. The first request wants everything and the second does
    // not, although the loop passes no time for an answer to the first.
    FriendsList::refreshFriendProgress();
    const Json sent = *parseJson(Gateway::lastSent().at("GetFriendProgress"));
    EXPECT_EQ(sent["friend_user_id"].size(), 200u);
    EXPECT_EQ(sent["all"], all);
  }
}

// Pobbin has one namesake without a Facebook id, which therefore takes his. Gutsy Bramwick has
// two, so the name decides nothing, and "c" must keep the id it came with.
TEST_F(Friends, OneOnFacebookIsFoldedByNameOnlyWhereThatIsSure) {
  RaveUser withOwnId = user("c", "Zephrine Gale (FB)");
  withOwnId.facebookId = "another";
  FriendsList::initFriends({user("a", "Pobbin (FB)"), user("b1", "Gutsy Bramwick (FB)"),
                            user("b2", "Gutsy Bramwick (FB)"), withOwnId});
  FriendsList::refreshFacebookFriends();
  EXPECT_THAT(namesOf(FriendsList::getFriends(false)),
              ElementsAre("Gutsy Bramwick (FB)", "Zephrine Gale (FB)"));
  EXPECT_EQ(FriendsList::getFriendByFBUID("!Pobbin")->RaveID, "a");
  EXPECT_EQ(FriendsList::getFriendByRaveID("c")->FBUID, "another");
}

TEST_F(Friends, ASearchFindsBeginningsInAnyCaseAndScript) {
  FriendsList::initFriends({user("1", "Andes"), user("2", "anvil"), user("3", "Banner"), user("4", "Юля")});
  // The blanks around the text are ignored, and "Banner" is no match because its "an" is not at
  // the start.
  EXPECT_THAT(namesOf(FriendsList::searchFriendsByName(" AN ", true)), ElementsAre("Andes", "anvil"));
  // Lower and upper case must match beyond ASCII too.
  EXPECT_THAT(namesOf(FriendsList::searchFriendsByName("ю", true)), ElementsAre("Юля"));
}

// Here "ann" is the player. A request to Bob blocks another until 24 hours have passed, and a life
// sent to him blocks the next for as long. A life from Bob that still waits blocks requests
// however old it is, 99 hours here. A request made by Bob blocks nothing.
TEST_F(Friends, OneLifeADayGoesEachWay) {
  struct Case {
    Gift onRecord;
    bool canSend, canRequest;
  };
  const Case cases[] = {
      {gift("bob", "ann", Gift::REQUESTED, 23), true, false},
      {gift("bob", "ann", Gift::REQUESTED, 24), true, true},
      {gift("bob", "ann", Gift::SENT, 99), true, false},
      {gift("ann", "bob", Gift::SENT, 23), false, true},
      {gift("ann", "bob", Gift::SENT, 24), true, true},
      {gift("ann", "bob", Gift::REQUESTED, 1), true, true},
      {gift("eve", "ann", Gift::SENT, 1), true, true},
  };
  FriendsList::initFriends({user("bob")});
  const auto bob = FriendsList::getFriendByRaveID("bob");
  for (const Case& one : cases) {
    PlayerItems::setGifts({one.onRecord});
    EXPECT_EQ(bob->canSendLife(), one.canSend) << one.onRecord.ShortDebugString();
    EXPECT_EQ(bob->canRequestLifeFrom(), one.canRequest) << one.onRecord.ShortDebugString();
  }
  // The last case leaves Eve's gift on record, and gifts from people outside the list are not
  // offered.
  EXPECT_TRUE(PlayerItems::getGiftsSentToMe().empty()) << "nobody knows Eve";
}

TEST_F(Friends, ALifeForOneWhoHasAskedAnswersHisRequest) {
  FriendsList::initFriends({user("rave-bramwick")});
  ASSERT_EQ(PlayerItems::getGiftsRequestedFromMe().size(), 1u);
  const auto request = PlayerItems::getGiftsRequestedFromMe().front();
  const auto bramwick = FriendsList::getFriendByRaveID("rave-bramwick");
  Gateway::disconnect();
  // With the connection gone and the next sign-in dropped, the first life cannot go out.
  standIn().failNext("SignIn", {Fault::Drop});
  FriendsList::sendLifeToFriend(*bramwick);
  // The life counts as sent from the moment of the call; the failure half a second later takes
  // that back.
  EXPECT_FALSE(bramwick->canSendLife());
  seconds(0.5);
  EXPECT_TRUE(bramwick->canSendLife()) << "it has not gone out";
  seconds(3);
  FriendsList::sendLifeToFriend(*bramwick);
  seconds(1);
  // The life sent is the very gift he asked for, now answered, and not a new one beside it.
  EXPECT_THAT(PlayerItems::getGiftsSentFromMe(), ElementsAre(request));
  EXPECT_FALSE(bramwick->canSendLife());
}

TEST_F(Friends, PicturesAreCutSquareAndSmallOrLeftOut) {
  Bitmap wide(200, 100, false, 0xFFFF0000);
  // Green covers columns 50 to 149, exactly the middle square of a picture 200 wide. A cut taken
  // anywhere else would bring red into one of the corners checked below.
  wide.fill({50, 0, 100, 100}, 0xFF00FF00);
  serve("/wide", encodePng(wide));
  serve("/huge", encodePng(Bitmap(2000, 2400, false, 0xFF0000FF)));
  serve("/broken", {1, 2, 3});

  EXPECT_EQ(pictureSide("/wide"), 100);
  EXPECT_EQ(picture->pixel(0, 0), 0xFF00FF00);
  EXPECT_EQ(picture->pixel(99, 99), 0xFF00FF00);
  EXPECT_EQ(pictureSide("/wide"), 100);
  // The second record with the same address was served without another download.
  EXPECT_EQ(received("wide"), 1);
  // Cut to 2000 by 2000 first, then reduced to 320.
  EXPECT_EQ(pictureSide("/huge"), 320);
  EXPECT_EQ(pictureSide("/broken"), 0);
  EXPECT_EQ(pictureSide("/missing"), 0);
}

TEST_F(Friends, AFacebookIdIsNoPath) {
  GameSettings::FacebookPictureURL = "https://faces.test/";
  RaveUser contact = user("null");
  contact.facebookId = "../a?b";
  const auto record = make<FriendData>(contact);
  // The slash and question mark are escaped, so the id stays one path segment and cannot begin a
  // query.
  EXPECT_EQ(record->ProfilePictureURL, "https://faces.test/..%2Fa%3Fb/picture?type=normal");
  EXPECT_FALSE(record->canSendLife());
  EXPECT_TRUE(record->canRequestLifeFrom());
}

}  // namespace
