// The score as it rolls up, and the meter, stars and lamps that follow it.

#include "HudTest.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortText.h"

namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;

class ScoreTest : public HudTest {
 protected:
  // The limits 1000, 3000 and 7000 are what the numbers in the tests below are worked out from,
  // unless a test prepares a hole of its own.
  ScoreTest() { prepareHole(R"({"star_criteria":[1000,3000,7000]})"); }

  // Hides the base version and calls it first, because the star settings go onto the HUD that is
  // reached through the prepared board.
  void prepareHole(const std::string& rules, bool hasStars = true, bool isTournament = false) {
    HudTest::prepareHole(rules);
    hud()->enableStars(hasStars, isTournament);
  }

  const std::shared_ptr<HUDContainer>& hud() const { return board->NewHUD; }
  // Steps one frame at a time and notes the shown score after each, so back() is the value after
  // count frames. A count of 0 gives an empty list, on which back() must not be called.
  std::vector<int> shownInFrames(int count) {
    std::vector<int> shown;
    for (; count > 0; --count) {
      frames(1);
      shown.push_back(board->Score->displayScore());
    }
    return shown;
  }

  // What the meter shows.
  std::vector<std::shared_ptr<VortImage>> gradients() const {
    // A section of the meter is a container whose first child is an image; children of another
    // shape are passed over. The order is that of the meter's children, which fills() and tint()
    // rely on.
    std::vector<std::shared_ptr<VortImage>> found;
    for (int i = 0; i < hud()->starMeter()->numChildren(); ++i) {
      const auto fill = std::dynamic_pointer_cast<VortElementContainer>(hud()->starMeter()->getChildAt(i));
      const auto image = fill && fill->numChildren() > 0
                             ? std::dynamic_pointer_cast<VortImage>(fill->getChildAt(0))
                             : nullptr;
      if (image) found.push_back(image);
    }
    return found;
  }
  std::vector<double> fills() const {
    std::vector<double> levels;
    // The level is the scale of the image's parent, not of the image itself, so 0.5 means a
    // section half full.
    for (const auto& gradient : gradients()) levels.push_back(gradient->parent()->scaleX());
    return levels;
  }
  std::uint32_t tint() const {
    const ColorTransform color = gradients().front()->colorTransform();
    // Turns a multiplier back into a byte. 25/255 times 255 may land just below 25, and rounding
    // still gives 0x19 where cutting off would give 0x18.
    const auto channel = [](double part) { return static_cast<std::uint32_t>(std::lround(part * 255)); };
    return channel(color.redMultiplier) << 16 | channel(color.greenMultiplier) << 8 |
           channel(color.blueMultiplier);
  }
  double markerX() const { return imagesOf("score_progress").front()->x(); }
  std::vector<std::shared_ptr<VortImage>> imagesOf(const char* texture) const {
    std::vector<std::shared_ptr<VortImage>> found;
    for (int i = 0; i < hud()->starMeter()->numChildren(); ++i) {
      const auto image = std::dynamic_pointer_cast<VortImage>(hud()->starMeter()->getChildAt(i));
      if (image && image->texture()->Name == texture) found.push_back(image);
    }
    return found;
  }
  int starsLanded() const {
    const auto stars = imagesOf("star_full");
    // A star has landed once it is both visible and fully opaque, so one that is hidden or half
    // faded does not count.
    return static_cast<int>(std::count_if(
        stars.begin(), stars.end(), [](const auto& star) { return star->visible && star->alpha() == 1; }));
  }
};

TEST_F(ScoreTest, RollsUpInTwentyFourFrames) {
  EXPECT_EQ(board->Score->addPoints(100), 100);
  EXPECT_EQ(board->Score->getScore(), 100);
  // 100 / 24 is about 4.17 points a frame, cut to whole points: frame 5 gives 20.8, shown as 20,
  // and frame 6 gives exactly 25.
  EXPECT_THAT(shownInFrames(6), ElementsAre(4, 8, 12, 16, 20, 25));
  // These are frames 7 to 25. 100 must show exactly twice, at frames 24 and 25, so the roll
  // neither ends early nor overshoots.
  EXPECT_THAT(shownInFrames(19),
              testing::AllOf(testing::Each(testing::Le(100)), testing::Contains(100).Times(2)));

  board->Score->addPoints(5);  // less than a point a frame
  EXPECT_EQ(shownInFrames(24).back(), 105);
}

TEST_F(ScoreTest, GoesOnFromWhatIsShown) {
  board->Score->addPoints(300);
  EXPECT_EQ(shownInFrames(12).back(), 150);
  // A new amount begins another 24 frames from the number on show: from 150 towards 500, twelve
  // frames add half of 350 and make 325.
  board->Score->addPoints(200);
  EXPECT_EQ(shownInFrames(12).back(), 325);
  EXPECT_EQ(shownInFrames(12).back(), 500);

  board->Score->addPoints(-325);
  EXPECT_EQ(shownInFrames(1).back(), 175) << "it never rolls down";
  board->Score->addPoints(1000);
  frames(3);
  // Set in the middle of a roll, the score must stand in the text at once, with no frame in
  // between. The text is the meter's last child.
  board->Score->setScore(12840);
  const int top = hud()->starMeter()->numChildren() - 1;
  EXPECT_EQ(std::dynamic_pointer_cast<VortText>(hud()->starMeter()->getChildAt(top))->getText(),
            Util::numberFormat(12840));
}

