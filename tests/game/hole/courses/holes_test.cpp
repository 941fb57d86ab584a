/*
 * Checks how raw hole and course data turn into playable holes: draw piles, targets, star
 * thresholds, layouts, power-ups, bonus cards and paths. HoleTest parses rules from JSON into the
 * static GameSettings and then builds a new HoleDescriptor, so the rules have to be in place
 * before the hole is asked. CourseTest works one level higher: it hands whole courses to
 * CoursePack and asks MapCourses for the sorted map, for holes and for sceneries. Settings and
 * courses are shared static state, so the fixtures forget the course run around their tests. The
 * last test walks through the packaged courses.
 */
#include <gmock/gmock.h>

#include "framework/TimeMan.h"
#include "game/StateTest.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/CoursePack.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/assets/GameBackground.h"
#include "platform/data/MemoryFiles.h"
#include "platform/window/StepHost.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Hole = std::shared_ptr<HoleDescriptor>;

class HoleTest : public StateTest {
 protected:
  // Layout 7 is a tiny tableau of two cards in which card 0 covers card 1. The star numbers
  // expected further down rest on it.
  void SetUp() override {
    StateTest::SetUp();
    MapCourses::forgetRun();
    files->put(Files::Root::Package, "data/layouts/Tarvo007_layout.json",
               R"({"hole": {"cards": [{"id": "0", "covers": ["1"]}, {"id": "1", "covers": []}]}})");
  }

  // An entry may leave out its id: in the test of the star thresholds the two entries after id 2
  // become holes 3 and 4.
  static void settings(std::string_view holes) {
    GameSettings::parseHoleData(valueFromJson(*parseJson(holes)));
  }
  // The pin stands at (10, 10), the point that PathsBeginAtThePin has its paths start from.
  static Hole hole(int id, std::vector<double> path = {}) {
    return make<HoleDescriptor>(1, id, 1, 10, 10, std::move(path));
  }
};

TEST_F(HoleTest, TheDrawPileIsSpreadOverTheTableaus) {
  settings(R"([{"id": 30, "layouts": [7, 7, 7, 7]}])");
  // Builds a new descriptor for every round, so a changed flag or rule shows in the next call.
  const auto cards = [&] {
    std::vector<int> counts;
    for (int round = 0; round < 4; ++round) counts.push_back(hole(30)->getNumCardsToAddToDrawPile(round));
    return counts;
  };
  EXPECT_THAT(cards(), ElementsAre(30, 0, 0, 0));
  // With the flag off, 30 cards over four tableaus make 7 each, and the remainder of 2 goes to the
  // first: 9, 7, 7, 7.
  GameSettings::DrawPileAllAtStart = false;
  EXPECT_THAT(cards(), ElementsAre(9, 7, 7, 7));
  settings(R"([{"id": 1}])");
  EXPECT_EQ(hole(30)->drawPileCount(), 30);
  EXPECT_EQ(hole(1)->drawPileCount(), 0);
}

// A score target with a challenge_param is that percentage of the second star, brought to a whole
// thousand: 50 % of 25000 is 12500 and gives 13000, 75 % of 41000 is 30750 and gives 31000.
// Without the parameter the first star counts, so 27547 gives 28000. A streak without a parameter
// asks for 5, and clearTab has the target 0.
TEST_F(HoleTest, Targets) {
  const struct {
    const char* entry;
    int param;
  } rows[] = {
      {R"([{"id": 25, "challenge": "getScore", "challenge_param": 50, "star_criteria": [10000, 25000, 40000]}])",
       13000},
      {R"([{"id": 25, "challenge": "getScore", "challenge_param": 75, "star_criteria": [1, 41000, 50000]}])",
       31000},
      {R"([{"id": 25, "challenge": "getScore", "star_criteria": [27547, 30000, 40000]}])", 28000},
      {R"([{"id": 25, "challenge": "getScore", "star_criteria": [10000, 25000, 40000]}])", 10000},
      {R"([{"id": 25, "challenge": "getScore", "layouts": [7, 7]}])", 2000},
      {R"([{"id": 25, "challenge": "streak"}])", 5},
      {R"([{"id": 25, "challenge": "drawLimit", "challenge_param": 3}])", 3},
      {R"([{"id": 25, "challenge": "clearTab"}])", 0},
  };
  for (const auto& row : rows) {
    settings(row.entry);
    EXPECT_THAT(hole(25)->getChallengeParams(), ElementsAre(row.param)) << row.entry;
  }
}

