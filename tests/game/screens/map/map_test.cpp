/*
 * Plays on the course map and checks where the cart stands, how far the strip is scrolled, which
 * pictures are held and which panel opens. The fixture builds courses 1 to 5 with holes 1 to 90. A
 * test then calls open() to store wins and bring up the title screen, acts through MapSign or the
 * pointer, and lets the session pass time before it looks. Courses and wins are static state, so
 * changes made after open() are followed by MapSign::update() where the map has to show them. Two
 * tests use the packaged courses instead.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>

#include "drive/Session.h"
#include "drive/Sight.h"
#include "framework/AppBase.h"
#include "game/core/player/PlayerItems.h"
#include "game/hole/courses/CoursePack.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/screens/map/CartDriver.h"
#include "game/screens/map/Map.h"
#include "game/screens/map/MapHole.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/map/MapStrip.h"
#include "game/screens/map/PlayerCart.h"
#include "game/screens/map/PostCard.h"
#include "game/screens/panels/GetMoreLivesDialog.h"
#include "game/screens/panels/HoleSummaryScreen.h"
#include "game/screens/title/TitleScreen.h"
#include "platform/core/Clock.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/sound/SilentSound.h"
#include "renderer/texture/VortTextureAtlas.h"

using testing::HasSubstr;
using Ids = std::vector<int>;

// The real game on courses of its own, whose pictures are all missing. Hole n of a course lies at x 100 + 30
// n and y 840 - 40 n, and its road leads to the next in two curves.
class MapTest : public testing::Test {
 protected:
  // The capture comes before the courses are built, so that complaints about their descriptions
  // reach the log too.
  MapTest() {
    captureDebugOutput([this](std::string_view line) { log += std::string(line) + "\n"; });
    LoadingScreen::clear();
    for (int id = 1; id <= 5; ++id) build(course(id));
  }
  // The log is declared after the session and so is destroyed before it. Without this change of
  // sink, a line written while the session shuts down would go to a string that is gone.
  ~MapTest() override {
    captureDebugOutput([](std::string_view) {});
  }

  // Ids run on from course to course: hole 1 of course 3 is 18 * 2 + 1 = 37. The road is six
  // points in two threes that share the point (x + 15, y - 20). It ends where the next hole lies:
  // from hole 1 at (130, 800) to hole 2 at (160, 760).
  static Json course(int id) {
    Json holes = Json::array();
    for (int n = 1; n <= 18; ++n) {
      const int x = 100 + 30 * n, y = 840 - 40 * n;
      const Json road = {x, y, x + 5, y - 10, x + 15, y - 20, x + 15, y - 20, x + 25, y - 30, x + 30, y - 40};
      holes.push_back({{"id", 18 * (id - 1) + n}, {"number", n}, {"path", road}});
    }
    const std::string name = "none" + std::to_string(id);
    return {{"id", id},
            {"name", "SKEETERS"},
            {"music", "none.mp3"},
            {"background", {{"texture", "none.png"}, {"width", 8}, {"height", 8}}},
            {"map", {{"texture", name + ".png"}, {"lowres", name + ".atf"}}},
            {"holes", holes}};
  }
  static void build(const Json& description) {
    CoursePack::buildCourseFromJSON(valueFromJson(description).map());
  }

  // Wins are stored before the title screen comes up, so the map starts with them. The player then
  // stands at the hole after the last one won, for example at hole 4 after open(3).
  void open(int holesWon, int stars = 3) {
    for (int id = 1; id <= holesWon; ++id) PlayerItems::updateHole(id, 1000, stars);
    TitleScreen::showTitleScreen();
    session.passSeconds(0.5);
  }
  static MapSign& sign() { return *MapSign::instance(); }
  static MapStrip& strip() { return sign().strip(); }
  static bool isDriving() { return sign().driver().cart().isMoving(); }
  static bool showsCart() { return sign().driver().cart().getChildByName("cart")->visible; }
  // The place is on the stage and moves with the strip, so it has to be asked for again after a
  // scroll.
  static Point pinPlace(int holeId) { return strip().pinOf(holeId)->localToGlobal({-45, 0}); }

  Session session{{.packageFolder = BUILD_DIR "/package", .drawn = false}};
  std::string log;
};

TEST_F(MapTest, CentresOnTheCartAsFarAsTheStripGoes) {
  open(0);
  EXPECT_DOUBLE_EQ(strip().height(), 4326);
  // The strip stops at its lower end here. Hole 1 lies 400 lower on the map than hole 11, yet the
  // two scroll positions differ by only 181.6.
  EXPECT_DOUBLE_EQ(strip().scrollY(), -3766);  // hole 1, at y 800
  sign().setPlayerAtHole(11);                  // at y 400
  EXPECT_NEAR(strip().scrollY(), -3584.4, 1e-6);
  sign().setPlayerAtHole(13);  // too near to scroll for
  EXPECT_NEAR(strip().scrollY(), -3584.4, 1e-6);

  // The top of the strip is far from the cart on course 1. The way back is a movement that takes
  // time, hence the wait before the second look.
  strip().setScrollY(0);
  EXPECT_FALSE(sign().isPlayerVisible());
  sign().centerMapToPlayer();
  session.passSeconds(2);
  EXPECT_TRUE(sign().isPlayerVisible());
}

TEST_F(MapTest, KeepsThePicturesOfTheMapsSeenLast) {
  // Twelve courses make the strip long enough to leave some of them far out of view.
  for (int id = 6; id <= 12; ++id) build(course(id));
  open(0);
  // These are number 11 of courses 1 to 4, for example 47 = 18 * 2 + 11. The maps are visited in
  // that order, and three keep their full pictures, so course 1, seen longest ago, has lost its
  // own.
  for (const int holeId : {11, 29, 47, 65}) sign().setPlayerAtHole(holeId);
  EXPECT_EQ(strip().coursesWhere(&Map::hasTextures), Ids({2, 3, 4}));

  strip().scrollTo(0, 2);
  // The look comes 0.1 s before the scroll of 2 s ends, while the strip is still on its way to the
  // top.
  session.passSeconds(1.9);
  EXPECT_EQ(strip().coursesWhere(&Map::hasTextures),
            Ids({3, 4}));  // none on the way, and course 2 has lost both kinds
  EXPECT_EQ(strip().coursesWhere(&Map::hasLowResTextures), Ids({3, 4, 5, 6, 7, 8, 9, 10, 11, 12}));

  MapSign::close();
  session.passSeconds(0.5);
  EXPECT_EQ(strip().coursesWhere(&Map::hasTextures), Ids());
  EXPECT_EQ(strip().coursesWhere(&Map::hasLowResTextures), Ids());
  MapSign::show();
  // The sign starts below the screen, and the loop stops at the first frame that shows its upper
  // edge. The limit of 60 frames ends the wait if the sign does not come.
  for (int frame = 0; frame < 60 && sign().y() >= AppBase::ScreenHeight; ++frame) session.passFrames(1);
  EXPECT_TRUE(Textures::CampaignSign->isUploaded()) << "the map comes with its frame";
  session.passSeconds(0.5);
  const double before = strip().scrollY();
  session.drag({900, 500}, {900, 300}, 0.2, 0.2);
  EXPECT_LT(strip().scrollY(), before - 150);
}

TEST_F(MapTest, ALateCourseJoinsWithoutMovingTheView) {
  open(3);
  const Point before = pinPlace(4);
  // Course 7 leaves a gap, so the highest hole stays 5 * 18 = 90. Once course 6 fills the gap,
  // both count and it becomes 7 * 18 = 126.
  build(course(7));
  MapSign::update();
  EXPECT_EQ(MapCourses::MaxHoleID, 90);
  build(course(6));
  build(course(1));  // in place of the one that the cart stands on
  MapSign::update();
  EXPECT_EQ(MapCourses::MaxHoleID, 126);
  EXPECT_EQ(MapCourses::MaxCourseID, 7);
  // The strip has grown by two courses, so the scroll position has to change by as much for the
  // pin to stay in its place on screen.
  EXPECT_NEAR(pinPlace(4).y, before.y, 1);
  EXPECT_TRUE(sign().driver().cart().onStage());
  EXPECT_EQ(strip().pinOf(4)->look(), MapHole::CURRENT_SILVER);
}

TEST_F(MapTest, TheCartTakesASecondAHoleAndATapEndsItsDrive) {
  open(6);
  sign().setPlayerAtHole(2);
  EXPECT_FALSE(showsCart()) << "the player's picture stands alone";
  sign().movePlayerToHole(5);
  session.passSeconds(0.5);
  EXPECT_TRUE(showsCart());
  // Half a second is half of the way from hole 2 at y 760 to hole 3 at y 720, which gives 740.
  EXPECT_NEAR(sign().driver().cart().y(), 740, 2);
  session.passSeconds(1.7);
  // After 2.2 s the cart has passed hole 4, and the hole of the player follows it on the way
  // instead of waiting for the end of the drive.
  EXPECT_EQ(sign().holeidPlayer(), 4);
  session.passSeconds(1.2);
  EXPECT_EQ(sign().holeidPlayer(), 5);
  EXPECT_EQ(strip().pinOf(2)->look(), MapHole::NORMAL_GOLD);
  EXPECT_EQ(strip().pinOf(5)->look(), MapHole::CURRENT_GOLD);

  sign().movePlayerToHole(8);  // not open yet
  EXPECT_FALSE(isDriving());
  // Holes 1 to 6 are won, so 7 is the last open one. The drive there would take 2 s, and the 3 s
  // after the jump to hole 3 would show a drive that had gone on.
  sign().movePlayerToHole(7);
  session.passSeconds(0.3);
  sign().portPlayerToHole(3);
  session.passSeconds(3);
  EXPECT_EQ(sign().holeidPlayer(), 3);
  EXPECT_FALSE(isDriving());
}

TEST_F(MapTest, TheGateHoldsTheCartUntilTheStarsSuffice) {
  // Eighteen holes with 2 stars make 36, which is too few for the gate to course 2.
  open(18, 2);
  strip().scrollTo(0, 1);  // past all the closed courses
  session.passSeconds(1.1);
  // Courses 3 to 5 are closed as well, but the lock hangs on the first closed course alone.
  EXPECT_EQ(strip().coursesWhere(&Map::hasLock), Ids({2}));
  sign().centerMapToPlayer(false);
  sign().movePlayerToHole(19);
  session.passSeconds(2);
  EXPECT_EQ(sign().holeidPlayer(), 18);
  EXPECT_GT(pinPlace(19).y, 200) << "the gate is in view";

  // Four holes go from 2 stars to 3, which makes 36 + 4 = 40 and opens the gate. The update lets
  // the map take notice of the new stars.
  for (int id = 1; id <= 4; ++id) PlayerItems::updateHole(id, 1000, 3);
  MapSign::update();
  EXPECT_EQ(strip().coursesWhere(&Map::hasLock), Ids());
  sign().movePlayerToHole(19);
  session.passSeconds(2);
  EXPECT_EQ(sign().holeidPlayer(), 19);
  EXPECT_TRUE(sign().isPlayerVisible());
}

TEST_F(MapTest, OnlyATapOnAnOpenPinInSightOpensItsHole) {
  open(10);
  // The wait gives a panel time to come up, so that a false answer means that none was opened.
  const auto opens = [&] {
    session.passSeconds(1);
    return HoleSummaryScreen::instance() != nullptr;
  };
  session.tap(pinPlace(15));
  EXPECT_FALSE(opens()) << "a closed pin";
  // The tap on hole 2 tests the frame only if the pin lies under it, so the test stops here if the
  // layout has changed.
  ASSERT_GT(pinPlace(2).y, 657);
  session.tap(pinPlace(2));
  EXPECT_FALSE(opens()) << "under the frame";
  session.drag(pinPlace(9), {pinPlace(9).x, pinPlace(9).y + 40}, 0.1, 0.2);
  EXPECT_FALSE(opens()) << "a drag";
  EXPECT_EQ(MapSign::showHoleSummary(nullptr), nullptr);

  // Two taps follow each other with no time between them, and the first one decides which hole
  // opens.
  session.tap(pinPlace(9));
  session.tap(pinPlace(6));
  ASSERT_TRUE(opens());
  EXPECT_EQ(HoleSummaryScreen::instance()->hole()->id, 9);
}

// The packaged courses. A star may lose a tip.
TEST(PackagedCourses, PlayerAndCameraHideNoStarsOrNumbers) {
  // An overlap is measured by its shorter side: 12 by 40 px passes as a lost tip, 13 by 13 fails.
  // A number is measured from its middle to the nearest point of the picture that may cover it.
  constexpr double Tip = 13, NumberRadius = 20;  // px, of pictures with their soft edges
  Session session{{.packageFolder = BUILD_DIR "/package", .drawn = false}};
  LoadingScreen::clear();
  // Three stars on each hole give the pins the most that could be hidden.
  for (int id = 1; id <= MapCourses::MaxHoleID; ++id) PlayerItems::updateHole(id, 1000, 3);
  TitleScreen::showTitleScreen();
  session.passSeconds(0.5);
  for (int id = 1; id <= MapCourses::MaxHoleID; ++id) {
    MapSign& sign = *MapSign::instance();
    const auto& hole = *MapCourses::getHoleByID(id);
    sign.setPlayerAtHole(id);
    if (hole.hasGag()) sign.addCameraToHole(id, false);
    const Sight sight;
    const auto areasOf = [&](const std::string& name) {
      std::vector<Rect> areas;
      for (const auto& node : sight.named(name)) areas.push_back(sight.pieceOf(*node)->area);
      return areas;
    };
    std::vector<Rect> covers = areasOf("map/player");
    // The player's picture is needed by the checks below, which take the first entry without
    // asking.
    ASSERT_EQ(covers.size(), 1u);
    if (hole.hasGag()) {
      const Rect camera = areasOf("map/camera").at(0), shared = camera.intersection(covers.front());
      EXPECT_LT(std::min(shared.width, shared.height), Tip) << "player on the camera at hole " << id;
      covers.push_back(camera);
    }
    for (const Rect& cover : covers) {
      for (const Rect& stars : areasOf("map/stars")) {
        const Rect shared = cover.intersection(stars);
        EXPECT_LT(std::min(shared.width, shared.height), Tip) << "stars at hole " << id;
      }
      for (const Rect& number : areasOf("map/number")) {
        const Point middle{number.x + number.width / 2, number.y + number.height / 2};
        // Clamping gives the point of the cover that is nearest to the middle of the number. If
        // the middle lies inside the cover, that point is the middle itself, the distance is 0 and
        // the check fails.
        const Point nearest{std::clamp(middle.x, cover.x, cover.x + cover.width),
                            std::clamp(middle.y, cover.y, cover.y + cover.height)};
        EXPECT_GT(std::hypot(nearest.x - middle.x, nearest.y - middle.y), NumberRadius)
            << "number at hole " << id;
      }
    }
  }
}

// The character beside a panel is a bust, and hops before he sinks.
TEST(PackagedPanels, TheScreenHidesWhereTheCharacterEnds) {
  Session session{{.packageFolder = BUILD_DIR "/package", .drawn = false}};
  LoadingScreen::clear();
  TitleScreen::showTitleScreen();
  session.passSeconds(0.5);
  MapSign::showHoleSummary(MapCourses::getHoleByID(1));
  session.passSeconds(2);
  HoleSummaryScreen::instance()->close();
  int frames = 0;
  // The condition takes a new look in each frame, and the loop ends when the character has gone or
  // after 60 frames.
  for (; !Sight().named("character").empty() && frames < 60; ++frames) {
    const Sight sight;
    const Rect area = sight.pieceOf(*sight.named("character").front())->area;
    // Y grows downwards, so the lower edge of the bust has to stay at or below the edge of the
    // screen, even at the top of his hop.
    EXPECT_GE(area.y + area.height, AppBase::ScreenHeight) << "frame " << frames;
    session.passSeconds(1.0 / 60);
  }
  // Without this the test would also pass if no character had been on screen and the loop had
  // never run.
  EXPECT_GT(frames, 5);
}

TEST_F(MapTest, PullingPastTheLastCourseAsksForMoreOnce) {
  open(90);
  for (const bool tells : {true, false}) {
    // The top of the strip is its far end, beyond which lies no course, so the drag downwards
    // pulls past it.
    strip().setScrollY(0);
    session.drag({900, 200}, {900, 400}, 0.2);
    // The first pull brings a dialog, and a second one after the reload has failed. The next pull
    // brings neither.
    EXPECT_EQ(GenericDialog::openDialog() != nullptr, tells);
    GenericDialog::closeOpenDialog();
    session.passSeconds(1);
    EXPECT_EQ(GenericDialog::openDialog() != nullptr, tells) << "that the reload has found no network";
    GenericDialog::closeOpenDialog();
  }
}

TEST_F(MapTest, AFlingRattlesUntilTheMapRestsAndAJumpIsSilent) {
  const auto& sound = static_cast<SilentSound&>(*Platform::the().sound);
  const auto timesPlayed = [&](const std::string& name) {
    return std::ranges::count(sound.plays, "course_map_scroll_" + name, &SilentSound::Play::sound);
  };
  open(0);
  // Hole 30 is on course 2, so the map has to move far, but it does so without the sound of a
  // scroll.
  sign().setPlayerAtHole(30);
  session.passSeconds(3);
  EXPECT_EQ(timesPlayed("loop"), 0);

  // Other sounds may be playing already, so the count is compared with this one to show that the
  // loop has stopped.
  const int playing = sound.playingCount();
  session.drag({900, 200}, {900, 400}, 0.1);
  session.passSeconds(4);
  EXPECT_EQ(timesPlayed("loop"), 1);
  EXPECT_EQ(timesPlayed("oneshot"), 1);
  EXPECT_EQ(sound.playingCount(), playing);
}

TEST_F(MapTest, TheCameraDoesNotStayBehindAtAPostcardThatWasWonWithoutADrive) {
  Json first = course(1);
  // Indexes start at 0, so these are holes 2 and 5.
  for (const int index : {1, 4})
    first["holes"][index].update({{"gag_image", "postcards/none.png"}, {"gag_thumb", "thumb_none"}});
  build(first);
  open(1);
  // Hole 2 is won here by its result alone, and no drive collects its postcard. The next one ahead
  // of the player is then at hole 5.
  for (const int holeId : {2, 3}) PlayerItems::updateHole(holeId, 1000, 1);
  sign().setPlayerAtHole(3);
  sign().movePlayerToNextHole();
  EXPECT_TRUE(sign().shouldShowGag(5));
}

TEST_F(MapTest, TheNextHolesPanelOpensOnlyWhenThePlayerHasOpenedNothingMeanwhile) {
  open(1);
  // The round with the dialog has to come first, because the other one leaves the panel of the
  // next hole open.
  for (const bool opensDialog : {true, false}) {
    sign().setPlayerAtHole(1);
    sign().movePlayerToNextHole();
    if (opensDialog) GetMoreLivesDialog::open();
    // Nine seconds cover the drive and the opening of the panel, so a panel that is not there by
    // then was held back.
    session.passSeconds(9);
    EXPECT_EQ(HoleSummaryScreen::instance() != nullptr, !opensDialog);
    GetMoreLivesDialog::closeOpenDialog();
    session.passSeconds(1);
  }
}

TEST_F(MapTest, AWinOnAnotherDeviceClosesTheHolesPanelUnlessHeIsOnHisWay) {
  open(1);
  for (const bool hasTappedPlay : {false, true}) {
    // The round before has won hole 2, so the win is taken back to let the update bring it as news
    // again.
    PlayerItems::clearHole(2);
    MapSign::showHoleSummary(MapCourses::getHoleByID(2));
    session.passSeconds(1.5);
    // The panel is kept from before the win, so the check below asks this very one, whatever the
    // update does to it.
    const auto panel = HoleSummaryScreen::instance();
    const Sight sight;
    if (hasTappedPlay) session.tap(sight.aimAt(sight.named("play")));
    session.passSeconds(0.4);
    PlayerItems::updateHole(2, 1000, 3);
    MapSign::update();
    EXPECT_EQ(panel->isClosing(), !hasTappedPlay);
    session.passSeconds(1);
  }
}

TEST_F(MapTest, BadDescriptionsAndALostPostcardLeaveTheMapUsable) {
  Json first = course(1);
  // The road of hole 2 loses the last of its 12 numbers, which leaves an x without its y. The log
  // has to name the hole.
  first["holes"][1]["path"].erase(11);
  first["holes"][1].update({{"gag_image", "postcards/never.png"}, {"gag_thumb", "thumb_never"}});
  // A picture path that climbs out of its folder is not taken, so hole 5 counts as having no
  // postcard.
  first["holes"][4].update({{"gag_image", "../../profile"}, {"gag_thumb", "thumb_outside"}});
  build(first);
  EXPECT_THAT(log, HasSubstr("the path of hole 2"));
  EXPECT_FALSE(MapCourses::getHoleByID(5)->hasGag());

  open(1);
  PlayerItems::updateHole(2, 1000, 1);
  ASSERT_TRUE(sign().shouldShowGag(2));
  sign().movePlayerToNextHole();
  // The map takes no input while the cart is on its way to the postcard. When the picture fails to
  // come, the map has to give the input back and go on to the panel of hole 3.
  EXPECT_FALSE(sign().interactive);
  session.passSeconds(9);
  EXPECT_THAT(log, HasSubstr("never.png"));
  EXPECT_TRUE(sign().interactive);
  ASSERT_TRUE(HoleSummaryScreen::instance());
  EXPECT_EQ(HoleSummaryScreen::instance()->hole()->id, 3);
}

TEST_F(MapTest, ALifeThatComesBackWhileTheServerCountsItIsOneLife) {
  open(1);
  PlayerItems::setLives(2);
  // The life is due in 500 ms, so after 0.6 s the game has counted it itself. The answer with 3
  // lives includes the same one, and the total has to be 3 and not 4.
  PlayerItems::setTimeNextLife(Platform::the().clock->wallClockMs() + 500);
  GetMoreLivesDialog::open();
  session.passSeconds(0.6);
  messages::PlayerInfo info;
  info.set_lives(3);
  info.set_timedelta_to_next_life(1.7e6);
  PlayerItems::updateFromPlayerInfo(info);
  EXPECT_EQ(PlayerItems::getLives(), 3);
}