TEST_F(ScoreTest, KeepsItsProofForEver) {
  // Results are stored with it, and sent by later versions.
  EXPECT_THAT(ScoreDisplay::getChecksum(30850), ElementsAre(-506911548, -715203245, -482864710, -295590602));
}

TEST_F(ScoreTest, FillsTheMeterUpToTheStars) {
  // Each section runs from one limit to the next: 2000 is halfway from 1000 to 3000, 5000 halfway
  // from 3000 to 7000. Beyond the last star a fourth section fills, half full at 7050. Green
  // reaches 0x33, or 51, at the first star, so 500 gives 25.5, cut to 0x19. The cases share one
  // HUD and their order matters: 900 and 0 come after 20000, lowering the fills but not the three
  // stars.
  struct {
    int score;
    std::vector<double> fills;
    std::uint32_t tint;
    int markerX, stars;
  } const cases[] = {{500, {0.5, 0, 0, 0}, 0xFF1900, 76, 0},   {1000, {1, 0, 0, 0}, 0xFF3300, 131, 1},
                     {2000, {1, 0.5, 0, 0}, 0xFF4400, 160, 1}, {5000, {1, 1, 0.5, 0}, 0xFF9000, 217, 2},
                     {7050, {1, 1, 1, 0.5}, 0xFFCC00, 261, 3}, {20000, {1, 1, 1, 1}, 0xFFCC00, 276, 3},
                     {900, {0.9, 0, 0, 0}, 0xFF2D00, 120, 3},  {0, {0, 0, 0, 0}, 0xFF0000, 21, 3}};
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.score);
    hud()->updateStarMeter(expected.score);
    EXPECT_THAT(fills(), ElementsAreArray(expected.fills));
    EXPECT_EQ(tint(), expected.tint);
    EXPECT_EQ(markerX(), expected.markerX);
    EXPECT_EQ(hud()->getStarsEarned(), expected.stars) << "a star stays earned";
  }
}

TEST_F(ScoreTest, StarsFlyOneAfterTheOther) {
  board->Score->setScore(900);
  // The step from 900 to 3000 passes two limits at once, since reaching a limit exactly is enough.
  board->Score->addPoints(2100);
  hud()->updateStarMeter(3000);
  EXPECT_EQ(hud()->getStarsEarned(), 2);
  EXPECT_TRUE(hud()->StarsAnimating);
  EXPECT_EQ(starsLanded(), 0);
  // Asked to leave while stars are still due, the bar has to stay on the card stage until both
  // have landed.
  hud()->hide();

  seconds(1.6);
  EXPECT_EQ(starsLanded(), 1);
  EXPECT_TRUE(hud()->StarsAnimating);
  EXPECT_EQ(hud()->parent(), board->CardStage.get());
  seconds(1.6);
  EXPECT_EQ(starsLanded(), 2);
  EXPECT_FALSE(hud()->StarsAnimating);
  EXPECT_THAT(soundsPlayed(),
              ElementsAre("starOne", "get_star_gameplay_2nd", "starTwo", "get_star_gameplay_2nd"));
  seconds(1.6);
  EXPECT_EQ(hud()->parent(), nullptr) << "the bar leaves when no star flies any more";
}

TEST_F(ScoreTest, ModesColourTheMeter) {
  hud()->updateStarMeter(500);
  hud()->setFiremode(true);
  EXPECT_EQ(tint(), 0xFFAA22u);
  // Flawless mode's colour covers that of fire mode. When it ends the tint returns to fire's, and
  // after both to 0xFF1900, the colour that belongs to 500 points.
  hud()->setFlawless(true);
  EXPECT_EQ(tint(), 0x2266AAu);
  const auto topLight = [&] { return hud()->lights()->getChildAt(2)->name; };
  EXPECT_EQ(topLight(), "light_flawless");
  hud()->setFlawless(false);
  EXPECT_EQ(tint(), 0xFFAA22u);
  hud()->setFiremode(false);
  EXPECT_EQ(tint(), 0xFF1900u);
  // Six frames into the fade the mode starts again. What is left of the old fade must not hide the
  // light half a second later.
  frames(6);
  hud()->setFiremode(true);  // while it fades
  seconds(0.5);
  EXPECT_TRUE(hud()->lights()->findChildByName("light_fire")->visible);
  EXPECT_FALSE(hud()->lights()->findChildByName("light_flawless")->visible);
  EXPECT_EQ(topLight(), "light_fire");
}

TEST_F(ScoreTest, HolesWithoutStarsOrWithMedals) {
  prepareHole("{}", false);
  board->Score->addPoints(50000);
  seconds(0.5);
  EXPECT_EQ(hud()->getStarsEarned(), 0);
  EXPECT_FALSE(gradients().front()->parent()->visible);

  prepareHole(R"({"star_criteria":[1000,3000,7000]})", true, true);
  // A tournament keeps the same three limits but shows medals, and 7000 exactly reaches the third.
  hud()->updateStarMeter(7000);
  EXPECT_EQ(imagesOf("medal_noRibbon").size(), 3u);
  EXPECT_EQ(hud()->getStarsEarned(), 3);
}

}  // namespace