TEST_F(HoleTest, StarsWithoutThresholdsComeFromTheLayouts) {
  // Layout 8 exists but can't be parsed, so holes 3 and 4 also show that a broken layout file
  // still leaves usable thresholds.
  files->put(Files::Root::Package, "data/layouts/Tarvo008_layout.json", "no layout");
  settings(
      R"([{"id": 2, "layouts": [7]}, {"layouts": [7, 8], "star_criteria": [1, 2]}, {"layouts": [8], "star_criteria": [0, 0, 0]}])");
  EXPECT_THAT(hole(2)->starCriteria(), ElementsAre(225, 450, 900));  // 500, two cards, one stack
  EXPECT_FALSE(hole(2)->hasStars());
  // Two thresholds are too few, so the list [1, 2] is replaced by values from the layouts.
  // hasStars() is true all the same, unlike for hole 2, whose entry has no list.
  EXPECT_THAT(hole(3)->starCriteria(), ElementsAre(1900, 3800, 9500));
  EXPECT_TRUE(hole(3)->hasStars());
  EXPECT_THAT(hole(4)->starCriteria(), ElementsAre(1, 2, 3));  // nothing divides by 0
}

TEST_F(HoleTest, SillyTablesAreMadePlayable) {
  // No minimum number of tableaus, so the layout list isn't filled up and shows exactly what
  // survived the check.
  GameSettings::MinTableausPerHole = 0;
  settings(
      R"([{"id": 20, "layouts": ["../7", "7", 7, 7.5, -7, 1e9, null, [7]], "draw_pile_count": 1000000}])");
  GameSettings::verifyHoleData(20);
  // The path, the fraction, the negative and the huge number, null and the nested list are all
  // dropped; a single 7 is left.
  EXPECT_EQ(hole(20)->layout(), ValueList{7});
  EXPECT_EQ(hole(20)->drawPileCount(), 30);

  // Variables bring the layouts as one comma-separated string. Hole 20 keeps a usable 7 from it,
  // while hole 21 gets nothing usable at all.
  GameSettings::applyVars(parse(R"({"Holes.20.layouts": "7,/etc/passwd", "Holes.21.layouts": "x"})"));
  // Absurd minimums meet upper limits: a hole grows to 50 tableaus at most here, and the draw pile
  // of hole 21 stops at 999 cards.
  GameSettings::MinTableausPerHole = GameSettings::DrawPileCount = 1000000000;
  for (const int id : {20, 21}) {
    GameSettings::verifyHoleData(id);
    EXPECT_EQ(hole(id)->par(), 50);
    EXPECT_EQ(hole(id)->layout().back(), Value(7));
  }
  EXPECT_EQ(hole(21)->drawPileCount(), 999);
}

TEST_F(HoleTest, PowerupsFallByWeight) {
  settings(
      R"([{"id": 20, "layouts": [7, 7], "powerup_drop": 100, "powerup_probs": [1, 0, 0, 0, 0, 0, 1, 0]}])");
  // The numbers are used up in order, so a script has to list them exactly as the rolls and picks
  // ask for them.
  const auto fall = [&](std::vector<double> chances) {
    Platform::the().random = std::make_shared<ScriptedRandom>(std::move(chances));
    return hole(20)->getDrawPilePowerups(0);
  };
  // Chances of 50, 35 and 25 %; a second number picks the item.
  EXPECT_THAT(fall({0.5, 0.49, 0.36, 0.25, 0.5}),
              ElementsAre(PremiumItems::ITEMID_ANTIHAZARD, PremiumItems::ITEMID_SHUFFLE));
  EXPECT_THAT(fall({0.9}), IsEmpty());
  EXPECT_THAT(hole(20)->getDrawPilePowerups(), IsEmpty());
  // An override of 0 for the round wins over the hole's own powerup_drop of 100: even a roll of 0
  // brings nothing.
  GameSettings::PowerupDropOverride = ValueList{0, 0};
  EXPECT_THAT(fall({0}), IsEmpty());
}

TEST_F(HoleTest, LessonsComeWithoutCritters) {
  settings(
      R"([{"id": 1}, {"id": 6}, {"id": 7}, {"id": 60, "challenge": "enterFire", "bonus_cards": [6, 2, 6]}])");
  EXPECT_FALSE(hole(1)->getBonusCards());
  EXPECT_FALSE(hole(6)->getBonusCards());  // a power-up is taught
  // The argument true asks past the lesson and yields the three cards that the plain call holds
  // back.
  EXPECT_EQ(hole(6)->getBonusCards(true)->size(), 3u);
  EXPECT_FALSE(hole(6)->shouldDisableTableauScripting());
  // Once a result is stored for hole 6 its lesson counts as done, and the plain call returns bonus
  // cards too.
  PlayerItems::updateHole(6, 100, 1);
  EXPECT_TRUE(hole(6)->getBonusCards());
  // The cards come back sorted and without duplicates: 6, 2, 6 becomes 2, 6.
  EXPECT_EQ(*hole(60)->getBonusCards(), (ValueList{2, 6}));
}

TEST_F(HoleTest, PathsBeginAtThePin) {
  const std::vector<double> near = {10, 10, 20, 10, 30, 10, 30, 10, 40, 10, 50, 20};
  // The same points as in near, in reverse order. Turning the path has to move whole x, y pairs;
  // reversing the bare numbers would swap the coordinates.
  const std::vector<double> far = {50, 20, 40, 10, 30, 10, 30, 10, 20, 10, 10, 10};
  EXPECT_EQ(hole(5, near)->pathBezier, near);
  EXPECT_EQ(hole(5, far)->pathBezier, near);
  // A single point has no direction and stays as it is, even far from the pin.
  EXPECT_EQ(hole(5, {90, 90})->pathBezier, (std::vector<double>{90, 90}));
}

// Courses load their art: they want a whole device.
class CourseTest : public HoleTest {
 protected:
  // The host comes first, since the courses need its device. Its files are remembered before the
  // base setup so that ThePackagedCourses can put them back and read the real package.
  void SetUp() override {
    HostOptions options;
    options.packageFolder = BUILD_DIR "/package";
    options.userFolder = BUILD_DIR "/test_courses";
    host = std::make_unique<StepHost>(options, StepHost::Picture::Recorded);
    packagedFiles = Platform::the().files;
    HoleTest::SetUp();
  }
  // The courses are forgotten while the device that their art was loaded on still stands.
  void TearDown() override {
    MapCourses::forgetRun();
    host.reset();
    HoleTest::TearDown();
  }

  // Lists the holes backwards, so that nothing can rely on their order in the file: build(2, 19,
  // 18) writes ids 36 down to 19 with numbers 18 down to 1. The text in more is spliced in before
  // "holes" and must end with a comma.
  static void build(int id, int firstHole, int holes, std::string_view more = "") {
    std::string text = R"({"id": )" + std::to_string(id) +
                       R"(, "name": "DAILY", "music": "sounds/none.mp3", )" + std::string(more) +
                       R"("holes": [)";
    for (int i = holes - 1; i >= 0; --i) {
      text += R"({"id": )" + std::to_string(firstHole + i) + R"(, "number": )" + std::to_string(i + 1) +
              R"(, "path": [1, 2], "challenge": "streak"})" + (i > 0 ? "," : "");
    }
    CoursePack::buildCourseFromJSON(parse(text + "]}"));
  }

  static constexpr const char* WithMap =
      R"("background": {"texture": "a.png", "width": 8, "height": 8}, "map": {"texture": "m"}, )";
  std::unique_ptr<StepHost> host;
  std::shared_ptr<Files> packagedFiles;
};

TEST_F(CourseTest, TheMapEndsBeforeAGap) {
  settings(R"([{"id": 2, "challenge": "clearTab"}])");
  build(1, 1, 18, WithMap);
  build(3, 37, 18, WithMap);
  build(1000001, 1000001, 3, std::string(WithMap) + R"("tournament": true, )");
  // Building a course raises the maximums at once, gap or not. The tournament course with its ids
  // above a million leaves them alone.
  EXPECT_EQ(MapCourses::MaxHoleID, 54);
  EXPECT_EQ(MapCourses::MaxCourseID, 3);
  // Sorting does more than return a list: it stops at the missing course 2 and lowers both
  // maximums to what can be reached. After course 2 is built, the next call takes in course 3
  // again.
  EXPECT_EQ(MapCourses::getSortedCourses().size(), 1u);
  EXPECT_EQ(MapCourses::MaxHoleID, 18);
  EXPECT_EQ(MapCourses::MaxCourseID, 1);
  build(2, 19, 18, WithMap);
  EXPECT_EQ(MapCourses::getSortedCourses().size(), 3u);
  EXPECT_EQ(MapCourses::MaxHoleID, 54);

  EXPECT_EQ(MapCourses::getHoleByID(1)->getChallengeType(), "streak");
  EXPECT_EQ(MapCourses::getHoleByID(2)->getChallengeType(), "clearTab");  // known before the course
  EXPECT_EQ(MapCourses::getHoleByID(1000002)->displayNumber(), 2);
  EXPECT_EQ(MapCourses::getHoleByID(999), nullptr);
}

TEST_F(CourseTest, SceneriesShareTheHoles) {
  build(2, 19, 18, R"("backgrounds": [{"background": {"texture": "a.png", "width": 8, "height": 8}},
                                      {"background": {"texture": "b.png", "width": 8, "height": 8}}], )");
  const auto course = MapCourses::getCourseByID(2);
  // Two sceneries share 18 holes, nine each: 19 to 27 have the first, which is also the course's
  // own background, and 28 to 36 the second.
  EXPECT_EQ(course->getBackgroundForHole(27), course->background());
  EXPECT_NE(course->getBackgroundForHole(28), course->background());
  EXPECT_EQ(course->getBackgroundForHole(36), course->getBackgroundForHole(28));
}

TEST_F(CourseTest, ASceneryMayHaveNoPicture) {
  build(2, 19, 18, R"("foreground": {"texture": "f.png", "width": 8, "height": 8}, )");
  const auto scenery = MapCourses::getCourseByID(2)->background();
  EXPECT_FALSE(scenery->backgroundTexture);
  EXPECT_TRUE(scenery->foregroundAtlas);
}

TEST_F(CourseTest, ThePackagedCourses) {
  Platform::the().files = packagedFiles;
  installLinks();
  GameSettings::init();
  int done = 0;
  MapCourses::init([&] { ++done; });
  // A second call during loading starts no separate run with an earlier end: both callbacks come
  // within the same frame, as the loop stops at the first one. A call after loading is answered
  // before it returns.
  MapCourses::init([&] { ++done; });
  for (int frame = 0; frame < 300 && done == 0; ++frame) host->step();
  EXPECT_EQ(done, 2);
  MapCourses::init([&] { ++done; });
  EXPECT_EQ(done, 3);
  EXPECT_EQ(MapCourses::MaxHoleID, 90);
  EXPECT_EQ(MapCourses::MaxCourseID, 5);
  for (int id = 1; id <= 90; ++id) {
    EXPECT_TRUE(MapCourses::getHoleByID(id)->background()) << id;
    EXPECT_TRUE(MapCourses::getHoleByID(id)->hasStars()) << id;  // the rules are those of the hole settings
  }
  // A path that ends nearer to its pin than it begins is turned round: the cart would drive away from its
  // goal.
  for (int id = 1; id < 90; ++id) {
    // The last hole of a course has no successor there; the next id begins another course.
    if (id % MapCourses::MAP_HOLES_PER_COURSE == 0) continue;
    const auto& path = MapCourses::getHoleByID(id)->pathBezier;
    const auto& next = MapCourses::getHoleByID(id + 1)->pathBezier;
    // A path ends on the exact point where the next hole's path begins, which holds only if each
    // was turned the right way.
    EXPECT_THAT(std::vector(path.end() - 2, path.end()), testing::ElementsAre(next[0], next[1])) << id;
  }
  EXPECT_TRUE(MapCourses::getCourseByID(2000001));
  EXPECT_THAT(log, testing::Not(testing::Contains(testing::HasSubstr("invalid course"))));
}

}  // namespace
